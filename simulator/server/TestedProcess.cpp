#include "simulator/server/TestedProcess.h"

#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace {

pid_t start(const std::vector<std::string>& command) {
    std::vector<char*> arguments;
    for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    const pid_t child = ::fork();
    if (child < 0) throw std::runtime_error("can't start a process");
    if (child > 0) return child;
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);  // nobody goes on without the server
    ::execvp(arguments[0], arguments.data());
    ::perror(arguments[0]);
    ::_exit(127);
}

}  // namespace

TestedProcess::TestedProcess(const std::vector<std::string>& command)
    : id(start(command)), file(static_cast<int>(::syscall(SYS_pidfd_open, id, 0))) {
    if (file < 0) throw std::runtime_error("can't watch a process");
}

TestedProcess::~TestedProcess() {
    ::close(file);
}

void TestedProcess::receiveSignals() const {
    ::signal(SIGINT, SIG_IGN);  // Ctrl-C reaches both
    static int receiver;
    receiver = file;  // unlike the number of a process, never another's
    for (const int signal : {SIGHUP, SIGTERM})
        ::signal(signal, [](int signal) { ::syscall(SYS_pidfd_send_signal, receiver, signal, nullptr, 0); });
}

bool TestedProcess::runFor(Milliseconds time) const {
    pollfd end = {file, POLLIN, 0};
    return ::poll(&end, 1, static_cast<int>(time.count())) <= 0;
}

bool TestedProcess::isAtWork() const {
    std::error_code error;  // the process, or a thread, can end meanwhile
    const std::string threads = "/proc/" + std::to_string(id) + "/task";
    for (std::filesystem::directory_iterator thread(threads, error), end; !error && thread != end;
         thread.increment(error)) {
        std::ifstream file(thread->path() / "stat");
        std::string status;
        std::getline(file, status);
        // "1 (name) R ...": the name may contain anything.
        if (status.find(") R ", status.rfind(')')) != std::string::npos) return true;
    }
    return false;
}

int TestedProcess::getExitCode() {
    int status = 0;
    while (::waitpid(id, &status, 0) < 0 && errno == EINTR) {
    }
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}
