#include "hwaccess/cpu/Command/MSR/IntelCommands.h"

#include "foundation/Debugger.h"

namespace cpu::MSR::Intel {

namespace {

constexpr UINT32 PERFORMANCE_STATUS = 0x198;
constexpr UINT32 CLOCK_MODULATION = 0x19A;
constexpr UINT32 THERMAL_STATUS = 0x19C;
constexpr UINT32 MISC_ENABLE = 0x1A0;
constexpr UINT32 TEMPERATURE_TARGET = 0x1A2;
constexpr UINT32 PACKAGE_THERMAL_STATUS = 0x1B1;

void logRegister(const char* text, const ClockModulationRegister& record) {
    dbg::info(0) << text << ", extended duty cycle=" << record.extendedDutyCycle
                 << ", duty cycle=" << record.dutyCycle << ", clock modulation enable=" << record.enabled
                 << std::endl;
}

void writeZero(MSR_Transport& transport, UINT32 registerNumber) {
    UINT64 zero = 0;
    const WrappingByteBuffer buffer(zero);
    transport.executeWrite(registerNumber, buffer);
}

}  // namespace

void ClockModulationCommand__Read::execute(MSR_Transport& transport) {
    dbg::info(0) << "virtual void "
                    "cpu::MSR::Intel::ClockModulationCommand__Read::execute(cpu::MSR::MSR_Transport&), "
                    "reading clock modulation MSR"
                 << std::endl;
    const ClockModulationRegister& record = image.read(transport, CLOCK_MODULATION);
    logRegister(
        "virtual void cpu::MSR::Intel::ClockModulationCommand__Read::execute(cpu::MSR::MSR_Transport&), "
        "clock modulation MSR has been read",
        record);
}

bool ClockModulationCommand__Read::isClockModulationEnabled() {
    return image.get("virtual bool cpu::MSR::Intel::ClockModulationCommand__Read::isClockModulationEnabled()")
        .enabled;
}

ClockModulationDutyCycle ClockModulationCommand__Read::getClockModulationDutyCycle() {
    return static_cast<ClockModulationDutyCycle>(
        image
            .get("virtual cpu::MSR::Intel::ClockModulationDutyCycle "
                 "cpu::MSR::Intel::ClockModulationCommand__Read::getClockModulationDutyCycle()")
            .dutyCycle);
}

void ClockModulationCommand__Set::execute(MSR_Transport& transport) {
    ClockModulationRegister record = ClockModulationRegister();
    if (dutyCycle != CLOCK_MODULATION_OFF) {
        record.enabled = 1;
        record.dutyCycle = dutyCycle & 7;
    }
    logRegister(
        "virtual void cpu::MSR::Intel::ClockModulationCommand__Set::execute(cpu::MSR::MSR_Transport&), "
        "writing clock modulation MSR",
        record);
    const WrappingByteBuffer buffer(record);
    transport.executeWrite(CLOCK_MODULATION, buffer);
}

void PerformanceStatusCommand__Read::execute(MSR_Transport& transport) {
    image.read(transport, PERFORMANCE_STATUS);
}

float PerformanceStatusCommand__Read::getPStateVoltage() {
    const UINT16 voltage =
        image.get("virtual float cpu::MSR::Intel::PerformanceStatusCommand__Read::getPStateVoltage()")
            .voltage;
    return static_cast<float>(voltage) / 8192;
}

void TemperatureTargetCommand::execute(MSR_Transport& transport) {
    image.read(transport, TEMPERATURE_TARGET);
}

UINT8 TemperatureTargetCommand::getTemperatureTarget() {
    return image.get("virtual UINT8 cpu::MSR::Intel::TemperatureTargetCommand::getTemperatureTarget()")
        .target;
}

void ThermalStatusCommand__Clear::execute(MSR_Transport& transport) {
    writeZero(transport, THERMAL_STATUS);
}

void ThermalStatusCommand__Read::execute(MSR_Transport& transport) {
    image.read(transport, THERMAL_STATUS);
}

bool ThermalStatusCommand__Read::isThermalStatusLogSet() {
    return image.get("virtual bool cpu::MSR::Intel::ThermalStatusCommand__Read::isThermalStatusLogSet()")
        .thermalStatusLog;
}

bool ThermalStatusCommand__Read::isCriticalTemperatureStatusActive() {
    return image
        .get(
            "virtual bool "
            "cpu::MSR::Intel::ThermalStatusCommand__Read::isCriticalTemperatureStatusActive()")
        .criticalTemperature;
}

bool ThermalStatusCommand__Read::isPROCHOT_OrFORCEPR_LogSet() {
    return image.get("virtual bool cpu::MSR::Intel::ThermalStatusCommand__Read::isPROCHOT_OrFORCEPR_LogSet()")
        .prochotOrForceprLog;
}

bool ThermalStatusCommand__Read::isDigitalReadoutReadingValid() {
    return image
        .get("virtual bool cpu::MSR::Intel::ThermalStatusCommand__Read::isDigitalReadoutReadingValid()")
        .readingValid;
}

UINT8 ThermalStatusCommand__Read::getDigitalReadout() {
    return image.get("virtual UINT8 cpu::MSR::Intel::ThermalStatusCommand__Read::getDigitalReadout()")
        .digitalReadout;
}

void PackageThermalStatusCommand__Clear::execute(MSR_Transport& transport) {
    writeZero(transport, PACKAGE_THERMAL_STATUS);
}

void PackageThermalStatusCommand__Read::execute(MSR_Transport& transport) {
    image.read(transport, PACKAGE_THERMAL_STATUS);
}

bool PackageThermalStatusCommand__Read::isPackageThermalStatusLogSet() {
    return image
        .get(
            "virtual bool "
            "cpu::MSR::Intel::PackageThermalStatusCommand__Read::isPackageThermalStatusLogSet()")
        .thermalStatusLog;
}

bool PackageThermalStatusCommand__Read::isPackage_PROCHOT_OrFORCEPR_LogSet() {
    return image
        .get(
            "virtual bool "
            "cpu::MSR::Intel::PackageThermalStatusCommand__Read::isPackage_PROCHOT_OrFORCEPR_LogSet()")
        .prochotOrForceprLog;
}

bool PackageThermalStatusCommand__Read::isPackageCriticalTemperatureStatusActive() {
    return image
        .get(
            "virtual bool "
            "cpu::MSR::Intel::PackageThermalStatusCommand__Read::isPackageCriticalTemperatureStatusActive()")
        .criticalTemperature;
}

UINT8 PackageThermalStatusCommand__Read::getPackageDigitalReadout() {
    return image
        .get("virtual UINT8 cpu::MSR::Intel::PackageThermalStatusCommand__Read::getPackageDigitalReadout()")
        .digitalReadout;
}

void IA32MiscEnableStatusCommand_Read::execute(MSR_Transport& transport) {
    image.read(transport, MISC_ENABLE);
}

bool IA32MiscEnableStatusCommand_Read::isTurboBoostDisabled() {
    return image.get("virtual bool cpu::MSR::Intel::IA32MiscEnableStatusCommand_Read::isTurboBoostDisabled()")
        .turboModeDisabled;
}

}  // namespace cpu::MSR::Intel
