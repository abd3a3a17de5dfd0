// The packet commands of the simulated management processor, and what it answers.
#pragma once

#include "simulator/management_processor/Packet.h"
#include "simulator/management_processor/State.h"

namespace simulator {

/// The reply to any packet: an error code when the command, the length, an access word, a checksum or a
/// number in it is wrong.
Packet answer(const State& state, const Packet& request);

// Values of the state. Bytes are written in hexadecimal digits, two each, with any space between.
constexpr const char* SELF_TEST_ERRORS = "selfTestErrors";  // a bit for each part that failed
constexpr const char* SECURITY_JUMPER = "securityJumper";   // 1: set
constexpr const char* SERIAL_SPEED = "serialSpeed";         // the code of the command line's speed
constexpr const char* LAST_RESET = "lastReset";             // the code of the last reset to factory defaults
constexpr const char* EEPROM = "eeprom";                    // its bytes as they are, once it was written
constexpr const char* LOOPBACK_PACKETS = "loopbackPackets";
constexpr const char* BAD_LOOPBACK_PACKETS = "badLoopbackPackets";
// A byte of the I/O bits each: "memid.6", "gpi.0", "gpo.5", "register.54", what a block of the Halvern chip
// holds: "halvern.2", a register of an I2C device: "i2c.64.5", all in decimal; and the bytes of a memory
// module that was written: "spd.0".

// Faults: the next so many requests of a command, "refused.0x72", are refused with the code.
constexpr const char* REFUSAL_CODE = "refusalCode";

}  // namespace simulator
