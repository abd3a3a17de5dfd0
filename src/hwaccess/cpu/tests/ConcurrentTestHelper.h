// Where the threads of one test can meet, and put their events together.
//
// Tests with a thread for each processor are given one, but none uses it: the threads report through the
// facade.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>
#include <boost/thread/mutex.hpp>

#include "events/EventStatus.h"
#include "os/ThreadOperations.h"

namespace cpu {

/// The events stay from one run of the test to the next.
class ConcurrentTestHelper : boost::noncopyable {
public:
    explicit ConcurrentTestHelper(const boost::shared_ptr<ThreadBarrier>& barrier) : barrier(barrier) {}
    virtual ~ConcurrentTestHelper() {}
    /// Waits until as many threads as the barrier counts have called it.
    virtual void rendezvousThreads();
    virtual EventStatus getEventStatus();
    virtual bool hasEventsOfCategory(EventCategory category);
    virtual void appendEvent(const Event& event);
    virtual void appendEventStatus(EventStatus other);

private:
    boost::shared_ptr<ThreadBarrier> barrier;
    EventStatus status;
    boost::mutex mutex;
};

}  // namespace cpu
