// The device operations that need no vendor's registers.
#pragma once

#include "hwaccess/cpu/DeviceOperations.h"

namespace cpu {

/// Computes on the processor that runs the calling thread, with one instruction of the named unit.
class X86_DeviceOperations : public DeviceOperations {
public:
    // No processor number is kept in this class, so a caller who wants to test a certain processor
    // has to bind the thread to it before the call.
    EventStatus performAdditionSSE(double a, double b, double& result) override;
    // The x87 registers have more precision than a double, so a result can be rounded once in the
    // register and again when stored. It may differ from the SSE result in the last bit.
    EventStatus performAdditionX87(double a, double b, double& result) override;
    EventStatus performMultiplicationX87(double a, double b, double& result) override;
    EventStatus performMultiplicationSSE(double a, double b, double& result) override;
    // The exact sum can need 65 bits while `result` has 64: the largest UINT64 plus 1 doesn't fit.
    EventStatus performAdditionUINT64(UINT64 a, UINT64 b, UINT64& result) override;
    // The exact product can need 128 bits: 2^32 times 2^32 is 2^64, already one bit too wide for
    // `result`.
    EventStatus performMultiplicationUINT64(UINT64 a, UINT64 b, UINT64& result) override;
};

// Replaces no operation, so by the base class's rule a call to one throws std::domain_error.
class IA64_DeviceOperations : public DeviceOperations {};

/// Stands for all processors at once: succeeds, does nothing and writes no result.
class MultipleLogicalProcessorsDeviceOperations : public DeviceOperations {
public:
    MultipleLogicalProcessorsDeviceOperations(std::vector<DeviceOperationsPtr> operations,
                                              ThreadOperations& threadOperations)
        : operations(operations), threadOperations(threadOperations) {}

    EventStatus resetHeatThresholdStatus() override { return {}; }
    // A flag that the caller set to false is still false afterwards, and the empty status doesn't
    // show that nothing was measured. Callers should therefore give their variables a value before
    // the call.
    EventStatus wasHeatThresholdExceeded(bool&) override { return {}; }
    EventStatus resetProcessorThrottledStatus() override { return {}; }
    EventStatus hasProcessorThrottled(bool&) override { return {}; }
    EventStatus getCurrentTemperature(UINT16&) override { return {}; }
    EventStatus getMaximumOperatingTemperature(UINT16&) override { return {}; }
    EventStatus getMinimumOperatingTemperature(UINT16&) override { return {}; }
    // isPowerStateSwitchingEnabled(), which a caller may want to ask first, isn't replaced in this
    // class and throws std::domain_error, as do getPStateVoltage(), isTurboModeDisabled() and
    // getCriticalTempState().
    EventStatus getPowerState(UINT8&) override { return {}; }
    // The number isn't looked at, so one above 7 succeeds too.
    EventStatus setPowerState(UINT8) override { return {}; }
    EventStatus setLowestPerformancePowerState() override { return {}; }
    EventStatus setHighestPerformancePowerState() override { return {}; }
    EventStatus performAdditionSSE(double, double, double&) override { return {}; }
    EventStatus performAdditionX87(double, double, double&) override { return {}; }
    EventStatus performMultiplicationX87(double, double, double&) override { return {}; }
    EventStatus performMultiplicationSSE(double, double, double&) override { return {}; }
    EventStatus performAdditionUINT64(UINT64, UINT64, UINT64&) override { return {}; }
    EventStatus performMultiplicationUINT64(UINT64, UINT64, UINT64&) override { return {}; }

private:
    // Keeps the operations of the single processors alive for as long as this object exists.
    std::vector<DeviceOperationsPtr> operations;
    ThreadOperations& threadOperations;
};

}  // namespace cpu
