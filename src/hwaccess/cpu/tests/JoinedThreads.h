// Threads that are always joined, whatever happens while they are launched: they use their launcher's
// objects.
#pragma once

#include "os/ThreadOperations.h"

namespace cpu {

class JoinedThreads : boost::noncopyable {
public:
    explicit JoinedThreads(ThreadOperations& threadOperations)
        : group(threadOperations.createThreadGroup()) {}
    ~JoinedThreads() { group->joinAll(); }

    void launch(const ThreadGroup::Job& job) { group->launchThread(job); }
    void launch(const ThreadGroup::Job& job, LogicalProcessorIndex processor) {
        group->launchThreadOnLogicalProcessor(job, processor);
    }
    /// False when a thread couldn't get to its processor; join() tells why.
    bool waitForPinning() { return group->waitForPinning(); }
    /// Until all have ended, however they did.
    void wait() { group->joinAll(); }
    /// Waits, too. Throws what ended one of the threads, a cancellation first.
    void join() {
        wait();
        group->rethrowException();
    }

private:
    ThreadGroupPtr group;
};

}  // namespace cpu
