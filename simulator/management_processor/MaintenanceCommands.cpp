// What changes and tests the management processor itself.
#include "mgmt/AccessWords.h"
#include "simulator/management_processor/Commands.h"
#include "simulator/management_processor/SMIF_Commands.h"

namespace simulator {

namespace {

// The EEPROM.
constexpr std::size_t EEPROM_SIZE = 128;
constexpr std::size_t SERIAL_NUMBER = 4;
constexpr std::size_t PASSWORD = 64;
constexpr std::size_t FIELD_SIZE = 24;

Packet readEEPROM(const State& state) {
    Packet memory(EEPROM_SIZE);
    putBytes(memory, SERIAL_NUMBER, FIELD_SIZE, std::string("SRV0000001"));
    putBytes(memory, PASSWORD, FIELD_SIZE, std::string("from-the-label"));
    const std::string changed = state.get(EEPROM);
    putBytes(memory, 0, EEPROM_SIZE, changed);
    return memory;
}

void accessEEPROM(const State& state, const Packet& request, Packet& reply) {
    constexpr std::size_t DATA = 20;
    constexpr Refusal UNKNOWN_OPERATION = {1};
    requireWord(request, HEADER, EEPROM_ACCESS_WORD);
    const auto operation = get<std::uint32_t>(request, 16);
    require(operation == 1 || operation == 2 || operation == 4, UNKNOWN_OPERATION);
    if (operation != 1) state.set(EEPROM, std::string(request.begin() + DATA, request.end()));
    putBytes(reply, 12, EEPROM_SIZE, readEEPROM(state));
}

/// The first password is the one in the EEPROM.
void login(const State& state, const Packet& request, Packet&) {
    constexpr Refusal WRONG_LOGIN = {2};
    require(getText(request, 12, 128) == "Administrator" &&
                getText(request, 140, 128) == getText(readEEPROM(state), PASSWORD, FIELD_SIZE),
            WRONG_LOGIN);
}

/// Mode 15 tells how the test goes; all others start it, with so many packets.
void testLoopback(const State& state, const Packet& request, Packet& reply) {
    constexpr std::uint32_t READ_STATISTICS = 15;
    constexpr Refusal WRONG_WORD = {1};
    constexpr Refusal UNKNOWN_MODE = {2};
    requireWord(request, HEADER, LOOPBACK_ACCESS_WORD, WRONG_WORD);
    const auto mode = get<std::uint32_t>(request, 16);
    require(mode <= READ_STATISTICS, UNKNOWN_MODE);
    if (mode != READ_STATISTICS) {
        state.set(LOOPBACK_PACKETS, get<std::uint32_t>(request, 20));
        put<std::uint32_t>(reply, 12, 1);
        return;
    }
    const auto sent = static_cast<std::uint32_t>(state.getNumber(LOOPBACK_PACKETS));
    const auto bad = static_cast<std::uint32_t>(state.getNumber(BAD_LOOPBACK_PACKETS));
    put(reply, 16, sent);
    put(reply, 20, sent - std::min(sent, bad));
    put(reply, 24, bad);
}

void reset(const State& state, const Packet& request, Packet&) {
    constexpr Refusal WRONG_WORD = {0x170001};
    const std::string word = getText(request, HEADER, 8);
    const auto last = std::end(RESET_WORDS) - 1;  // opens nothing
    const auto known = std::find(std::begin(RESET_WORDS), last, word);
    require(known != last, WRONG_WORD);
    state.set(LAST_RESET, known - std::begin(RESET_WORDS));
}

}  // namespace

const Commands MAINTENANCE_COMMANDS = {
    {0x17, 16, 12, reset},
    {0x70, 148, 140, accessEEPROM},
    {0x77, 24, 32, testLoopback},
    {0x78, 268, 24, login},
};

}  // namespace simulator
