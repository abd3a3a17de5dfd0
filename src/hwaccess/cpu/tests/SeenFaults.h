// Faults that a sound processor never shows, such as a wrong sum: that a later attempt sees none proves
// nothing.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/thread/synchronized_value.hpp>

#include "events/UI_Facade.h"

namespace cpu {

/// Part of an algorithm, which serves all attempts of its test.
class SeenFaults : boost::noncopyable {
public:
    /// For any thread.
    void report(const Event& fault, UI_Facade& facade) {
        events->append(fault);  // first: the report may throw
        facade.reportEvent(fault);
    }
    /// Reports what an earlier attempt has seen. False when that was nothing: then this one must look.
    bool reportAgain(UI_Facade& facade) {
        const EventStatus seen = events.get();
        if (seen.getEventCount() == 0) return false;
        facade.reportEventStatus(seen);
        return true;
    }

private:
    boost::synchronized_value<EventStatus> events;
};

}  // namespace cpu
