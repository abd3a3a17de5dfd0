// Makes the commands on model-specific registers. Nothing is read or written before their execute().
#pragma once

#include <boost/shared_ptr.hpp>

#include "hwaccess/cpu/Command/MSR/AMD_Commands.h"
#include "hwaccess/cpu/Command/MSR/IntelCommands.h"

namespace cpu::MSR {

// Holds no state, so one factory can serve the operations of several processors.
// AMD_DeviceOperations hands pointers to some of these methods to query(), so a changed name or
// parameter list here must be followed there. The calls stay virtual through such pointers, and a
// derived factory's commands are used.
class MSR_CommandFactory {
public:
    virtual ~MSR_CommandFactory() {}
    virtual boost::shared_ptr<Intel::ClockModulationCommand__Read> createIntelClockModulationCommand__Read();
    // The duty cycle is fixed for the life of the command; another one needs a new command.
    virtual boost::shared_ptr<Intel::ClockModulationCommand__Set> createIntelClockModulationCommand__Set(
        Intel::ClockModulationDutyCycle dutyCycle);
    virtual boost::shared_ptr<Intel::TemperatureTargetCommand> createIntelTemperatureTargetCommand();
    virtual boost::shared_ptr<Intel::ThermalStatusCommand__Clear> createIntelThermalStatusCommand__Clear();
    virtual boost::shared_ptr<Intel::ThermalStatusCommand__Read> createIntelThermalStatusCommand__Read();
    virtual boost::shared_ptr<Intel::PackageThermalStatusCommand__Read>
    createIntelPackageThermalStatusCommand__Read();
    virtual boost::shared_ptr<Intel::PackageThermalStatusCommand__Clear>
    createIntelPackageThermalStatusCommand__Clear();
    virtual boost::shared_ptr<Intel::PerformanceStatusCommand__Read>
    createIntelPerformanceStatusCommand__Read();
    virtual boost::shared_ptr<Intel::IA32MiscEnableStatusCommand_Read>
    createIA32MiscEnableStatusCommand__Read();
    virtual boost::shared_ptr<AMD::PowerStateStatusCommand> createAMD_PowerStateStatusCommand();
    /// Throws err::SoftwareInvalidArgument for a P-state above 7.
    virtual boost::shared_ptr<AMD::PowerStateControlCommand> createAMD_PowerStateControlCommand(
        UINT8 powerState);
    // One execute() serves both limits: isPowerStateSwitchingEnabled() takes the slowest and the
    // fastest P-state from the same command.
    virtual boost::shared_ptr<AMD::PowerStateCurrentLimitCommand> createAMD_PowerStateCurrentLimitCommand();
};

}  // namespace cpu::MSR
