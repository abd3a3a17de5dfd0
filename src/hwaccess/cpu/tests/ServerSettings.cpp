#include "hwaccess/cpu/tests/ServerSettings.h"

#include <exception>

#include "os/OnScopeExit.h"

namespace cpu {

EventStatus runAndRestore(UI_Facade& facade, const boost::function<void(EventStatus&)>& steps,
                          const boost::function<void(EventStatus&)>& restore) {
    EventStatus status;
    const int pendingExceptions = std::uncaught_exceptions();
    const OnScopeExit report([&] {
        if (std::uncaught_exceptions() > pendingExceptions) facade.reportEventStatus(status);
    });
    {
        const OnScopeExit restoration([&] { restore(status); });
        steps(status);
    }
    // A copy: the guard above still looks at the original.
    return EventStatus(status);
}

}  // namespace cpu
