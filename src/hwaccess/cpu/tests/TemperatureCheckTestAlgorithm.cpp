#include "hwaccess/cpu/tests/TemperatureCheckTestAlgorithm.h"

#include <string>

#include "events/Evt.h"
#include "events/Msg.h"

namespace cpu {

namespace {

const char* const DEGREES_CELCIUS = "\u00B0C";

EventStatus check(DeviceOperations& operations) {
    EventStatus status;
    UINT16 maximum = 0;
    status.append(operations.getMaximumOperatingTemperature(maximum));
    if (maximum == 0) {
        EventStatus invalid = Evt::cpuMaximumOperatingTemperatureInvalid;
        // That event is no failure: without the others, a processor that can't be read would pass.
        if (status.hasFailureEvents()) invalid.append(status);
        return invalid;
    }
    UINT16 minimum = 0;
    status.append(operations.getMinimumOperatingTemperature(minimum));
    UINT16 current = 0;
    status.append(operations.getCurrentTemperature(current));
    if (!status.hasFailureEvents() && current > maximum)
        status.append(Evt::temperatureAboveMaximumThreshold +
                      Msg::actualExpected % (std::to_string(current) + DEGREES_CELCIUS) %
                          ("<=" + std::to_string(maximum) + DEGREES_CELCIUS));
    return status;
}

}  // namespace

void TemperatureCheckTestAlgorithm::run(UI_Facade& facade) {
    facade.reportEventStatus(check(*operations));  // all at once: each report can end in a cancellation
}

}  // namespace cpu
