#include "simulator/server/SMBIOS_TableBuilder.h"

#include <numeric>

SMBIOS_Record& SMBIOS_Record::number(std::uint64_t value, std::size_t width) {
    for (; width > 0; --width, value >>= 8) bytes.push_back(static_cast<std::uint8_t>(value));
    return *this;
}

SMBIOS_Record& SMBIOS_Record::text(const std::string& value) {
    if (value.empty()) return byte(0);
    strings.push_back(value);
    return byte(static_cast<std::uint8_t>(strings.size()));
}

std::uint16_t SMBIOS_TableBuilder::add(const SMBIOS_Record& record) {
    const std::size_t start = table.size();
    table.insert(table.end(), record.bytes.begin(), record.bytes.end());
    table[start + 1] = static_cast<std::uint8_t>(record.bytes.size());
    table[start + 2] = static_cast<std::uint8_t>(nextHandle);
    table[start + 3] = static_cast<std::uint8_t>(nextHandle >> 8);
    for (const std::string& string : record.strings)
        table.insert(table.end(), string.c_str(), string.c_str() + string.size() + 1);
    table.insert(table.end(), record.strings.empty() ? 2 : 1, 0);
    return nextHandle++;
}

std::vector<std::uint8_t> SMBIOS_TableBuilder::getEntryPoint(std::uint8_t majorVersion,
                                                             std::uint8_t minorVersion) const {
    std::vector<std::uint8_t> entryPoint = {'_', 'S',          'M',          '3', '_', 0,
                                            24,  majorVersion, minorVersion, 0,   1,   0};
    for (std::size_t ii = 0; ii < 4; ++ii)
        entryPoint.push_back(static_cast<std::uint8_t>(table.size() >> 8 * ii));
    entryPoint.insert(entryPoint.end(), {32, 0, 0, 0, 0, 0, 0, 0});
    // All bytes together make 0.
    entryPoint[5] = static_cast<std::uint8_t>(-std::accumulate(entryPoint.begin(), entryPoint.end(), 0));
    return entryPoint;
}

SystemRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(1);
    record.text(manufacturer).text(productName).text(version).text(serialNumber);
    for (const std::uint8_t value : uuid) record.byte(value);
    return record.byte(wakeupType).text(skuNumber).text(family);
}

BaseBoardRecord::operator SMBIOS_Record() const {
    return SMBIOS_Record(2)
        .text(manufacturer)
        .text(product)
        .text(version)
        .text(serialNumber)
        .text(assetTag)
        .byte(0x09)  // a hosting, replaceable board
        .text("")
        .word(chassisHandle)
        .byte(0x0A)  // a motherboard without contained objects
        .byte(0)
        .word(0);
}

EnclosureRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(3);
    record.text(manufacturer).byte(chassisType | locked << 7).text(version).text(serialNumber).text(assetTag);
    record.byte(3).byte(3).byte(3).byte(3);  // four states, all safe
    record.dword(oemDefined).byte(height).byte(powerCords);
    record.byte(containedElements.size()).byte(containedElements.empty() ? 0 : containedElements[0].size());
    for (const std::vector<std::uint8_t>& element : containedElements)
        for (const std::uint8_t value : element) record.byte(value);
    return record.text(skuNumber);
}

ProcessorRecord::operator SMBIOS_Record() const {
    const std::uint8_t centralProcessor = 3;
    const std::uint8_t noUpgrade = 6;
    return SMBIOS_Record(4)
        .text(socketDesignation)
        .byte(centralProcessor)
        .byte(family)
        .text(manufacturer)
        .qword(processorID)
        .text(version)
        .byte(voltage)
        .word(externalClock)
        .word(maxSpeed)
        .word(currentSpeed)
        .byte(status | socketPopulated << 6)
        .byte(noUpgrade)
        .word(l1_CacheHandle)
        .word(l2_CacheHandle)
        .word(l3_CacheHandle)
        .text(serialNumber)
        .text(assetTag)
        .text(partNumber)
        .byte(coreCount)
        .byte(coreEnabled)
        .byte(threadCount)
        .word(characteristics)
        .word(family2);
}

CacheRecord::operator SMBIOS_Record() const {
    const std::uint16_t writeBack = 1 << 8;
    return SMBIOS_Record(7)
        .text(socketDesignation)
        .word(writeBack | enabled << 7 | (level - 1))
        .word(maximumSize)
        .word(installedSize)
        .word(supportedSRAM_Types)
        .word(currentSRAM_Type)
        .byte(speed)
        .byte(errorCorrection)
        .byte(systemCacheType)
        .byte(associativity);
}

ServerSystemIdRecord::operator SMBIOS_Record() const {
    return SMBIOS_Record(195).text(serverSystemId).word(platformId);
}

MakersProcessorRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(197);
    record.word(type4Handle).byte(apicID).byte(oemStatus).byte(physicalSlot).byte(physicalSocket);
    record.word(maximumWattage).dword(x2apicID).qword(processorUUID).word(interconnectSpeed);
    for (std::size_t ii = 0; ii < 6; ++ii) record.byte(ii < qdfNumber.size() ? qdfNumber[ii] : 0);
    return record;
}
