// What the tests ask of a processor. Each vendor's product serves one logical processor.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <map>
#include <string>
#include <vector>

#include "events/EventStatus.h"
#include "os/ThreadOperations.h"

namespace cpu {

/// Of every vendor's processors, in degrees Celsius.
constexpr UINT16 MINIMUM_OPERATING_TEMPERATURE = 5;

/// An operation that a product doesn't replace throws std::domain_error. Temperatures are whole degrees
/// Celsius.
class DeviceOperations : boost::noncopyable {
public:
    virtual ~DeviceOperations() {}

    virtual EventStatus resetHeatThresholdStatus();
    virtual EventStatus wasHeatThresholdExceeded(bool& exceeded);
    virtual bool isPackageThermalAvailable();
    virtual EventStatus resetProcessorThrottledStatus();
    virtual EventStatus hasProcessorThrottled(bool& throttled);
    virtual EventStatus getCurrentTemperature(UINT16& degrees);
    virtual EventStatus getMaximumOperatingTemperature(UINT16& degrees);
    virtual EventStatus getMinimumOperatingTemperature(UINT16& degrees);

    virtual EventStatus isPowerStateSwitchingEnabled(bool& enabled);
    virtual EventStatus getPowerState(UINT8& state);
    virtual EventStatus setPowerState(UINT8 state);
    virtual EventStatus setLowestPerformancePowerState();
    virtual EventStatus setHighestPerformancePowerState();
    virtual EventStatus getPStateVoltage(float& volts);

    virtual EventStatus performAdditionSSE(double a, double b, double& result);
    virtual EventStatus performAdditionX87(double a, double b, double& result);
    virtual EventStatus performMultiplicationX87(double a, double b, double& result);
    virtual EventStatus performMultiplicationSSE(double a, double b, double& result);
    virtual EventStatus performAdditionUINT64(UINT64 a, UINT64 b, UINT64& result);
    virtual EventStatus performMultiplicationUINT64(UINT64 a, UINT64 b, UINT64& result);

    /// "Intel" or "AMD".
    virtual std::string getCpuFamily();
    virtual EventStatus isTurboModeDisabled(bool& disabled);
    virtual EventStatus getCriticalTempState(bool& critical);
};

typedef boost::shared_ptr<DeviceOperations> DeviceOperationsPtr;

/// By logical processor number.
typedef std::map<UINT64, DeviceOperationsPtr> LogicalProcessorDeviceOperationsMap;

}  // namespace cpu
