#include "hwaccess/cpu/Command/MSR/AMD_Commands.h"

namespace cpu::MSR::AMD {

namespace {

constexpr UINT32 PSTATE_CURRENT_LIMIT = 0xC0010061;
constexpr UINT32 PSTATE_CONTROL = 0xC0010062;
constexpr UINT32 PSTATE_STATUS = 0xC0010063;

}  // namespace

void PowerStateStatusCommand::execute(MSR_Transport& transport) {
    image.read(transport, PSTATE_STATUS);
}

UINT8 PowerStateStatusCommand::getCurrentPowerState() {
    return image.get("virtual UINT8 cpu::MSR::AMD::PowerStateStatusCommand::getCurrentPowerState()")
        .currentState;
}

PowerStateControlCommand::PowerStateControlCommand(UINT8 powerState) : powerState(powerState) {
    if (powerState > MAX_PSTATE_CMD_VALUE) throw err::SoftwareInvalidArgument("", "", "", "");
}

void PowerStateControlCommand::execute(MSR_Transport& transport) {
    PowerStateControlRegister record = PowerStateControlRegister();
    record.command = powerState & 7;
    const WrappingByteBuffer buffer(record);
    transport.executeWrite(PSTATE_CONTROL, buffer);
}

void PowerStateCurrentLimitCommand::execute(MSR_Transport& transport) {
    image.read(transport, PSTATE_CURRENT_LIMIT);
}

UINT8 PowerStateCurrentLimitCommand::getPowerStateMaximumValue() {
    return image
        .get("virtual UINT8 cpu::MSR::AMD::PowerStateCurrentLimitCommand::getPowerStateMaximumValue()")
        .maximumValue;
}

UINT8 PowerStateCurrentLimitCommand::getCurrentPowerStateLimit() {
    return image
        .get("virtual UINT8 cpu::MSR::AMD::PowerStateCurrentLimitCommand::getCurrentPowerStateLimit()")
        .currentLimit;
}

}  // namespace cpu::MSR::AMD
