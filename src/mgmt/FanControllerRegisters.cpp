/*
 * Locks or releases the fans' speeds by reading a table of 16 entries, changing those of present
 * fans and writing the whole table back. Both commands share the presence test and the calculation
 * of the lock, which are templates because the entries differ in type. Both throw when no fan is
 * present. Otherwise the APML command hands on the status of its read and write, while the other
 * one returns an empty status.
 */
#include "mgmt/FanControllerRegisters.h"

#include <algorithm>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "mgmt/SMIF/FanRegisterAccess.h"

namespace Tavo::FanControllerRegisters {

namespace {

constexpr std::size_t FANS = 16;
constexpr UINT8 BLOWOUT = 0x20;

template <typename Fan>
bool isPresent(const Fan& fan) {
    return fan.status & SMIF::FAN_PRESENT;
}

/// A refused read can't be told from a server without fans. Written back, its zeros would be the limits.
template <typename Fan>
void requireFans(const char* where, const Fan (&fans)[FANS]) {
    if (std::none_of(fans, fans + FANS, isPresent<Fan>))
        throw err::HardwareAccessError(where, "The fan controller shows no fans.");
}

/// In bytes, as the fan controller calculates: a range below 0 wraps.
template <typename Fan>
void setBlowoutLock(Fan& fan, bool blowout) {
    if (blowout) {
        fan.status |= BLOWOUT;
        const UINT8 range = fan.max - fan.min;
        // With min 50 and max 250 the range is 200 and the speed 50 + 120 = 170; a blowout_speed
        // of 150 would lower the lock to 150. The step through unsigned int makes a sum above 255
        // wrap, which a direct conversion from float doesn't promise: min 200 and max 100 give a
        // range of 156, then 293, which becomes 37.
        const UINT8 speed = static_cast<UINT8>(static_cast<unsigned int>(fan.min + range * 0.6f));
        fan.lock_speed = std::min<UINT8>(speed, fan.blowout_speed);
    } else {
        fan.status &= ~BLOWOUT;
        fan.lock_speed = 0;
    }
}

template <typename Fan>
void debugRegisters(UINT16 id, const Fan& fan, const char* speedName, UINT8 speed, const char* beforeFirst,
                    const char* beforeOthers) {
    dbg::info(0) << "FanPWM(" << id << ")" << beforeFirst << "status: " << UINT16(fan.status) << beforeOthers
                 << speedName << ": " << speed << beforeOthers << "min: " << fan.min << beforeOthers
                 << "max: " << fan.max << beforeOthers << "blowout_speed: " << fan.blowout_speed
                 << beforeOthers << "lock_speed: " << fan.lock_speed << beforeOthers
                 << "pct_blowout: " << fan.pct_blowout << std::endl;
}

}  // namespace

EventStatus SetAPML_RegistersCommand::execute() {
    SMIF::PlatDefFanPWM fans[FANS] = {};
    WrappingByteBuffer table(fans);
    EventStatus status = helper->readFanRegisters(0, table);
    // Nothing may be written after a failed read: entries still at zero would reach the controller
    // as limits.
    if (status.hasFailureEvents()) return status;
    requireFans("virtual EventStatus Tavo::FanControllerRegisters::SetAPML_RegistersCommand::execute()",
                fans);
    for (SMIF::PlatDefFanPWM& fan : fans) {
        if (fan.flags & SMIF::APML_FLAGS_ENABLE) fan = {};  // absent, for the helper too: it writes no lock
        if (isPresent(fan)) setBlowoutLock(fan, blowout);
    }
    // The events of the write join those of the read, so the caller learns of a failure here as
    // well.
    status.append(helper->writeFanRegisters(0, table));
    for (const SMIF::PlatDefFanPWM& fan : fans)
        if (isPresent(fan)) debugRegisters(fan.recordID, fan, "fanPWM", fan.fanPWM, "\n ", "\n ");
    return status;
}

EventStatus SetPWM_RegistersCommand::execute() {
    SMIF::FAN_PWM fans[FANS] = {};
    WrappingByteBuffer table(fans);
    helper->readFanRegisters(SMIF::FAN_PWM_TABLE, table);
    requireFans("virtual EventStatus Tavo::FanControllerRegisters::SetPWM_RegistersCommand::execute()", fans);
    for (SMIF::FAN_PWM& fan : fans)
        if (isPresent(fan)) setBlowoutLock(fan, blowout);
    helper->writeFanRegisters(SMIF::FAN_PWM_TABLE, table);
    // Entries of this table are logged under their index, whereas the APML ones bring a recordID.
    for (std::size_t index = 0; index < FANS; ++index)
        if (isPresent(fans[index]))
            debugRegisters(static_cast<UINT16>(index), fans[index], "out", fans[index].out, " ", ", ");
    return EventStatus();
}

}  // namespace Tavo::FanControllerRegisters
