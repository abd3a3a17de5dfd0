// The packet commands of the simulated management processor, and what it answers.
#pragma once

#include "simulator/management_processor/Packet.h"
#include "simulator/management_processor/State.h"

namespace simulator {

/// The reply to any packet: an error code when the command, the length, an access word, a checksum or a
/// number in it is wrong.
Packet answer(const State& state, const Packet& request);

}  // namespace simulator
