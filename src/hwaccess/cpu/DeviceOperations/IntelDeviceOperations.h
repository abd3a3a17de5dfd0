// The operations of one logical processor of Intel.
#pragma once

#include <optional>

#include "files/FileSystemOperations.h"
#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/Command/MSR/MSR_CommandFactory.h"
#include "hwaccess/cpu/DeviceOperations.h"

namespace cpu {

/// The one model whose maximum operating temperature is fixed.
constexpr UINT32 CENTERTON_PROCESSOR_SIGNATURE = 0x30669;
constexpr UINT16 CENTERTON_MAX_TEMP = 120;

/// Thermal operations use the package's registers where it has them, else the core's. Power state 0 is full
/// speed and 7 the slowest; the clock's duty cycle makes them.
class IntelDeviceOperations : public DeviceOperations {
public:
    IntelDeviceOperations(unsigned long logicalProcessor, boost::shared_ptr<MSR::MSR_Transport> transport,
                          MSR::MSR_CommandFactory& msrCommands, CPUID::CommandFactory& cpuidCommands,
                          const FileSystemOperations& fileSystemOperations)
        : logicalProcessor(logicalProcessor),
          transport(transport),
          msrCommands(msrCommands),
          cpuidCommands(cpuidCommands),
          fileSystemOperations(fileSystemOperations) {}

    // The two logs share a register: clearing one clears both.
    EventStatus resetHeatThresholdStatus() override;
    EventStatus wasHeatThresholdExceeded(bool& exceeded) override;
    bool isPackageThermalAvailable() override;
    EventStatus resetProcessorThrottledStatus() override;
    EventStatus hasProcessorThrottled(bool& throttled) override;
    EventStatus getCurrentTemperature(UINT16& degrees) override;
    EventStatus getMaximumOperatingTemperature(UINT16& degrees) override;
    EventStatus getMinimumOperatingTemperature(UINT16& degrees) override;

    EventStatus isPowerStateSwitchingEnabled(bool& enabled) override;
    EventStatus getPowerState(UINT8& state) override;
    /// A state above 7 is taken as full speed.
    EventStatus setPowerState(UINT8 state) override;
    EventStatus setLowestPerformancePowerState() override;
    EventStatus setHighestPerformancePowerState() override;
    EventStatus getPStateVoltage(float& volts) override;
    std::string getCpuFamily() override { return "Intel"; }
    EventStatus isTurboModeDisabled(bool& disabled) override;
    EventStatus getCriticalTempState(bool& critical) override;

private:
    typedef bool (MSR::Intel::PackageThermalStatusCommand__Read::*PackageFlag)();
    typedef bool (MSR::Intel::ThermalStatusCommand__Read::*CoreFlag)();

    EventStatus readThermalFlag(const char* signature, PackageFlag packageFlag, CoreFlag coreFlag,
                                bool& flag);
    /// If it is set.
    EventStatus clearThermalLog(const char* signature, PackageFlag packageFlag, CoreFlag coreFlag);
    /// How often Linux found the processor or its package too hot; nothing where it doesn't count.
    std::optional<UINT64> readHeatCount() const;
    EventStatus setDutyCycle(const char* signature, MSR::Intel::ClockModulationDutyCycle dutyCycle);

    const unsigned long logicalProcessor;
    boost::shared_ptr<MSR::MSR_Transport> transport;
    MSR::MSR_CommandFactory& msrCommands;
    CPUID::CommandFactory& cpuidCommands;
    const FileSystemOperations& fileSystemOperations;

    std::optional<UINT64> earlierHeatCount;  // at the last reset
};

}  // namespace cpu
