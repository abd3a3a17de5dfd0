#include "simulator/server/SMBIOS_MakersRecords.h"

ServerSystemIdRecord::operator SMBIOS_Record() const {
    return SMBIOS_Record(195).text(serverSystemId).word(platformId);
}

MakersProcessorRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(197);
    record.word(type4Handle).byte(apicID).byte(oemStatus).byte(physicalSlot).byte(physicalSocket);
    record.word(maximumWattage).dword(x2apicID).qword(processorUUID).word(interconnectSpeed);
    return record.fill({qdfNumber.begin(), qdfNumber.end()}, 6);
}

MemoryLocationRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(202);
    record.word(type17Handle).byte(board).byte(module).byte(processor).byte(logicalModule);
    record.text(uefiDevicePath).text(uefiDeviceStructure).text(deviceName);
    record.byte(controller).byte(channel).byte(0).byte(0);
    record.word(vendorID).word(deviceID).word(0).word(0);
    return record.byte(0).text(partNumber).byte(indexInChannel);
}

SlotDeviceRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(203);
    record.word(type9Handle).word(type228Handle);
    record.word(vendorID).word(deviceID).word(subsystemVendorID).word(subsystemDeviceID);
    record.byte(classCode).byte(subclassCode).fill({}, 8);
    return record.byte(bay).byte(enclosure).fill({}, 3).text(uefiLocation);
}

FirmwareVersionRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(216);
    record.word(firmwareType).text(name).text(version).byte(dataFormat);
    return record.fill(versionData, 12).word(uniqueIdentifier);
}

TrustedModuleRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(224);
    record.byte(present | measuresOptionROMs << 2).byte(disableReason | errorCondition << 2);
    return record.byte(moduleType).byte(0).word(versionHandle).word(chipIdentifier);
}

I2C_SegmentRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(228);
    record.byte(segmentNumber).byte(multiplexer).byte(address).fill({}, 4);
    return record.byte(parentSegment).fill({}, 2);
}

EnergyPackRecord::operator SMBIOS_Record() const {
    const std::uint8_t energyPack = 0;
    SMBIOS_Record record(234);
    record.word(type228Handle).byte(controllerAddress).byte(energyPack).byte(version).byte(inventoryAddress);
    return record.word(loadCapacity).word(requestedLoad).fill({}, 2);
}

MakersPowerSupplyRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(230);
    record.word(type39Handle).text(manufacturer).text(revisionLevel);
    return record.byte(accessMethod).byte(bus).byte(address);
}

BackplaneRecord::operator SMBIOS_Record() const {
    return SMBIOS_Record(236).byte(inventoryAddress).word(box).word(nvramID).qword(expanderID).byte(bays);
}

DriveRecord::operator SMBIOS_Record() const {
    SMBIOS_Record record(242);
    record.word(correlationHandle).byte(driveType).fill({}, 8).dword(capacity).fill({}, 20);
    return record.text(serialNumber).text(model).text(firmware).text(location).fill({}, 19);
}

ExtensionBoardRecord::operator SMBIOS_Record() const {
    return SMBIOS_Record(245).byte(boardType).byte(position).byte(identifier).byte(logicRevision).text(name);
}
