// What the server and its power supplies say of themselves, as their memories hold it.
#pragma once

#include <string>
#include <vector>

#include "simulator/management_processor/Packet.h"
#include "simulator/management_processor/State.h"

namespace simulator {

struct InventoryDevice {
    std::string name;
    Packet data;
};

/// The server comes first.
std::vector<InventoryDevice> listInventoryDevices(const State& state);

}  // namespace simulator
