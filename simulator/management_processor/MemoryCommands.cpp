// The memory modules, and the server's firmware, which translates addresses.
#include "mgmt/AccessWords.h"
#include "simulator/management_processor/Commands.h"
#include "simulator/management_processor/SMIF_Commands.h"

namespace simulator {

namespace {

constexpr std::uint32_t MODULES = 2;

/// Where the modules of a generation have their identity (maker, location, date, serial number) and their
/// part number, which the revision, the maker of the chips and their stepping follow.
struct Module {
    std::uint8_t type;
    std::size_t size;
    std::size_t identity;
    std::size_t partNumber;
    std::size_t partNumberSize;
    std::size_t revisionSize;
    const char* name;
};
constexpr Module DDR3 = {0x0B, 256, 117, 128, 18, 2, "TX3-08G-1600"};
constexpr Module DDR4 = {0x0C, 512, 320, 329, 20, 1, "TX4-16G-2666"};
constexpr Module DDR5 = {0x12, 1024, 512, 521, 30, 1, "TX5-16G-4800"};

/// Each generation of management processors came with other modules.
const Module& getModule(const State& state) {
    const long long generation = state.getNumber(GENERATION, USUAL_GENERATION);
    return generation <= 4 ? DDR3 : generation == 5 ? DDR4 : DDR5;
}

std::string nameOf(std::uint32_t index) {
    return MEMORY_MODULES + std::to_string(index);
}

Packet readSPD(const State& state, std::uint32_t index) {
    const Module& module = getModule(state);
    Packet spd(module.size);
    putBytes(spd, 0, 5, Packet{0x23, 0x12, module.type, 0x01, 0x85});
    putBytes(spd, module.identity, 9,
             Packet{0x80, 0x2C, 0x0F, 0x26, 0x07, 0x00, 0x00, 0x10, static_cast<std::uint8_t>(index)});
    std::string partNumber = module.name;
    partNumber.resize(module.partNumberSize, ' ');
    putBytes(spd, module.partNumber, module.partNumberSize, partNumber);
    const std::size_t revision = module.partNumber + module.partNumberSize;
    spd[revision] = 0x31;
    putBytes(spd, revision + module.revisionSize, 3, Packet{0x80, 0x2C, 0x45});
    putBytes(spd, 0, spd.size(), state.get(nameOf(index)));
    return spd;
}

/// Registers of the devices on a module: its temperature sensor, power controller and hub.
Packet readRegisters(std::uint32_t part) {
    switch (part) {
        case 2:
            return {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x1B, 0x09, 0x22, 0x21};
        case 6:
            return {0x11, 0x8A, 0x9D};
        default:
            return {0x15, 0x51, 0x18};
    }
}

void accessModule(const State& state, const Packet& request, Packet& reply) {
    constexpr std::uint32_t READ_SPD = 1, READ_SENSOR = 2, WRITE_SPD = 3, READ_POWER_CONTROLLER = 6,
                            READ_HUB = 7;
    constexpr std::size_t DATA = 102;
    constexpr Refusal NOT_SUPPORTED = {0x80005};
    constexpr Refusal NO_MODULE = {0x80001};
    const auto part = get<std::uint32_t>(request, 12);
    const auto index = get<std::uint32_t>(request, 16);
    const auto refuse = [&](const Refusal& refusal, const std::string& text) {
        putBytes(reply, 12, 39, text);
        throw refusal;
    };
    const bool hasDDR5 = getModule(state).type == DDR5.type;
    reply.resize(DATA + (hasDDR5 ? DDR5 : DDR4).size);
    if (index >= MODULES) refuse(NO_MODULE, "No module");
    reply[70] = 1;  // there is one
    Packet spd = readSPD(state, index);
    put(reply, 86, static_cast<std::uint16_t>(spd.size()));
    switch (part) {
        case WRITE_SPD: {
            const auto offset = get<std::uint32_t>(request, 20);
            const auto length = get<std::uint32_t>(request, 24);
            if (offset > spd.size() || length > spd.size() - offset) refuse(WRONG_REQUEST, "Beyond the SPD");
            std::copy_n(request.begin() + 28, length, spd.begin() + static_cast<long>(offset));
            state.set(nameOf(index), std::string(spd.begin(), spd.end()));
            [[fallthrough]];
        }
        case READ_SPD:
            putBytes(reply, DATA, spd.size(), spd);
            return;
        case READ_POWER_CONTROLLER:
        case READ_HUB:
            if (!hasDDR5) refuse(NOT_SUPPORTED, "Not supported");
            [[fallthrough]];
        case READ_SENSOR:
            put<std::uint16_t>(reply, 68, 0x0118);
            putBytes(reply, DATA, DDR4.size, readRegisters(part));
            return;
        default:
            refuse(NOT_SUPPORTED, "Not supported");
    }
}

/// A packet without its header, the error code of the reply and the questions that all have in common.
struct Translation {
    const Packet& question;
    Packet& answer;
    std::size_t asked = 48;
    std::size_t answered = 52;

    template <typename Number>
    Number read(std::size_t offset) const {
        return get<Number>(question, asked + offset);
    }
    template <typename Number>
    void write(std::size_t offset, Number number) const {
        put(answer, answered + offset, number);
    }
};

constexpr std::uint64_t MEMORY_OF_A_PROCESSOR = 1ull << 34;  // bytes
constexpr std::uint32_t PROCESSORS = 2;

/// Tells the processor and the module, from 1.
void findModule(const Translation& translation) {
    const auto address = translation.read<std::uint64_t>(0);
    translation.write(0, address);
    translation.write<std::uint32_t>(8, address >= PROCESSORS * MEMORY_OF_A_PROCESSOR);
    translation.write(12, static_cast<std::uint8_t>(address / MEMORY_OF_A_PROCESSOR + 1));
    translation.write<std::uint8_t>(13, 1);
}

/// Processors have their memory one behind the other. The newer form has one more number in front of the
/// memory controller's.
void translateNormalized(const Translation& translation, std::size_t extra) {
    const auto address = translation.read<std::uint64_t>(0);
    const auto processor = translation.read<std::uint32_t>(8);
    const auto controller = translation.read<std::uint64_t>(12 + extra);
    const bool wrong[] = {address >= MEMORY_OF_A_PROCESSOR, processor >= PROCESSORS, controller == 0};
    std::uint32_t invalid = 0;
    for (std::size_t bit = 0; bit < std::size(wrong); ++bit) invalid |= std::uint32_t(wrong[bit]) << bit;
    translation.write(0, address);
    translation.write(8, processor);
    translation.write(12 + extra, controller);
    translation.write(20 + extra, invalid);
    translation.write(24 + extra, invalid ? 0 : processor * MEMORY_OF_A_PROCESSOR + address);
}

/// What the firmware supports, the functions and their revisions, says so in the answer.
void askFirmware(const State&, const Packet& request, Packet& reply) {
    constexpr std::size_t PACKET = 48;
    constexpr std::size_t SUPPORTED[] = {4, 12, 24, 32};
    constexpr std::size_t SUCCESSFUL = 36;
    constexpr std::uint32_t FIND_MODULE = 0x0A, TRANSLATE_NORMALIZED = 0x14;
    require(request.size() > PACKET, {ULVEX_NOT_SUPPORTED});
    reply.resize(request.size() + 4);
    std::copy(request.begin() + HEADER, request.begin() + PACKET, reply.begin() + HEADER + 4);
    const auto function = get<std::uint32_t>(request, 28);
    const auto revision = get<std::uint32_t>(request, 36);
    const bool isKnown =
        (function == FIND_MODULE && revision == 1 && request.size() == PACKET + 92) ||
        (function == TRANSLATE_NORMALIZED && revision == 1 && request.size() == PACKET + 32) ||
        (function == TRANSLATE_NORMALIZED && revision == 2 && request.size() == PACKET + 36);
    if (!isKnown) return;
    for (const std::size_t flag : SUPPORTED) put<std::uint32_t>(reply, HEADER + 4 + flag, 1);
    put<std::uint32_t>(reply, HEADER + 4 + SUCCESSFUL, 1);
    const Translation translation = {request, reply};
    if (function == FIND_MODULE)
        findModule(translation);
    else
        translateNormalized(translation, revision == 2 ? 4 : 0);
}

}  // namespace

const Commands MEMORY_COMMANDS = {
    {0x8D, 1052, 102, accessModule},
    {0x110, 0, 12, askFirmware},
};

}  // namespace simulator
