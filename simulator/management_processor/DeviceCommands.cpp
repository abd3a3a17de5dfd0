// Devices behind the management processor: I/O bits, I2C devices, the Halvern chip and backplanes.
#include "simulator/management_processor/Health.h"
#include "simulator/management_processor/I2C_Devices.h"

namespace simulator {

namespace {

// I/O bits.

const struct {
    std::uint32_t operation;
    const char* name;
    std::uint32_t count;
    bool isWritten;
} IO_BITS[] = {
    {1, MEMORY_ID_BITS, 16, false}, {2, INPUT_BITS, 16, false},    {3, REGISTER_BITS, 256, false},
    {4, OUTPUT_BITS, 16, true},     {5, REGISTER_BITS, 256, true}, {10, OUTPUT_BITS, 16, false},
};

/// What the signals show of themselves: the processors are hot, and the firmware slows them.
long long getUsualBits(const State& state, const std::string& name) {
    if (!isCapped(state)) return 0;
    return name == "gpi.0" ? 0x20 : name == "gpo.5" ? 0x04 : 0;
}

void accessIO_Bits(const State& state, const Packet& request, Packet& reply) {
    constexpr Refusal BAD_OPERATION = {1};
    constexpr Refusal BAD_INDEX = {2};
    constexpr std::size_t VALUE = 27;
    const auto index = get<std::uint32_t>(request, 12);
    std::copy(request.begin() + HEADER, request.end(), reply.begin() + HEADER);
    for (const auto& bits : IO_BITS) {
        if (bits.operation != get<std::uint32_t>(request, 8)) continue;
        require(index < bits.count, BAD_INDEX);
        const std::string name = bits.name + std::to_string(index);
        if (bits.isWritten)
            state.set(name, request[VALUE]);
        else
            reply[VALUE] = static_cast<std::uint8_t>(state.getNumber(name, getUsualBits(state, name)));
        return;
    }
    throw BAD_OPERATION;
}

// The Halvern chip.

/// Two rotors in each fan.
Packet getRotors(const State& state) {
    const std::size_t fans = readList(state.get(FANS, USUAL_FANS)).size();
    Packet rotors(32);
    rotors[0] = static_cast<std::uint8_t>(fans);
    rotors.resize(rotors.size() + fans, 2);
    return rotors;
}

/// Two bytes come first in the energy pack's blocks.
Packet behindPrefix(const Packet& bytes) {
    Packet block(2);
    append(block, bytes);
    return block;
}

Packet getBlock(const State& state, std::uint16_t selector) {
    const std::string held = state.get(HALVERN_BLOCKS + std::to_string(selector));
    if (!held.empty()) return readBytes(held);
    switch (selector) {
        case 2:
            return getRotors(state);
        case 0x38:  // throttled nodes
            return {};
        case 0xC0:
            return behindPrefix(getTorvelInventory());
        case 0xC1:
            return behindPrefix(getTorvelRegisters());
        default:
            throw Refusal{2};
    }
}

void askHalvern(const State& state, const Packet& request, Packet& reply) {
    constexpr std::size_t DATA = 16;
    const std::size_t length = get<std::uint16_t>(request, 14);
    require(get<std::uint32_t>(request, 8) == 0 && length <= reply.size() - DATA);
    putBytes(reply, DATA, length, getBlock(state, get<std::uint16_t>(request, 12)));
}

// Backplanes for NVMe drives.

void getBackplanes(const State&, const Packet&, Packet& reply) {
    constexpr std::size_t FIRST = 16, SIZE = 88, NAME = 8;
    put<std::uint32_t>(reply, 12, std::size(BACKPLANES));
    for (std::size_t i = 0; i < std::size(BACKPLANES); ++i) {
        reply[FIRST + i * SIZE] = static_cast<std::uint8_t>(6 + i);  // its bus
        putBytes(reply, FIRST + i * SIZE + NAME, 16, std::string(BACKPLANES[i]));
    }
}

}  // namespace

const Commands DEVICE_COMMANDS = {
    {0x72, 57, 57, transferI2C},     {0x88, 28, 28, accessIO_Bits, 20}, {0x123, 1056, 1052, transferBlock},
    {0x12A, 8, 1424, getBackplanes}, {0x131, 1040, 1040, askHalvern},
};

}  // namespace simulator
