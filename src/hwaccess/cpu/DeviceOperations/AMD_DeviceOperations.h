// The operations of one logical processor of AMD's family 10h.
#pragma once

#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceCommandFactory.h"
#include "hwaccess/cpu/Command/MSR/MSR_CommandFactory.h"
#include "hwaccess/cpu/DeviceOperations.h"
#include "os/TimeOperations.h"

namespace cpu {

/// Temperatures and their status belong to the package, power states to the logical processor.
class AMD_DeviceOperations : public DeviceOperations {
public:
    /// `nodeTransport` reaches the miscellaneous-control function of the processor's package.
    AMD_DeviceOperations(const boost::shared_ptr<MSR::MSR_Transport>& msrTransport,
                         MSR::MSR_CommandFactory& msrCommands,
                         const boost::shared_ptr<ConfigSpace::ConfigSpaceTransport>& nodeTransport,
                         ConfigSpace::ConfigSpaceCommandFactory& nodeCommands,
                         const TimeOperations& timeOperations)
        : msrTransport(msrTransport),
          msrCommands(msrCommands),
          nodeTransport(nodeTransport),
          nodeCommands(nodeCommands),
          timeOperations(timeOperations) {}

    // Reads the status first and clears it only if it is set. As the status belongs to the
    // package, clearing it through one logical processor clears it for the others of that package
    // too.
    EventStatus resetHeatThresholdStatus() override;
    EventStatus wasHeatThresholdExceeded(bool& exceeded) override;
    // This and hasProcessorThrottled() throw std::domain_error, so a caller must be ready for an
    // exception instead of a status.
    EventStatus resetProcessorThrottledStatus() override;
    EventStatus hasProcessorThrottled(bool& throttled) override;
    EventStatus getCurrentTemperature(UINT16& degrees) override;
    EventStatus getMaximumOperatingTemperature(UINT16& degrees) override;
    EventStatus getMinimumOperatingTemperature(UINT16& degrees) override;

    EventStatus isPowerStateSwitchingEnabled(bool& enabled) override;
    EventStatus getPowerState(UINT8& state) override;
    // Blocks the calling thread for the settling time after a successful write, as do the two
    // methods below.
    EventStatus setPowerState(UINT8 state) override;
    EventStatus setLowestPerformancePowerState() override;
    EventStatus setHighestPerformancePowerState() override;
    /// Always 0.
    EventStatus getPStateVoltage(float& volts) override;
    std::string getCpuFamily() override { return "AMD"; }

private:
    // Serves the two heat-threshold operations and the maximum temperature, which take their
    // answers from the same register.
    boost::shared_ptr<ConfigSpace::AMD::HardwareThermalControlCommand__Read> readThermalControl();
    void switchPowerState(UINT8 state);

    // Shared ownership keeps the transport usable for as long as this object lives, even if the
    // caller drops its own pointer.
    boost::shared_ptr<MSR::MSR_Transport> msrTransport;
    // Held by reference, like nodeCommands and timeOperations: whoever creates this object must
    // keep all three alive longer than it.
    MSR::MSR_CommandFactory& msrCommands;
    boost::shared_ptr<ConfigSpace::ConfigSpaceTransport> nodeTransport;
    ConfigSpace::ConfigSpaceCommandFactory& nodeCommands;
    const TimeOperations& timeOperations;
};

}  // namespace cpu
