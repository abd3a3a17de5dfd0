// Threads that work for each other: when one fails, the others needn't go on.
#pragma once

#include <atomic>

#include "hwaccess/cpu/tests/JoinedThreads.h"

namespace cpu {

class CompanionThreads : boost::noncopyable {
public:
    explicit CompanionThreads(ThreadOperations& threadOperations) : threads(threadOperations) {}
    ~CompanionThreads() { failed = true; }

    void launch(const ThreadGroup::Job& job);
    /// For the threads: asked before each piece of work.
    bool hasFailed() const { return failed; }
    /// Until all have ended, however they did.
    void wait() { threads.wait(); }
    /// Waits, too. Throws what ended one of the threads, a cancellation first.
    void join() { threads.join(); }

private:
    std::atomic<bool> failed = false;
    JoinedThreads threads;
};

}  // namespace cpu
