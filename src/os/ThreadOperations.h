// Threads, alone and in groups, pinned to logical processors.
#pragma once

#include <boost/function.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>
#include <boost/thread/barrier.hpp>
#include <boost/thread/thread.hpp>

#include <list>

#include "os/ThreadContexts.h"

class ThreadOperations;

/// Lets nobody through until `count` threads wait; then ready for the next cycle.
class ThreadBarrier : boost::noncopyable {
public:
    explicit ThreadBarrier(unsigned int count) : barrier(count) {}
    virtual ~ThreadBarrier() {}
    virtual void wait() { barrier.wait(); }

private:
    boost::barrier barrier;
};

/// Call joinAll() and then rethrowException() before the group is released.
class ThreadGroup : boost::noncopyable {
public:
    typedef boost::function<void()> Job;

    explicit ThreadGroup(ThreadOperations& threadOperations);
    virtual ~ThreadGroup() {}
    virtual void launchThread(const Job& job);
    /// The job doesn't run when the thread may not use the processor. That ends the thread with an exception,
    /// and so does a processor that it had to leave.
    virtual void launchThreadOnLogicalProcessor(const Job& job, LogicalProcessorIndex index);
    /// Waits until no thread is on the way to its processor. False when one couldn't get there.
    bool waitForPinning();
    virtual void joinAll();
    /// Throws, once, the first exception that ended a thread; a `Canceled` goes before any other kind.
    void rethrowException();

private:
    class Outcome;

    ThreadOperations& threadOperations;
    std::list<boost::thread> threads;
    UINT32 pinnedThreads = 0;
    /// Shared with the threads, which may outlive a group that nobody joined.
    boost::shared_ptr<Outcome> outcome;
};

typedef boost::shared_ptr<ThreadGroup> ThreadGroupPtr;

class ThreadOperations : boost::noncopyable {
public:
    virtual ~ThreadOperations() {}
    /// The number online, 0 when the system can't tell.
    virtual UINT32 getSystemLogicalProcessorCount();
    /// Throws err::SoftwareInvalidArgument for a processor that the thread may not use.
    virtual boost::shared_ptr<ThreadAffinityContext> createThreadAffinityContext(LogicalProcessorIndex index);
    virtual boost::shared_ptr<ThreadPriorityContext> createThreadPriorityContext(ThreadPriority priority);
    virtual boost::shared_ptr<ThreadBarrier> createThreadBarrier(unsigned int count);
    virtual ThreadGroupPtr createThreadGroup();
};
