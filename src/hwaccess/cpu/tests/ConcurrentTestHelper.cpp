/*
 * Guards one EventStatus with a mutex, so that threads can add to it and query it at the same
 * time. The barrier works apart from that.
 */
#include "hwaccess/cpu/tests/ConcurrentTestHelper.h"

#include <boost/thread/lock_guard.hpp>

namespace cpu {

void ConcurrentTestHelper::rendezvousThreads() {
    // Takes no lock: a thread that waited here with the mutex would keep the others from their
    // events.
    barrier->wait();
}

EventStatus ConcurrentTestHelper::getEventStatus() {
    // The lock is held until the return value has been made.
    boost::lock_guard<boost::mutex> lock(mutex);
    return status;
}

bool ConcurrentTestHelper::hasEventsOfCategory(EventCategory category) {
    boost::lock_guard<boost::mutex> lock(mutex);
    return status.hasEventsOfCategory(EventCategorySet(category));
}

void ConcurrentTestHelper::appendEvent(const Event& event) {
    boost::lock_guard<boost::mutex> lock(mutex);
    status.append(event);
}

void ConcurrentTestHelper::appendEventStatus(EventStatus other) {
    boost::lock_guard<boost::mutex> lock(mutex);
    status.append(other);
}

}  // namespace cpu
