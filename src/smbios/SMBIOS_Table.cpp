#include "smbios/SMBIOS_Table.h"

#include <algorithm>

#include "events/Evt.h"
#include "events/Msg.h"
#include "smbios/SMBIOS_StructureFactory.h"
#include "smbios/ServerSystemIdInformation.h"

namespace {

/// Empty strings are dropped, which moves the numbers of those behind them.
std::vector<std::string> splitStrings(ByteVector::const_iterator first, ByteVector::const_iterator last) {
    std::vector<std::string> strings;
    while (first != last) {
        const auto terminator = std::find(first, last, 0);
        if (terminator != first) strings.emplace_back(first, terminator);
        first = terminator + 1;
    }
    return strings;
}

}  // namespace

SMBIOS_Table::SMBIOS_Table(const ByteVector& rawTable, UINT8 majorVersion, UINT8 minorVersion)
    : version(std::to_string(majorVersion) + "." + std::to_string(minorVersion)) {
    try {
        readStructures(rawTable);
    } catch (const std::exception& exception) {
        eventStatus.append(Evt::problemReadingSMBIOS + Msg::status % std::string(exception.what()));
    }
}

void SMBIOS_Table::readStructures(const ByteVector& rawTable) {
    const auto stop = [this](const UserMessage& detail) {
        eventStatus.append(Evt::problemReadingSMBIOS + detail);
    };
    if (rawTable.empty()) return stop(Msg::emptyRawSMBIOS_Contents);

    // The table may go on after the structure that ends it: only the last byte ends the walk.
    const ptrdiff_t headerSize = 4;
    const ptrdiff_t emptyStringSetSize = 2;
    auto position = rawTable.begin();
    while (position != rawTable.end()) {
        const ptrdiff_t remaining = rawTable.end() - position;
        if (remaining < headerSize) return stop(Msg::notEnoughBytesForSMBIOS_Header);
        const UINT8 length = position[1];
        if (remaining < length + emptyStringSetSize)
            return stop(Msg::notEnoughBytesForStructureFormattedArea % length);

        const auto strings = position + length;
        const auto end = std::adjacent_find(strings, rawTable.end(),
                                            [](UINT8 one, UINT8 next) { return one == 0 && next == 0; });
        if (end == rawTable.end()) return stop(Msg::missingTwoNULL_Bytes);

        const SMBIOS_StructurePtr structure = SMBIOS_StructureFactory().createStructure(
            ByteVector(position, strings), splitStrings(strings, end + 1), version);
        eventStatus.append(structure->getEventStatus());
        structures.push_back(structure);
        position = end + 2;
    }
}

std::string SMBIOS_Table::getServerSystemId() const {
    const Optional<ServerSystemIdInformation> information =
        findFirstStructureOfType<ServerSystemIdInformation>();
    if (!information.valid()) return "";
    const Optional<std::string> id = information.get().getServerSystemId();
    return id.valid() ? id.get() : "";
}
