// The structure types of the server's maker, as SMBIOS_TableBuilder takes them.
#pragma once

#include "simulator/server/SMBIOS_TableBuilder.h"

struct ServerSystemIdRecord {
    std::string serverSystemId = "SERVER0123";
    std::uint16_t platformId = 0;
    operator SMBIOS_Record() const;
};

/// More about the processor of a type-4 structure.
struct MakersProcessorRecord {
    std::uint16_t type4Handle = 0xFFFF;
    std::uint8_t apicID = 0;
    std::uint8_t oemStatus = 0;
    std::uint8_t physicalSlot = 0;
    std::uint8_t physicalSocket = 1;
    std::uint16_t maximumWattage = 150;
    std::uint32_t x2apicID = 0;
    std::uint64_t processorUUID = 0x0123456789ABCDEF;
    std::uint16_t interconnectSpeed = 10400;
    std::string qdfNumber = "QKXY";  // at most six characters
    operator SMBIOS_Record() const;
};

/// The place of the memory module of a type-17 structure.
struct MemoryLocationRecord {
    std::uint16_t type17Handle = 0xFFFF;
    std::uint8_t board = 0;
    std::uint8_t module = 1;
    std::uint8_t processor = 1;
    std::uint8_t logicalModule = 1;
    std::string uefiDevicePath = "PciRoot(0x0)";
    std::string uefiDeviceStructure = "Memory.1.1";
    std::string deviceName = "Proc 1 DIMM 1";
    std::uint8_t controller = 0;
    std::uint8_t channel = 1;
    std::uint16_t vendorID = 0x2C80;
    std::uint16_t deviceID = 0;
    std::string partNumber = "MEM-1";
    std::uint8_t indexInChannel = 0;
    operator SMBIOS_Record() const;
};

/// The device that sits in the slot of a type-9 structure.
struct SlotDeviceRecord {
    std::uint16_t type9Handle = 0xFFFF;
    std::uint16_t type228Handle = 0xFFFF;
    std::uint16_t vendorID = 0x8086;
    std::uint16_t deviceID = 0x1521;
    std::uint16_t subsystemVendorID = 0x8086;
    std::uint16_t subsystemDeviceID = 1;
    std::uint8_t classCode = 2;
    std::uint8_t subclassCode = 0;
    std::uint8_t bay = 0;
    std::uint8_t enclosure = 0;
    std::string uefiLocation = "NIC.Slot.1.1";
    operator SMBIOS_Record() const;
};

struct FirmwareVersionRecord {
    std::uint16_t firmwareType = 1;
    std::string name = "System ROM";
    std::string version = "U30 v2.10";
    std::uint8_t dataFormat = 1;
    std::vector<std::uint8_t> versionData = {2, 10};  // at most twelve bytes
    std::uint16_t uniqueIdentifier = 0;
    operator SMBIOS_Record() const;
};

struct TrustedModuleRecord {
    std::uint8_t present = 1;
    bool measuresOptionROMs = false;
    std::uint8_t disableReason = 0;
    std::uint8_t errorCondition = 0;
    std::uint8_t moduleType = 2;
    std::uint16_t versionHandle = 0xFFFF;
    std::uint16_t chipIdentifier = 0;
    operator SMBIOS_Record() const;
};

struct I2C_SegmentRecord {
    std::uint8_t segmentNumber = 1;
    std::uint8_t multiplexer = 0;
    std::uint8_t address = 0;
    std::uint8_t parentSegment = 0;
    operator SMBIOS_Record() const;
};

/// An energy pack on the segment of a type-228 structure.
struct EnergyPackRecord {
    std::uint16_t type228Handle = 0xFFFF;
    std::uint8_t controllerAddress = 0x20;
    std::uint8_t version = 1;
    std::uint8_t inventoryAddress = 0xA2;
    std::uint16_t loadCapacity = 96;
    std::uint16_t requestedLoad = 10;
    operator SMBIOS_Record() const;
};

/// More about the power supply of a type-39 structure.
struct MakersPowerSupplyRecord {
    std::uint16_t type39Handle = 0xFFFF;
    std::string manufacturer = "Supply maker";
    std::string revisionLevel = "B";
    std::uint8_t accessMethod = 1;  // 0: no access to the inventory data
    std::uint8_t bus = 7;
    std::uint8_t address = 0xA0;
    operator SMBIOS_Record() const;
};

struct BackplaneRecord {
    std::uint8_t inventoryAddress = 0xA4;
    std::uint16_t box = 1;
    std::uint16_t nvramID = 2;
    std::uint64_t expanderID = 0x5000000000000001;
    std::uint8_t bays = 8;
    operator SMBIOS_Record() const;
};

struct DriveRecord {
    std::uint16_t correlationHandle = 0xFFFF;
    std::uint8_t driveType = 1;
    std::uint32_t capacity = 4096;
    std::string serialNumber = "DRIVE001";
    std::string model = "Drive model";
    std::string firmware = "FW1";
    std::string location = "Port 1I Box 1 Bay 1";
    operator SMBIOS_Record() const;
};

struct ExtensionBoardRecord {
    std::uint8_t boardType = 0;  // a riser
    std::uint8_t position = 1;
    std::uint8_t identifier = 2;
    std::uint8_t logicRevision = 3;
    std::string name = "Primary riser";
    operator SMBIOS_Record() const;
};
