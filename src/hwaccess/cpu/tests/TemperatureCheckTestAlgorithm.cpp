#include "hwaccess/cpu/tests/TemperatureCheckTestAlgorithm.h"

#include <string>

#include "events/Evt.h"
#include "events/Msg.h"

namespace cpu {

namespace {

const char* const DEGREES_CELCIUS = "\u00B0C";

}  // namespace

void TemperatureCheckTestAlgorithm::run(UI_Facade& facade) {
    EventStatus status;
    UINT16 maximum = 0;
    status.append(operations->getMaximumOperatingTemperature(maximum));
    if (maximum == 0) {
        facade.reportEvent(Evt::cpuMaximumOperatingTemperatureInvalid);
        // That event is no failure: without the others, a processor that can't be read would pass.
        if (status.hasFailureEvents()) facade.reportEventStatus(status);
        return;
    }
    UINT16 minimum = 0;
    status.append(operations->getMinimumOperatingTemperature(minimum));
    UINT16 current = 0;
    status.append(operations->getCurrentTemperature(current));
    facade.reportEventStatus(status);
    if (status.hasFailureEvents() || current <= maximum) return;
    facade.reportEvent(Evt::temperatureAboveMaximumThreshold +
                       Msg::actualExpected % (std::to_string(current) + DEGREES_CELCIUS) %
                           ("<=" + std::to_string(maximum) + DEGREES_CELCIUS));
}

}  // namespace cpu
