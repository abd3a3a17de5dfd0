// The IPMI requests that the simulated management processor knows, and what it answers.
#pragma once

#include "simulator/management_processor/Packet.h"
#include "simulator/management_processor/State.h"

namespace simulator {

/// The response to any request begins with a completion code: a refusal when the command, the length or a
/// number in it is wrong.
Packet answerIPMI(const State& state, std::uint8_t netFn, std::uint8_t command, const Packet& request);

}  // namespace simulator
