#include "os/ThreadContexts.h"

#include <sys/resource.h>

#include <cerrno>
#include <cstring>
#include <string>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"

namespace {

/// No fault of the component: a saved device list may be older than the server's processors.
class MissingProcessorError : public err::SoftwareInvalidArgument {
public:
    using SoftwareInvalidArgument::SoftwareInvalidArgument;
    Event getFailureEvent() const override {
        return Evt::logicalProcessorMissing + Msg::logicalProcessorN % getArgumentValue();
    }
};

}  // namespace

// For the calls below, process 0 is the calling thread alone.

LinuxThreadAffinityContext::LinuxThreadAffinityContext(LogicalProcessorIndex index) : index(index) {
    const char* const caller =
        "LinuxThreadAffinityContext::LinuxThreadAffinityContext(LogicalProcessorIndex)";

    if (sched_getaffinity(0, sizeof savedMask, savedMask.data()) < 0)
        throw err::SoftwareAssertionError(caller,
                                          std::string("sched_getaffinity failed: ") + std::strerror(errno));

    AffinityMask mask = {};
    CPU_SET_S(index, sizeof mask, mask.data());  // leaves a mask empty that has no such processor
    if (sched_setaffinity(0, sizeof mask, mask.data()) >= 0) return;
    if (errno == EINVAL)
        throw MissingProcessorError(caller,
                                    "Attempting to assign current thread to invalid logical processor",
                                    "logicalProcessorIndex", std::to_string(index));
    throw err::SoftwareAssertionError(caller,
                                      std::string("sched_setaffinity failed: ") + std::strerror(errno));
}

LinuxThreadAffinityContext::~LinuxThreadAffinityContext() {
    sched_setaffinity(0, sizeof savedMask, savedMask.data());
}

bool LinuxThreadAffinityContext::isStillPinned() const {
    AffinityMask mask = {};
    return sched_getaffinity(0, sizeof mask, mask.data()) >= 0 &&
           CPU_COUNT_S(sizeof mask, mask.data()) == 1 && CPU_ISSET_S(index, sizeof mask, mask.data());
}

UnixLikeThreadPriorityContext::UnixLikeThreadPriorityContext(ThreadPriority priority)
    : savedNiceValue(getpriority(PRIO_PROCESS, 0)) {
    constexpr int NICE_VALUES[] = {19, 10, 0, -10, -20};
    const bool known = priority >= LOWEST_PRIORITY && priority <= HIGHEST_PRIORITY;
    setpriority(PRIO_PROCESS, 0, known ? NICE_VALUES[priority] : 0);
}

UnixLikeThreadPriorityContext::~UnixLikeThreadPriorityContext() {
    setpriority(PRIO_PROCESS, 0, savedNiceValue);
}
