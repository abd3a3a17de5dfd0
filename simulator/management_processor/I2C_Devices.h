// What hangs on the management processor's I2C buses.
#pragma once

#include "simulator/management_processor/Commands.h"

namespace simulator {

/// The names of the server's NVMe backplanes; the first has a controller that tells its own.
constexpr const char* BACKPLANES[] = {"NVMe Backplane 1", "NVMe Backplane 2"};

/// One transaction with 0x72: writes, then reads so many bytes.
void transferI2C(const State& state, const Packet& request, Packet& reply);
/// 0x123: a question of 8 bytes, answered by a block.
void transferBlock(const State& state, const Packet& request, Packet& reply);

/// The server's energy pack: its inventory data and its registers.
Packet getTorvelInventory();
Packet getTorvelRegisters();

}  // namespace simulator
