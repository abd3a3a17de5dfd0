#include "os/ShellWrapper.h"

#include <signal.h>
#include <unistd.h>

#include <boost/algorithm/string/replace.hpp>

#include <cerrno>
#include <cstdio>
#include <cstdlib>

int ShellWrapper::run(const std::string& commandLine) {
    // Printed, since the system drops the exit codes of a host that ignores SIGCHLD. In a shell of its own no
    // command line can keep that from happening. When the host ends meanwhile, nobody reads it.
    // Ctrl-C, a lost terminal and `timeout` reach all that the host has started. What to do then is up to the
    // host: a command that is torn off could leave a setting changed.
    const std::string quoted = boost::replace_all_copy(commandLine, "'", "'\\''");
    const std::string command =
        "trap '' HUP INT TERM; /bin/sh -c '" + quoted + "' >/dev/null; echo $? 2>/dev/null";
    // Until the shell ignores them they are blocked: it inherits that, but no handler.
    sigset_t interrupts;
    sigset_t before;
    sigemptyset(&interrupts);
    for (const int signal : {SIGHUP, SIGINT, SIGTERM}) sigaddset(&interrupts, signal);
    pthread_sigmask(SIG_BLOCK, &interrupts, &before);
    std::FILE* const pipe = ::popen(command.c_str(), "r");
    pthread_sigmask(SIG_SETMASK, &before, nullptr);
    if (!pipe) return -1;
    char exitCode[8] = {};
    ssize_t length;
    do length = ::read(::fileno(pipe), exitCode, sizeof exitCode - 1);
    while (length < 0 && errno == EINTR);
    ::pclose(pipe);
    return length > 0 ? std::atoi(exitCode) : -1;
}
