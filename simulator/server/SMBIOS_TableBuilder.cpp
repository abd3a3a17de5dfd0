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

SMBIOS_Record& SMBIOS_Record::fill(const std::vector<std::uint8_t>& values, std::size_t width) {
    const std::size_t end = bytes.size() + width;
    bytes.insert(bytes.end(), values.begin(), values.end());
    bytes.resize(end);
    return *this;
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

BiosRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(0);
    record.text(vendor).text(version).word(0xF000).text(date).byte(0xFF);
    record.qword(characteristics).word(extendedCharacteristics);
    record.byte(majorRelease).byte(minorRelease);
    return record.byte(controllerMajorRelease).byte(controllerMinorRelease);
}

SystemRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(1);
    record.text(manufacturer).text(productName).text(version).text(serialNumber).fill(uuid, 16);
    return record.byte(wakeupType).text(skuNumber).text(family);
}

BaseBoardRecord::operator SMBIOS_Record() const {
    const std::uint8_t replaceableHostingBoard = 0x09;
    const std::uint8_t motherboard = 0x0A;
    SMBIOS_Record record(2);
    record.text(manufacturer).text(product).text(version).text(serialNumber).text(assetTag);
    record.byte(replaceableHostingBoard).text("").word(chassisHandle).byte(motherboard);
    return record.fill({}, 3);  // without contained objects
}

EnclosureRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(3);
    record.text(manufacturer).byte(chassisType | locked << 7).text(version).text(serialNumber).text(assetTag);
    record.byte(3).byte(3).byte(3).byte(3);  // four states, all safe
    record.dword(oemDefined).byte(height).byte(powerCords);
    record.byte(containedElements.size()).byte(containedElements.empty() ? 0 : containedElements[0].size());
    for (const std::vector<std::uint8_t>& element : containedElements) record.fill(element, element.size());
    return record.text(skuNumber);
}

ProcessorRecord::operator SMBIOS_Record() const {
    const std::uint8_t centralProcessor = 3;
    const std::uint8_t noUpgrade = 6;
    SMBIOS_Record record(4);
    record.text(socketDesignation).byte(centralProcessor).byte(family).text(manufacturer);
    record.qword(processorID).text(version).byte(voltage);
    record.word(externalClock).word(maxSpeed).word(currentSpeed);
    record.byte(status | socketPopulated << 6).byte(noUpgrade);
    record.word(l1_CacheHandle).word(l2_CacheHandle).word(l3_CacheHandle);
    record.text(serialNumber).text(assetTag).text(partNumber);
    record.byte(coreCount).byte(coreEnabled).byte(threadCount);
    return record.word(characteristics).word(family2);
}

CacheRecord::operator SMBIOS_Record() const {
    const std::uint16_t writeBack = 1 << 8;
    SMBIOS_Record record(7);
    record.text(socketDesignation).word(writeBack | enabled << 7 | (level - 1));
    record.word(maximumSize).word(installedSize).word(supportedSRAM_Types).word(currentSRAM_Type);
    return record.byte(speed).byte(errorCorrection).byte(systemCacheType).byte(associativity);
}

SlotRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(9);
    record.text(designation).byte(type).byte(dataBusWidth).byte(currentUsage).byte(length).word(id);
    return record.word(characteristics).word(segment).byte(bus).byte(device << 3 | function);
}

MemoryDeviceRecord::operator SMBIOS_Record() const {
    const std::uint8_t dimm = 9;
    const std::uint8_t ddr4 = 26;
    const std::uint16_t registered = 0x2080;
    SMBIOS_Record record(17);
    record.word(0xFFFE).word(0xFFFE).word(totalWidth).word(dataWidth).word(size).byte(dimm).byte(0);
    record.text(deviceLocator).text(bankLocator).byte(ddr4).word(registered).word(speed);
    record.text(manufacturer).text(serialNumber).text(assetTag).text(partNumber);
    record.byte(attributes).dword(extendedSize).word(configuredSpeed);
    return record.word(minimumVoltage).word(maximumVoltage).word(configuredVoltage);
}

PowerSupplyRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(39);
    record.byte(group).text(location).text(deviceName).text(manufacturer).text(serialNumber);
    record.text(assetTag).text(partNumber).text(revisionLevel).word(maximumPower).word(characteristics);
    return record.word(0xFFFF).word(0xFFFF).word(0xFFFF);
}
