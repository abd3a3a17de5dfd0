// The bytes that the component exchanges with the simulated management processor, little-endian.
#pragma once

#include <cstdint>
#include <cstring>
#include <vector>

namespace simulator {

typedef std::vector<std::uint8_t> Packet;

/// Bytes outside the packet are 0.
template <typename Number>
Number get(const Packet& packet, std::size_t offset) {
    Number number = 0;
    if (offset + sizeof number <= packet.size()) std::memcpy(&number, packet.data() + offset, sizeof number);
    return number;
}

template <typename Number>
void put(Packet& packet, std::size_t offset, Number number) {
    std::memcpy(packet.data() + offset, &number, sizeof number);
}

/// A packet, or a text.
template <typename Bytes>
void append(Packet& packet, const Bytes& bytes) {
    packet.insert(packet.end(), bytes.begin(), bytes.end());
}

}  // namespace simulator
