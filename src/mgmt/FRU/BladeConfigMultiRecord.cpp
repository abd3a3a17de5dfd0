/*
 * Takes a blade adapter's configuration record apart in order: a static section of 48 bytes, a
 * nested list of port names, then identifiers of one common size. One position runs through the
 * data, so a part can be found only once the part before it has been read whole. Data that end too
 * early make the record invalid, but entries read until then stay in their vectors.
 */
#include "mgmt/FRU/BladeConfigMultiRecord.h"

#include <algorithm>
#include <cstring>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace Tavo::FRU {

namespace {

constexpr UINT8 END_OF_LEVEL = 15;

/// Moves `position` behind the list. False when the data end before.
bool readPortNames(const ByteVector& data, std::size_t& position, std::vector<PortName>& portNames) {
    for (int level = 0; position < data.size();) {
        const auto name = data.begin() + static_cast<std::ptrdiff_t>(position) + 1;
        const auto end = std::find(name, data.end(), UINT8(0));
        if (end == data.end()) return false;
        PortName port;
        std::memcpy(&port.header, &data[position], sizeof port.header);
        port.name.assign(name, end);
        portNames.push_back(port);
        dbg::info(0) << "PortName:" << port.name << " size: " << std::to_string(port.name.size())
                     << " physicalPortNumber: " << std::to_string(port.header.physicalPortNumber)
                     << " functionNumber: " << std::to_string(port.header.functionNumber) << std::endl;
        // The header byte and the terminating zero come on top of the name: "abc" takes 5 bytes.
        position += port.name.size() + 2;
        // An entry with port number 15 closes a level and any other opens one: ports 1, 2, 15, 15
        // give levels 1, 2, 1, 0, and the list ends there. Closing entries are kept in portNames
        // too.
        level += port.header.physicalPortNumber == END_OF_LEVEL ? -1 : 1;
        if (port.header.physicalPortNumber == END_OF_LEVEL && level == 0) return true;
    }
    return false;
}

/// False when the last one isn't whole.
bool readWWIDs(const ByteVector& data, std::size_t position, std::vector<ByteVector>& wwids) {
    if (position >= data.size()) return false;
    const std::size_t size = data[position++];
    dbg::info(0) << "Starting WWIDs in byte" << std::to_string(size) << std::endl;
    // Without this return a size of 0 would keep the loop below from ever moving on.
    if (size == 0) return true;
    // With a size of 8 and 20 bytes left, two identifiers are taken and 4 bytes remain, so the
    // result is false.
    for (; data.size() - position >= size; position += size) {
        const auto begin = data.begin() + static_cast<std::ptrdiff_t>(position);
        wwids.emplace_back(begin, begin + static_cast<std::ptrdiff_t>(size));
        dbg::info(0) << "WWID: " << Utility::simpleHexdump(wwids.back(), " ") << std::endl;
    }
    return position == data.size();
}

}  // namespace

void BladeConfigMultiRecord::parse(ByteVector& data, std::size_t recordLength) {
    parseConfig(data, recordLength);
    if (!valid) return;
    std::size_t position = sizeof staticSection;
    dbg::info(0) << "Starting Port Names in port offset" << std::to_string(position) << std::endl;
    valid = readPortNames(data, position, portNames) && readWWIDs(data, position, wwids);
}

void BladeConfigMultiRecord::parseConfig(ByteVector& data, std::size_t) {
    valid = data.size() >= sizeof staticSection;
    if (valid) std::memcpy(&staticSection, data.data(), sizeof staticSection);
}

}  // namespace Tavo::FRU
