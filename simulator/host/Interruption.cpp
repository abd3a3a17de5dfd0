#include "Interruption.h"

#include <signal.h>

#include <atomic>
#include <iostream>
#include <thread>

namespace {

const char CANCELING[] = R"(
Canceling: the test ends at its next report, which can take some seconds, and puts back what it changed.
Ctrl-C again ends the program at once, and the server stays as it is then.
)";

std::atomic<bool> interrupted = false;

void waitForInterrupts(const sigset_t& interrupt) {
    int signal;
    sigwait(&interrupt, &signal);
    interrupted = true;
    std::cerr << CANCELING << std::flush;

    sigwait(&interrupt, &signal);
    ::signal(SIGINT, SIG_DFL);
    pthread_sigmask(SIG_UNBLOCK, &interrupt, nullptr);
    ::raise(SIGINT);
}

}  // namespace

void listenForCtrlC() {
    sigset_t interrupt;
    sigemptyset(&interrupt);
    sigaddset(&interrupt, SIGINT);
    pthread_sigmask(SIG_BLOCK, &interrupt, nullptr);
    ::signal(SIGINT, SIG_IGN);  // the programs inherit it; a blocked signal arrives nevertheless
    std::thread(waitForInterrupts, interrupt).detach();
}

bool isInterrupted() {
    return interrupted;
}
