#include "os/ShellWrapper.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>

#include "foundation/Debugger.h"

namespace {

/// A command blocks when nobody empties its pipe.
void drain(int descriptor) {
    char buffer[1024];
    ssize_t count;
    do count = ::read(descriptor, buffer, sizeof buffer);
    while (count > 0 || (count < 0 && errno == EINTR));
}

}  // namespace

int ShellWrapper::run(const std::string& commandLine) {
    std::FILE* const pipe = ::popen(commandLine.c_str(), "r");
    if (!pipe) return -1;
    drain(::fileno(pipe));
    const int status = ::pclose(pipe);
    if (status == -1) {
        if (errno != ECHILD) return -1;
        // A host that ignores SIGCHLD has the system drop the status: the command did run.
        dbg::info(0) << "ShellWrapper::run() : exit status lost: " << commandLine << std::endl;
        return 0;
    }
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}
