// Threads that are always joined, whatever happens while they are launched: they use their launcher's
// objects.
#pragma once

#include "os/ThreadOperations.h"

namespace cpu {

class PinnedThreads : boost::noncopyable {
public:
    explicit PinnedThreads(ThreadOperations& threadOperations)
        : threadOperations(threadOperations), group(threadOperations.createThreadGroup()) {}
    ~PinnedThreads() { group->joinAll(); }

    void launch(const ThreadGroup::Job& job, LogicalProcessorIndex processor) {
        group->launchThreadOnLogicalProcessor(job, processor);
    }
    /// Returns when the thread is on its processor, and throws what keeps it from there.
    void launchAndAwaitPinning(const ThreadGroup::Job& job, LogicalProcessorIndex processor);
    /// Throws what ended one of the threads, a cancellation first.
    void join() {
        group->joinAll();
        group->rethrowException();
    }

private:
    ThreadOperations& threadOperations;
    ThreadGroupPtr group;
};

}  // namespace cpu
