/*
 * Creates each register command as a new object held by a shared pointer, so no command carries
 * over an image from an earlier use. The transport isn't chosen here: the caller passes one to
 * execute(), and the same command class therefore serves whichever logical processor that
 * transport reaches. Two of the commands, clock modulation and the AMD P-state control, take their
 * value when they are created.
 */
#include "hwaccess/cpu/Command/MSR/MSR_CommandFactory.h"

#include <boost/make_shared.hpp>

namespace cpu::MSR {

boost::shared_ptr<Intel::ClockModulationCommand__Read>
MSR_CommandFactory::createIntelClockModulationCommand__Read() {
    return boost::make_shared<Intel::ClockModulationCommand__Read>();
}

boost::shared_ptr<Intel::ClockModulationCommand__Set>
MSR_CommandFactory::createIntelClockModulationCommand__Set(Intel::ClockModulationDutyCycle dutyCycle) {
    // The command's constructor just stores the value, so creating it refuses no duty cycle, not
    // even DUTY_CYCLE_RESERVED.
    return boost::make_shared<Intel::ClockModulationCommand__Set>(dutyCycle);
}

boost::shared_ptr<Intel::TemperatureTargetCommand> MSR_CommandFactory::createIntelTemperatureTargetCommand() {
    return boost::make_shared<Intel::TemperatureTargetCommand>();
}

boost::shared_ptr<Intel::ThermalStatusCommand__Clear>
MSR_CommandFactory::createIntelThermalStatusCommand__Clear() {
    return boost::make_shared<Intel::ThermalStatusCommand__Clear>();
}

boost::shared_ptr<Intel::ThermalStatusCommand__Read>
MSR_CommandFactory::createIntelThermalStatusCommand__Read() {
    return boost::make_shared<Intel::ThermalStatusCommand__Read>();
}

boost::shared_ptr<Intel::PackageThermalStatusCommand__Read>
MSR_CommandFactory::createIntelPackageThermalStatusCommand__Read() {
    return boost::make_shared<Intel::PackageThermalStatusCommand__Read>();
}

boost::shared_ptr<Intel::PackageThermalStatusCommand__Clear>
MSR_CommandFactory::createIntelPackageThermalStatusCommand__Clear() {
    return boost::make_shared<Intel::PackageThermalStatusCommand__Clear>();
}

boost::shared_ptr<Intel::PerformanceStatusCommand__Read>
MSR_CommandFactory::createIntelPerformanceStatusCommand__Read() {
    return boost::make_shared<Intel::PerformanceStatusCommand__Read>();
}

boost::shared_ptr<Intel::IA32MiscEnableStatusCommand_Read>
MSR_CommandFactory::createIA32MiscEnableStatusCommand__Read() {
    // The class has one underscore before Read where this method has two; both spellings are
    // needed as they stand.
    return boost::make_shared<Intel::IA32MiscEnableStatusCommand_Read>();
}

boost::shared_ptr<AMD::PowerStateStatusCommand> MSR_CommandFactory::createAMD_PowerStateStatusCommand() {
    return boost::make_shared<AMD::PowerStateStatusCommand>();
}

boost::shared_ptr<AMD::PowerStateControlCommand> MSR_CommandFactory::createAMD_PowerStateControlCommand(
    UINT8 powerState) {
    // The range check isn't made in this method but while the command is constructed: for P-state
    // 8 the exception leaves make_shared and the caller gets no command.
    return boost::make_shared<AMD::PowerStateControlCommand>(powerState);
}

boost::shared_ptr<AMD::PowerStateCurrentLimitCommand>
MSR_CommandFactory::createAMD_PowerStateCurrentLimitCommand() {
    return boost::make_shared<AMD::PowerStateCurrentLimitCommand>();
}

}  // namespace cpu::MSR
