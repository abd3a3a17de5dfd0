#include "hwaccess/cpu/DeviceOperations/IntelDeviceOperations.h"

#include "datafiles/DecimalNumber.h"
#include "events/Evt.h"
#include "events/OperationGuard.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"
#include "hwaccess/cpu/DeviceOperations/CommandQuery.h"

namespace cpu {

using MSR::MSR_CommandFactory;
using namespace MSR::Intel;

namespace {

constexpr UINT8 SLOWEST_POWER_STATE = 7;

}  // namespace

EventStatus IntelDeviceOperations::resetHeatThresholdStatus() {
    constexpr char SIGNATURE[] = "virtual EventStatus cpu::IntelDeviceOperations::resetHeatThresholdStatus()";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        earlierHeatCount = readHeatCount();
        status.append(clearThermalLog(SIGNATURE,
                                      &PackageThermalStatusCommand__Read::isPackageThermalStatusLogSet,
                                      &ThermalStatusCommand__Read::isThermalStatusLogSet));
    });
}

EventStatus IntelDeviceOperations::resetProcessorThrottledStatus() {
    return clearThermalLog("virtual EventStatus cpu::IntelDeviceOperations::resetProcessorThrottledStatus()",
                           &PackageThermalStatusCommand__Read::isPackage_PROCHOT_OrFORCEPR_LogSet,
                           &ThermalStatusCommand__Read::isPROCHOT_OrFORCEPR_LogSet);
}

EventStatus IntelDeviceOperations::wasHeatThresholdExceeded(bool& exceeded) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus cpu::IntelDeviceOperations::wasHeatThresholdExceeded(bool&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        // Linux clears the log of a hot processor itself, each second, but counts.
        if (earlierHeatCount && readHeatCount() > earlierHeatCount)
            exceeded = true;
        else
            status.append(readThermalFlag(SIGNATURE,
                                          &PackageThermalStatusCommand__Read::isPackageThermalStatusLogSet,
                                          &ThermalStatusCommand__Read::isThermalStatusLogSet, exceeded));
    });
}

EventStatus IntelDeviceOperations::hasProcessorThrottled(bool& throttled) {
    return readThermalFlag("virtual EventStatus cpu::IntelDeviceOperations::hasProcessorThrottled(bool&)",
                           &PackageThermalStatusCommand__Read::isPackage_PROCHOT_OrFORCEPR_LogSet,
                           &ThermalStatusCommand__Read::isPROCHOT_OrFORCEPR_LogSet, throttled);
}

EventStatus IntelDeviceOperations::getCriticalTempState(bool& critical) {
    return readThermalFlag("virtual EventStatus cpu::IntelDeviceOperations::getCriticalTempState(bool&)",
                           &PackageThermalStatusCommand__Read::isPackageCriticalTemperatureStatusActive,
                           &ThermalStatusCommand__Read::isCriticalTemperatureStatusActive, critical);
}

bool IntelDeviceOperations::isPackageThermalAvailable() {
    bool available = false;
    guardOperation("virtual bool cpu::IntelDeviceOperations::isPackageThermalAvailable()", [&](EventStatus&) {
        const auto command = cpuidCommands.createIntelStandardFunction0006_Command();
        command->execute();
        available =
            command->getDigitalThermalSensorParameterStructure().isPackageThermalManagementAvailable();
    });
    return available;
}

EventStatus IntelDeviceOperations::getCurrentTemperature(UINT16& degrees) {
    return guardOperation("virtual EventStatus cpu::IntelDeviceOperations::getCurrentTemperature(UINT16&)",
                          [&](EventStatus& status) {
                              UINT8 degreesBelowMaximum;
                              bool critical;
                              if (isPackageThermalAvailable()) {
                                  const auto command =
                                      msrCommands.createIntelPackageThermalStatusCommand__Read();
                                  command->execute(*transport);
                                  degreesBelowMaximum = command->getPackageDigitalReadout();
                                  critical = command->isPackageCriticalTemperatureStatusActive();
                              } else {
                                  const auto command = msrCommands.createIntelThermalStatusCommand__Read();
                                  command->execute(*transport);
                                  if (!command->isDigitalReadoutReadingValid()) {
                                      status.append(Evt::driveTemperatureMayBeInvalid);
                                      return;
                                  }
                                  degreesBelowMaximum = command->getDigitalReadout();
                                  critical = command->isCriticalTemperatureStatusActive();
                              }
                              UINT16 maximum = 0;
                              status.append(getMaximumOperatingTemperature(maximum));
                              if (status.hasFailureEvents()) return;
                              // The readout stops at the maximum: how far above it the processor is, nobody
                              // knows.
                              if (degreesBelowMaximum == 0 && critical)
                                  degrees = maximum + 1;
                              else
                                  degrees = maximum > degreesBelowMaximum ? maximum - degreesBelowMaximum : 0;
                          });
}

EventStatus IntelDeviceOperations::getMaximumOperatingTemperature(UINT16& degrees) {
    return guardOperation(
        "virtual EventStatus cpu::IntelDeviceOperations::getMaximumOperatingTemperature(UINT16&)",
        [&](EventStatus&) {
            const auto command = cpuidCommands.createStandardFunction0001_Command();
            command->execute();
            if (command->getProcessorSignature() == CENTERTON_PROCESSOR_SIGNATURE)
                degrees = CENTERTON_MAX_TEMP;
            else
                degrees = query(msrCommands, &MSR_CommandFactory::createIntelTemperatureTargetCommand,
                                *transport, &TemperatureTargetCommand::getTemperatureTarget);
        });
}

EventStatus IntelDeviceOperations::getMinimumOperatingTemperature(UINT16& degrees) {
    degrees = MINIMUM_OPERATING_TEMPERATURE;
    return EventStatus();
}

EventStatus IntelDeviceOperations::isPowerStateSwitchingEnabled(bool& enabled) {
    return guardOperation(
        "virtual EventStatus cpu::IntelDeviceOperations::isPowerStateSwitchingEnabled(bool&)",
        [&](EventStatus&) {
            enabled = query(msrCommands, &MSR_CommandFactory::createIntelClockModulationCommand__Read,
                            *transport, &ClockModulationCommand__Read::isClockModulationEnabled);
        });
}

EventStatus IntelDeviceOperations::getPowerState(UINT8& state) {
    return guardOperation("virtual EventStatus cpu::IntelDeviceOperations::getPowerState(UINT8&)",
                          [&](EventStatus&) {
                              const auto command = msrCommands.createIntelClockModulationCommand__Read();
                              command->execute(*transport);
                              if (!command->isClockModulationEnabled())
                                  state = 0;
                              else if (command->getClockModulationDutyCycle() != DUTY_CYCLE_RESERVED)
                                  state = CLOCK_MODULATION_OFF - command->getClockModulationDutyCycle();
                          });
}

EventStatus IntelDeviceOperations::setPowerState(UINT8 state) {
    return setDutyCycle("virtual EventStatus cpu::IntelDeviceOperations::setPowerState(UINT8)",
                        state <= SLOWEST_POWER_STATE
                            ? static_cast<ClockModulationDutyCycle>(CLOCK_MODULATION_OFF - state)
                            : CLOCK_MODULATION_OFF);
}

EventStatus IntelDeviceOperations::setLowestPerformancePowerState() {
    return setDutyCycle("virtual EventStatus cpu::IntelDeviceOperations::setLowestPerformancePowerState()",
                        DUTY_CYCLE_1_8);
}

EventStatus IntelDeviceOperations::setHighestPerformancePowerState() {
    return setDutyCycle("virtual EventStatus cpu::IntelDeviceOperations::setHighestPerformancePowerState()",
                        CLOCK_MODULATION_OFF);
}

EventStatus IntelDeviceOperations::getPStateVoltage(float& volts) {
    return guardOperation(
        "virtual EventStatus cpu::IntelDeviceOperations::getPStateVoltage(float&)", [&](EventStatus&) {
            volts = query(msrCommands, &MSR_CommandFactory::createIntelPerformanceStatusCommand__Read,
                          *transport, &PerformanceStatusCommand__Read::getPStateVoltage);
        });
}

EventStatus IntelDeviceOperations::isTurboModeDisabled(bool& disabled) {
    return guardOperation(
        "virtual EventStatus cpu::IntelDeviceOperations::isTurboModeDisabled(bool&)", [&](EventStatus&) {
            disabled = query(msrCommands, &MSR_CommandFactory::createIA32MiscEnableStatusCommand__Read,
                             *transport, &IA32MiscEnableStatusCommand_Read::isTurboBoostDisabled);
        });
}

EventStatus IntelDeviceOperations::readThermalFlag(const char* signature, PackageFlag packageFlag,
                                                   CoreFlag coreFlag, bool& flag) {
    return guardOperation(signature, [&](EventStatus&) {
        if (isPackageThermalAvailable())
            flag = query(msrCommands, &MSR_CommandFactory::createIntelPackageThermalStatusCommand__Read,
                         *transport, packageFlag);
        else
            flag = query(msrCommands, &MSR_CommandFactory::createIntelThermalStatusCommand__Read, *transport,
                         coreFlag);
    });
}

EventStatus IntelDeviceOperations::clearThermalLog(const char* signature, PackageFlag packageFlag,
                                                   CoreFlag coreFlag) {
    return guardOperation(signature, [&](EventStatus& status) {
        bool isSet = false;
        status.append(readThermalFlag(signature, packageFlag, coreFlag, isSet));
        if (!isSet) return;
        if (isPackageThermalAvailable())
            clearLog(signature, status, msrCommands.createIntelPackageThermalStatusCommand__Clear(),
                     *transport);
        else
            clearLog(signature, status, msrCommands.createIntelThermalStatusCommand__Clear(), *transport);
    });
}

std::optional<UINT64> IntelDeviceOperations::readHeatCount() const {
    std::optional<UINT64> sum;
    for (const char* const name : {"core_throttle_count", "package_throttle_count"}) {
        const std::string count = fileSystemOperations.readTextFileContents(
            "/sys/devices/system/cpu/cpu" + std::to_string(logicalProcessor) + "/thermal_throttle/" + name);
        if (isDecimalNumber(count)) sum = sum.value_or(0) + parseDecimalNumber<UINT64>(count);
    }
    return sum;
}

EventStatus IntelDeviceOperations::setDutyCycle(const char* signature, ClockModulationDutyCycle dutyCycle) {
    return guardOperation(signature, [&](EventStatus&) {
        msrCommands.createIntelClockModulationCommand__Set(dutyCycle)->execute(*transport);
    });
}

}  // namespace cpu
