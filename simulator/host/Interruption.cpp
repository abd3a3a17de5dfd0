#include "Interruption.h"

#include <signal.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <thread>

namespace {

const char CANCELING[] = R"(
Canceling: the test ends at its next report, which can take a minute, and puts back what it changed.
Ctrl-C again ends the program at once, and the server stays as it is then.
)";

std::atomic<bool> interrupted = false;

void waitForInterrupts(const sigset_t& signals) {
    int signal;
    sigwait(&signals, &signal);
    interrupted = true;
    // It can be that nobody reads it. A stream would then stay locked, and keep the program from ending.
    std::thread([] { (void)!::write(STDERR_FILENO, CANCELING, sizeof CANCELING - 1); }).detach();

    // A lost terminal and `timeout` say so more than once. A simulated server can speed up the steady clock.
    const auto first = std::chrono::system_clock::now();
    do sigwait(&signals, &signal);
    while (signal == SIGHUP || std::chrono::system_clock::now() - first < std::chrono::milliseconds(100));
    ::signal(signal, SIG_DFL);
    pthread_sigmask(SIG_UNBLOCK, &signals, nullptr);
    ::raise(signal);
    ::_exit(128 + signal);  // the first process of a container survives it
}

}  // namespace

void listenForInterrupts() {
    sigset_t signals;
    sigemptyset(&signals);
    // The programs inherit that they are ignored; a blocked signal arrives nevertheless.
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        const bool wasIgnored = ::signal(signal, SIG_IGN) == SIG_IGN;
        if (signal != SIGHUP || !wasIgnored) sigaddset(&signals, signal);  // else by nohup
    }
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    ::signal(SIGPIPE, SIG_IGN);  // whoever reads the output may leave before a test has put back its changes
    std::thread(waitForInterrupts, signals).detach();
}

bool isInterrupted() {
    return interrupted;
}
