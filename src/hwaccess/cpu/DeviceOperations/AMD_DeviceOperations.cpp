/*
 * Carries out the operations with short-lived commands, created and executed for each call, so no
 * register value is kept between calls. Thermal status and temperatures go through nodeCommands
 * and nodeTransport, P-states through msrCommands and msrTransport. The methods that touch
 * hardware run their work as a lambda in guardOperation(), which gets the method's signature and
 * gives the lambda a status for its events. The methods for the lowest and highest performance
 * look up a limit first and then change the state by the same path as setPowerState().
 */
#include "hwaccess/cpu/DeviceOperations/AMD_DeviceOperations.h"

#include <stdexcept>

#include "events/Evt.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "hwaccess/cpu/DeviceOperations/CommandQuery.h"

namespace cpu {

using ConfigSpace::AMD::HardwareThermalControlCommand__Read;
using MSR::MSR_CommandFactory;
using MSR::AMD::PowerStateCurrentLimitCommand;
using MSR::AMD::PowerStateStatusCommand;

namespace {

// Waited after each P-state change, so a switch takes at least a quarter of a second.
constexpr unsigned int POWER_STATE_SETTLING_MILLISECONDS = 250;

}  // namespace

EventStatus AMD_DeviceOperations::resetHeatThresholdStatus() {
    // Named once because both guardOperation() and clearLog() need it.
    constexpr char SIGNATURE[] = "virtual EventStatus cpu::AMD_DeviceOperations::resetHeatThresholdStatus()";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        // The clear command is created only when the status is set; otherwise the call ends after
        // the read.
        if (readThermalControl()->isHTC_ActiveStatusSet())
            clearLog(SIGNATURE, status, nodeCommands.createAMD_HardwareThermalControlCommand__Clear(),
                     *nodeTransport);
    });
}

EventStatus AMD_DeviceOperations::wasHeatThresholdExceeded(bool& exceeded) {
    return guardOperation("virtual EventStatus cpu::AMD_DeviceOperations::wasHeatThresholdExceeded(bool&)",
                          [&](EventStatus& status) {
                              // Presence and status are taken from the same executed command, so
                              // they belong together. Without the thermal control, `exceeded`
                              // keeps the caller's value and the event tells that there is no
                              // answer.
                              const auto control = readThermalControl();
                              if (control->isPresent())
                                  exceeded = control->isHTC_ActiveStatusSet();
                              else
                                  status.append(Evt::heatNotRecorded);
                          });
}

EventStatus AMD_DeviceOperations::resetProcessorThrottledStatus() {
    // Thrown outside guardOperation(), so the exception goes straight to the caller, as for an
    // operation that the class doesn't replace.
    throw std::domain_error("not supported");
}

EventStatus AMD_DeviceOperations::hasProcessorThrottled(bool&) {
    throw std::domain_error("not supported");
}

EventStatus AMD_DeviceOperations::getCurrentTemperature(UINT16& degrees) {
    return guardOperation("virtual EventStatus cpu::AMD_DeviceOperations::getCurrentTemperature(UINT16&)",
                          [&](EventStatus& status) {
                              const auto command = nodeCommands.createAMD_ReportedTemperatureControlCommand();
                              command->execute(*nodeTransport);
                              // The temperature is taken only if the register reports one.
                              // Otherwise `degrees` stays as the caller set it, and the appended
                              // event is the sign not to use it.
                              if (command->isTemperatureReported())
                                  degrees = command->getCurrentTemperature();
                              else
                                  status.append(Evt::driveTemperatureMayBeInvalid);
                          });
}

EventStatus AMD_DeviceOperations::getMaximumOperatingTemperature(UINT16& degrees) {
    return guardOperation(
        "virtual EventStatus cpu::AMD_DeviceOperations::getMaximumOperatingTemperature(UINT16&)",
        [&](EventStatus&) {
            const auto control = readThermalControl();
            if (!control->isPresent()) return;
            degrees = control->getHTC_TemperatureLimit();
            dbg::info(0) << "getHTC_TemperatureLimit: " << degrees << std::endl;
        });
}

EventStatus AMD_DeviceOperations::getMinimumOperatingTemperature(UINT16& degrees) {
    // A constant for all vendors; no register is read, so there is nothing to guard.
    degrees = MINIMUM_OPERATING_TEMPERATURE;
    return EventStatus();
}

EventStatus AMD_DeviceOperations::isPowerStateSwitchingEnabled(bool& enabled) {
    return guardOperation(
        "virtual EventStatus cpu::AMD_DeviceOperations::isPowerStateSwitchingEnabled(bool&)",
        [&](EventStatus& status) {
            const auto command = msrCommands.createAMD_PowerStateCurrentLimitCommand();
            command->execute(*msrTransport);
            const UINT8 slowest = command->getPowerStateMaximumValue();
            const UINT8 fastest = command->getCurrentPowerStateLimit();
            // A higher P-state number means a slower state, so the fastest allowed number must not
            // be above the slowest. With limits 0 and 4 switching is enabled. With 4 and 4 a
            // single state is left, which gives false without an event. With 5 and 4 the limits
            // contradict each other, which gives the event and also false.
            if (fastest > slowest)
                status.append(Evt::invalidP_StateLimits + Msg::pstateLimitValues % fastest % slowest);
            enabled = fastest < slowest;
        });
}

EventStatus AMD_DeviceOperations::getPowerState(UINT8& state) {
    return guardOperation(
        "virtual EventStatus cpu::AMD_DeviceOperations::getPowerState(UINT8&)", [&](EventStatus&) {
            // Takes the factory's create method and the command's accessor as member pointers, so
            // the template arguments follow from the command's type.
            state = query(msrCommands, &MSR_CommandFactory::createAMD_PowerStateStatusCommand, *msrTransport,
                          &PowerStateStatusCommand::getCurrentPowerState);
        });
}

EventStatus AMD_DeviceOperations::setPowerState(UINT8 state) {
    return guardOperation("virtual EventStatus cpu::AMD_DeviceOperations::setPowerState(UINT8)",
                          [&](EventStatus&) { switchPowerState(state); });
}

EventStatus AMD_DeviceOperations::setLowestPerformancePowerState() {
    return guardOperation(
        "virtual EventStatus cpu::AMD_DeviceOperations::setLowestPerformancePowerState()", [&](EventStatus&) {
            // The slowest state has the highest number, so the maximum value is wanted here: with
            // a maximum of 4 the processor is sent to P-state 4.
            const UINT8 state =
                query(msrCommands, &MSR_CommandFactory::createAMD_PowerStateCurrentLimitCommand,
                      *msrTransport, &PowerStateCurrentLimitCommand::getPowerStateMaximumValue);
            dbg::info(0) << "AMD_DeviceOperations::setLowestPerformancePowerState(), "
                            "lowestPerformancePowerState: "
                         << state << std::endl;
            switchPowerState(state);
        });
}

EventStatus AMD_DeviceOperations::setHighestPerformancePowerState() {
    return guardOperation("virtual EventStatus cpu::AMD_DeviceOperations::setHighestPerformancePowerState()",
                          [&](EventStatus&) {
                              // The fastest state currently allowed isn't necessarily 0: with a
                              // limit of 1 the processor is sent to P-state 1. The limit is read
                              // again at each call because it can change while the system runs.
                              const UINT8 state = query(
                                  msrCommands, &MSR_CommandFactory::createAMD_PowerStateCurrentLimitCommand,
                                  *msrTransport, &PowerStateCurrentLimitCommand::getCurrentPowerStateLimit);
                              dbg::info(0) << "AMD_DeviceOperations::setHighestPerformancePowerState(), "
                                              "highestPerformancePowerState: "
                                           << state << std::endl;
                              switchPowerState(state);
                          });
}

EventStatus AMD_DeviceOperations::getPStateVoltage(float& volts) {
    // No register is read, so this is a fixed value and not a measurement.
    volts = 0;
    return EventStatus();
}

// Executes the command before returning it, so callers can use its accessors at once. Each call
// reads the register again.
boost::shared_ptr<HardwareThermalControlCommand__Read> AMD_DeviceOperations::readThermalControl() {
    const auto command = nodeCommands.createAMD_HardwareThermalControlCommand__Read();
    command->execute(*nodeTransport);
    return command;
}

// Creating the command checks the state, so a number above 7 throws before anything is written.
// The wait comes after the write, so that whatever the caller does next finds the processor
// settled; if the write throws, there is no wait. The new state isn't read back here.
void AMD_DeviceOperations::switchPowerState(UINT8 state) {
    msrCommands.createAMD_PowerStateControlCommand(state)->execute(*msrTransport);
    timeOperations.sleepMilliseconds(POWER_STATE_SETTLING_MILLISECONDS);
}

}  // namespace cpu
