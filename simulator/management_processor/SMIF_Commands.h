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
// A byte of the I/O bits each: "memid.6", "gpi.0", "gpo.5", "register.54", and what a block of the Halvern
// chip holds: "halvern.2", all in decimal.

// Faults: the next so many requests of a command, "refused.0x72", are refused with the code.
constexpr const char* REFUSAL_CODE = "refusalCode";

}  // namespace simulator
