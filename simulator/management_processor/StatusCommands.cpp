// What the management processor says of itself, its log, its network interface and its settings.
#include <ctime>

#include "simulator/management_processor/Commands.h"
#include "simulator/management_processor/Health.h"
#include "simulator/management_processor/SMIF_Commands.h"

namespace simulator {

namespace {

void getStatus(const State& state, const Packet&, Packet& reply) {
    const Packet version = readVersion(state.get(FIRMWARE_VERSION, USUAL_FIRMWARE_VERSION));
    const std::string date = state.get(FIRMWARE_DATE, USUAL_FIRMWARE_DATE);
    put<std::uint8_t>(reply, 12, 0x10);  // a remote connection is established
    put<std::uint16_t>(reply, 14, 12);   // users
    put(reply, 16, version[1]);
    put(reply, 17, version[0]);
    put(reply, 18, static_cast<std::uint32_t>(std::stoul(date, nullptr, 16)));
    put(reply, 22, static_cast<std::uint32_t>(state.getNumber(SELF_TEST_ERRORS)));
    put(reply, 26, static_cast<std::uint32_t>(std::time(nullptr)));
    put<std::uint32_t>(reply, 30, 5);  // hardware
    putBytes(reply, 34, 20, std::string("MP0000001"));
    put<std::uint8_t>(reply, 68, 7);  // class
    put(reply, 71, static_cast<std::uint8_t>(state.getNumber(GENERATION, USUAL_GENERATION)));
}

/// Only the request to clear the log has a meaning here.
void setStatus(const State& state, const Packet& request, Packet&) {
    if (request[12] == 0x04 && request[13] == 0x02) state.set(TAVO_LOG, "");
}

void getEventLog(const State& state, const Packet&, Packet& reply) {
    const auto entries = readList(state.get(TAVO_LOG, USUAL_TAVO_LOG));
    put(reply, 12, static_cast<std::uint16_t>(entries.size()));
    if (!entries.empty()) put(reply, 20, static_cast<std::uint32_t>(std::stoul(entries.back().at(0))));
}

/// The state has the address as people write it.
void putAddress(Packet& reply, std::size_t offset, const std::string& address) {
    std::istringstream text(address);
    for (std::size_t i = 4; i-- > 0; text.ignore()) {
        unsigned int part = 0;
        text >> part;
        reply[offset + i] = static_cast<std::uint8_t>(part);
    }
}

void getNetwork(const State& state, const Packet&, Packet& reply) {
    reply[16] = 0x07;  // enabled, takes its address and its speed from the network
    reply[20] = 0x20;  // a port of its own
    reply[23] = 2;     // in order
    putBytes(reply, 26, 6, readBytes(state.get(MAC_ADDRESS, USUAL_MAC_ADDRESS)));
    putAddress(reply, 32, "192.0.2.10");
    putAddress(reply, 36, "255.255.255.0");
    putAddress(reply, 40, "192.0.2.1");
    putAddress(reply, 44, "192.0.2.53");
    putBytes(reply, 48, 49, state.get(DNS_NAME, USUAL_DNS_NAME));
    putBytes(reply, 98, 49, std::string("Management Port"));
    put<std::uint16_t>(reply, 148, 80);
    put<std::uint16_t>(reply, 150, 23);
    put<std::uint16_t>(reply, 152, 443);
    reply[154] = 1;
}

/// Only the versions can be asked for.
void askFlash(const State&, const Packet& request, Packet& reply) {
    require(get<std::uint32_t>(request, 8) == 4);
    reply[98] = 0x1C;
}

void getSecurity(const State&, const Packet&, Packet& reply) {
    put<std::uint32_t>(reply, 12, 1);
    put<std::uint32_t>(reply, 16, 2);
    put<std::uint32_t>(reply, 24, 1800);  // seconds
    put<std::uint16_t>(reply, 28, 8);
    put<std::uint16_t>(reply, 30, 3);
    put<std::uint16_t>(reply, 32, 4);
}

void getOptions(const State& state, const Packet&, Packet& reply) {
    put<std::uint32_t>(reply, 16, 0x0123);
    put<std::uint16_t>(reply, 20, 0x0295);  // every other option
    putBytes(reply, 36, 49, state.get(SERVER_NAME, USUAL_SERVER_NAME));
    putBytes(reply, 86, 9, std::string("SRV-01"));
    put<std::uint32_t>(reply, 96, 1);
}

/// The answer stands where others have their error code.
void getJumper(const State& state, const Packet&, Packet& reply) {
    put(reply, HEADER, static_cast<std::uint32_t>(state.getNumber(SECURITY_JUMPER)));
}

void setCommandLine(const State& state, const Packet& request, Packet&) {
    state.set(SERIAL_SPEED, request[10]);
}

void getPowerPIC(const State& state, const Packet&, Packet& reply) {
    const Packet version = readVersion(state.get(POWER_PIC_VERSION, USUAL_POWER_PIC_VERSION));
    reply[12] = version[2];
    reply[13] = static_cast<std::uint8_t>(version[0] << 4 | version[1]);
    put<std::uint16_t>(reply, 14, 4);
}

}  // namespace

const Commands STATUS_COMMANDS = {
    {0x02, 8, 101, getStatus},    {0x03, 100, 12, setStatus}, {0x0F, 14, 21616, getEventLog},
    {0x32, 8, 276, getNetwork},   {0x50, 12, 189, askFlash},  {0x5D, 8, 278, getSecurity},
    {0x67, 8, 104, getOptions},   {0x6B, 8, 12, getJumper},   {0x84, 20, 12, setCommandLine},
    {0x126, 8, 134, getPowerPIC},
};

}  // namespace simulator
