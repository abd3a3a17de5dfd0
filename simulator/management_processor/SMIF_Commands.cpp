#include "simulator/management_processor/SMIF_Commands.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <sstream>

#include "mgmt/AccessWords.h"
#include "simulator/management_processor/FanController.h"
#include "simulator/management_processor/Health.h"

namespace simulator {

namespace {

/// Thrown by a command, with the error code of the reply.
struct Refusal {
    std::uint32_t code;
};

constexpr Refusal WRONG_REQUEST = {3};
constexpr Refusal NO_DEVICE = {105};

constexpr std::size_t HEADER = 8;

void require(bool isRight, const Refusal& refusal = WRONG_REQUEST) {
    if (!isRight) throw refusal;
}

void putText(Packet& packet, std::size_t offset, std::size_t size, const std::string& text) {
    std::copy_n(text.begin(), std::min(size, text.size()), packet.begin() + static_cast<long>(offset));
}

/// Words are filled up with zeros.
void requireWord(const Packet& request, std::size_t offset, std::string word) {
    word.resize(8);
    require(std::equal(word.begin(), word.end(), request.begin() + static_cast<long>(offset)));
}

Packet readBytes(const std::string& digits) {
    Packet bytes;
    std::istringstream text(digits);
    text >> std::hex;
    for (unsigned int byte; text >> byte;) bytes.push_back(static_cast<std::uint8_t>(byte));
    return bytes;
}

void getStatus(const State& state, const Packet&, Packet& reply) {
    unsigned int major = 0;
    unsigned int minor = 0;
    std::sscanf(state.get(FIRMWARE_VERSION, USUAL_FIRMWARE_VERSION).c_str(), "%u.%u", &major, &minor);
    put<std::uint16_t>(reply, 14, 12);  // users
    put(reply, 16, static_cast<std::uint8_t>(minor));
    put(reply, 17, static_cast<std::uint8_t>(major));
    put(reply, 18,
        static_cast<std::uint32_t>(std::stoul(state.get(FIRMWARE_DATE, USUAL_FIRMWARE_DATE), nullptr, 16)));
    put(reply, 22, static_cast<std::uint32_t>(state.getNumber(SELF_TEST_ERRORS)));
    put(reply, 26, static_cast<std::uint32_t>(std::time(nullptr)));
    put<std::uint32_t>(reply, 30, 5);
    putText(reply, 34, 20, "MP0000001");
    put<std::uint8_t>(reply, 68, 7);  // class
    put<std::uint8_t>(reply, 71, 5);  // application: the generation
}

// I2C devices.

Packet readPowerPIC(const State& state, const Packet& written) {
    require(written.size() == 2 && static_cast<std::uint8_t>(written[0] + written[1]) == 0);
    long long value = 0;
    switch (written[0]) {
        case 0x10:
            value = getPresentPower(state);
            break;
        case 0x0E:
            value = getDutyCycle(state) >> 16;
            break;
        case 0x0C:
            value = getDutyCycle(state);
            break;
        default:
            throw WRONG_REQUEST;
    }
    const auto high = static_cast<std::uint8_t>(value >> 8);
    const auto low = static_cast<std::uint8_t>(value);
    return {high, low, static_cast<std::uint8_t>(-(high + low))};
}

const struct {
    std::uint8_t bus;
    std::uint16_t address;
    Packet (*transfer)(const State& state, const Packet& written);
} I2C_DEVICES[] = {
    {3, 0x30, readPowerPIC},
};

void transferI2C(const State& state, const Packet& request, Packet& reply) {
    constexpr std::size_t DATA = 25;
    constexpr std::size_t DATA_SIZE = 32;
    requireWord(request, 12, I2C_ACCESS_WORD);
    const std::size_t writeCount = request[23];
    const std::size_t readCount = request[24];
    require(writeCount <= DATA_SIZE && readCount <= DATA_SIZE);
    for (const auto& device : I2C_DEVICES) {
        if (device.bus != request[22] || device.address != get<std::uint16_t>(request, 20)) continue;
        const auto data = request.begin() + DATA;
        const Packet read = device.transfer(state, Packet(data, data + static_cast<long>(writeCount)));
        std::copy_n(read.begin(), std::min(readCount, read.size()), reply.begin() + DATA);
        return;
    }
    throw NO_DEVICE;
}

// I/O bits.

const struct {
    std::uint32_t operation;
    const char* name;
    std::uint32_t count;
    bool isWritten;
} IO_BITS[] = {
    {1, "memid", 16, false}, {2, "gpi", 16, false},      {3, "register", 256, false},
    {4, "gpo", 16, true},    {5, "register", 256, true}, {10, "gpo", 16, false},
};

/// What the signals show of themselves: the processors are hot, and the firmware slows them.
long long getUsualBits(const State& state, const std::string& name) {
    if (!isCappedAtLowest(state)) return 0;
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
        const std::string name = bits.name + ("." + std::to_string(index));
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

void askHalvern(const State& state, const Packet& request, Packet& reply) {
    constexpr std::uint16_t FAN_ROTORS = 2;
    constexpr std::uint16_t THROTTLED_NODES = 0x38;
    const auto selector = get<std::uint16_t>(request, 12);
    const std::size_t length = get<std::uint16_t>(request, 14);
    const std::string held = state.get("halvern." + std::to_string(selector));
    require(get<std::uint32_t>(request, 8) == 0 && length <= reply.size() - 16);
    require(!held.empty() || selector == FAN_ROTORS || selector == THROTTLED_NODES, {2});
    const Packet block = held.empty() && selector == FAN_ROTORS ? getRotors(state) : readBytes(held);
    std::copy_n(block.begin(), std::min(length, block.size()), reply.begin() + 16);
}

/// A command is a function that fills the reply, or throws a Refusal.
const struct Command {
    std::uint16_t code;
    std::size_t requestSize;
    std::size_t replySize;
    void (*run)(const State& state, const Packet& request, Packet& reply);
    std::size_t errorOffset = 8;
} COMMANDS[] = {
    {0x02, 8, 101, getStatus},
    {0x72, 57, 57, transferI2C},
    {0x88, 28, 28, accessIO_Bits, 20},
    {0x131, 1040, 1040, askHalvern},
};

void refuseOnRequest(const State& state, std::uint16_t command) {
    char name[20];
    std::snprintf(name, sizeof name, "refused.0x%02X", command);
    if (state.takeOne(name)) throw Refusal{static_cast<std::uint32_t>(state.getNumber(REFUSAL_CODE, 1))};
}

/// The fans' controller keeps its memory as one value.
Packet askFanController(const State& state, const Packet& request) {
    constexpr const char* MEMORY = "fanController";
    FanController controller;
    const std::string memory = state.get(MEMORY);
    if (memory.size() == sizeof controller) std::memcpy(&controller, memory.data(), sizeof controller);
    const Packet reply = controller.answer(request);
    state.set(MEMORY, std::string(reinterpret_cast<const char*>(&controller), sizeof controller));
    return reply;
}

}  // namespace

Packet answer(const State& state, const Packet& request) {
    const auto code = get<std::uint16_t>(request, 4);
    const auto service = get<std::uint8_t>(request, 6);
    if (service == 0x10 || code == 0x200) return askFanController(state, request);

    const Command* const command =
        std::find_if(std::begin(COMMANDS), std::end(COMMANDS),
                     [&](const Command& known) { return known.code == code && service == 0; });
    const bool isKnown = command != std::end(COMMANDS);
    Packet reply(isKnown ? command->replySize : HEADER + sizeof(std::uint32_t));
    try {
        require(isKnown && request.size() == command->requestSize &&
                get<std::uint16_t>(request, 0) == request.size());
        refuseOnRequest(state, code);
        command->run(state, request, reply);
    } catch (const Refusal& refusal) {
        put(reply, isKnown ? command->errorOffset : HEADER, refusal.code);
    }
    put(reply, 0, static_cast<std::uint16_t>(reply.size()));
    put(reply, 2, get<std::uint16_t>(request, 2));
    put(reply, 4, code);
    put(reply, 6, service);
    return reply;
}

}  // namespace simulator
