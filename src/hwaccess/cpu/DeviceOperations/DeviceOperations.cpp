#include "hwaccess/cpu/DeviceOperations.h"

#include <stdexcept>

namespace cpu {

// These texts are fixed, the repeated ones and the odd one too.

EventStatus DeviceOperations::resetHeatThresholdStatus() {
    throw std::domain_error("not supported1");
}
EventStatus DeviceOperations::wasHeatThresholdExceeded(bool&) {
    throw std::domain_error("not supported2");
}
bool DeviceOperations::isPackageThermalAvailable() {
    throw std::domain_error("not supported2");
}
EventStatus DeviceOperations::resetProcessorThrottledStatus() {
    throw std::domain_error("not supported3");
}
EventStatus DeviceOperations::hasProcessorThrottled(bool&) {
    throw std::domain_error("This Is BORKED!!!");
}
EventStatus DeviceOperations::getCurrentTemperature(UINT16&) {
    throw std::domain_error("not supported5");
}
EventStatus DeviceOperations::getMaximumOperatingTemperature(UINT16&) {
    throw std::domain_error("not supported6");
}
EventStatus DeviceOperations::getMinimumOperatingTemperature(UINT16&) {
    throw std::domain_error("not supported7");
}
EventStatus DeviceOperations::isPowerStateSwitchingEnabled(bool&) {
    throw std::domain_error("not supported8");
}
EventStatus DeviceOperations::getPowerState(UINT8&) {
    throw std::domain_error("not supported9");
}
EventStatus DeviceOperations::setPowerState(UINT8) {
    throw std::domain_error("not supported10");
}
EventStatus DeviceOperations::setLowestPerformancePowerState() {
    throw std::domain_error("not supported11");
}
EventStatus DeviceOperations::setHighestPerformancePowerState() {
    throw std::domain_error("not supported12");
}
EventStatus DeviceOperations::getPStateVoltage(float&) {
    throw std::domain_error("not supported13");
}
EventStatus DeviceOperations::performAdditionSSE(double, double, double&) {
    throw std::domain_error("not supported13");
}
EventStatus DeviceOperations::performAdditionX87(double, double, double&) {
    throw std::domain_error("not supported14");
}
EventStatus DeviceOperations::performMultiplicationX87(double, double, double&) {
    throw std::domain_error("not supported15");
}
EventStatus DeviceOperations::performMultiplicationSSE(double, double, double&) {
    throw std::domain_error("not supported16");
}
EventStatus DeviceOperations::performAdditionUINT64(UINT64, UINT64, UINT64&) {
    throw std::domain_error("not supported17");
}
EventStatus DeviceOperations::performMultiplicationUINT64(UINT64, UINT64, UINT64&) {
    throw std::domain_error("not supported18");
}
std::string DeviceOperations::getCpuFamily() {
    throw std::domain_error("not supported19");
}
EventStatus DeviceOperations::isTurboModeDisabled(bool&) {
    throw std::domain_error("not supported20");
}
EventStatus DeviceOperations::getCriticalTempState(bool&) {
    throw std::domain_error("not supported21");
}

}  // namespace cpu
