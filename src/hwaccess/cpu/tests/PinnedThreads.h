// Threads that are always joined, whatever happens while they are launched: they use their launcher's
// objects.
#pragma once

#include "os/ThreadOperations.h"

namespace cpu {

class PinnedThreads : boost::noncopyable {
public:
    explicit PinnedThreads(ThreadOperations& threadOperations)
        : group(threadOperations.createThreadGroup()) {}
    ~PinnedThreads() { group->joinAll(); }

    void launch(const ThreadGroup::Job& job, LogicalProcessorIndex processor) {
        group->launchThreadOnLogicalProcessor(job, processor);
    }
    /// Throws what ended one of the threads, a cancellation first.
    void join() {
        group->joinAll();
        group->rethrowException();
    }

private:
    ThreadGroupPtr group;
};

}  // namespace cpu
