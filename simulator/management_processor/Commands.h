// What the packet commands of the simulated management processor share.
//
// A command is a function that fills the reply, or throws a Refusal, and a row in a table of its subject.
#pragma once

#include <algorithm>
#include <sstream>
#include <string>

#include "simulator/management_processor/Packet.h"
#include "simulator/management_processor/State.h"

namespace simulator {

/// The error code of the reply.
struct Refusal {
    std::uint32_t code;
};

constexpr Refusal WRONG_REQUEST = {3};

constexpr std::size_t HEADER = 8;

struct Command {
    std::uint16_t code;
    std::size_t requestSize;  // 0: the command checks it
    std::size_t replySize;
    void (*run)(const State& state, const Packet& request, Packet& reply);
    std::size_t errorOffset = HEADER;
};

typedef std::vector<Command> Commands;
extern const Commands STATUS_COMMANDS;
extern const Commands MAINTENANCE_COMMANDS;
extern const Commands DEVICE_COMMANDS;
extern const Commands MEMORY_COMMANDS;

inline void require(bool isRight, const Refusal& refusal = WRONG_REQUEST) {
    if (!isRight) throw refusal;
}

/// Words are filled up with zeros.
inline void requireWord(const Packet& request, std::size_t offset, std::string word,
                        const Refusal& refusal = WRONG_REQUEST) {
    word.resize(8);
    require(std::equal(word.begin(), word.end(), request.begin() + static_cast<long>(offset)), refusal);
}

/// What doesn't fit is cut.
template <typename Bytes>
void putBytes(Packet& packet, std::size_t offset, std::size_t size, const Bytes& bytes) {
    std::copy_n(bytes.begin(), std::min(size, bytes.size()), packet.begin() + static_cast<long>(offset));
}

/// Up to the first zero byte.
inline std::string getText(const Packet& packet, std::size_t offset, std::size_t size) {
    const std::string text(packet.begin() + static_cast<long>(offset),
                           packet.begin() + static_cast<long>(offset + size));
    return text.c_str();
}

/// Hexadecimal numbers, with any character between.
inline Packet readBytes(const std::string& digits) {
    Packet bytes;
    std::istringstream text(digits);
    text >> std::hex;
    for (unsigned int byte; text >> byte; text.ignore()) bytes.push_back(static_cast<std::uint8_t>(byte));
    return bytes;
}

/// A version such as "1.0.9" in numbers. Parts that it lacks are 0.
inline Packet readVersion(const std::string& version) {
    Packet numbers(3);
    std::istringstream text(version);
    unsigned int number = 0;
    for (std::size_t i = 0; i < numbers.size() && text >> number; ++i, text.ignore())
        numbers[i] = static_cast<std::uint8_t>(number);
    return numbers;
}

}  // namespace simulator
