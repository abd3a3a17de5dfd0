// Makes the firmware's SMBIOS table from records with named fields.
//
//     SMBIOS_TableBuilder table;
//     const auto cache = table.add(CacheRecord{.installedSize = 512});
//     table.add(ProcessorRecord{.l2_CacheHandle = cache, .coreCount = 8});
//     table.add(EndOfTableRecord());
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

/// Any structure: append its fields in their order, or change the bytes afterwards.
struct SMBIOS_Record {
    explicit SMBIOS_Record(std::uint8_t type) : bytes{type, 0, 0, 0} {}

    SMBIOS_Record& number(std::uint64_t value, std::size_t width);
    SMBIOS_Record& byte(std::uint8_t value) { return number(value, 1); }
    SMBIOS_Record& word(std::uint16_t value) { return number(value, 2); }
    SMBIOS_Record& dword(std::uint32_t value) { return number(value, 4); }
    SMBIOS_Record& qword(std::uint64_t value) { return number(value, 8); }
    /// An empty text becomes string number 0.
    SMBIOS_Record& text(const std::string& value);
    /// The values and as many zeros as it takes to get `width` bytes.
    SMBIOS_Record& fill(const std::vector<std::uint8_t>& values, std::size_t width);

    std::vector<std::uint8_t> bytes;  // the table fills in length and handle
    std::vector<std::string> strings;
};

class SMBIOS_TableBuilder {
public:
    /// Returns the structure's handle: 0x1000 for the first one, then counted up.
    std::uint16_t add(const SMBIOS_Record& record);

    std::vector<std::uint8_t> getTable() const { return table; }
    /// The "_SM3_" entry point, for a table that begins 32 bytes after it.
    std::vector<std::uint8_t> getEntryPoint(std::uint8_t majorVersion, std::uint8_t minorVersion) const;

private:
    std::vector<std::uint8_t> table;
    std::uint16_t nextHandle = 0x1000;
};

// The standard types, with the fields of version 2.8 and the values of a plausible server.

struct BiosRecord {
    std::string vendor = "Tarnex";
    std::string version = "U30";
    std::string date = "02/01/2024";
    std::uint64_t characteristics = 0x0000000000099880;
    std::uint16_t extendedCharacteristics = 0x0D03;
    std::uint8_t majorRelease = 2;
    std::uint8_t minorRelease = 10;
    std::uint8_t controllerMajorRelease = 2;
    std::uint8_t controllerMinorRelease = 96;
    operator SMBIOS_Record() const;
};

struct SystemRecord {
    std::string manufacturer = "Tarnex";
    std::string productName = "Velk10 R3";
    std::string version = "1.0";
    std::string serialNumber = "SYS0001";
    std::vector<std::uint8_t> uuid = std::vector<std::uint8_t>(16, 0x11);
    std::uint8_t wakeupType = 6;
    std::string skuNumber = "SKU-1";
    std::string family = "Velk";
    operator SMBIOS_Record() const;
};

struct BaseBoardRecord {
    std::string manufacturer = "Tarnex";
    std::string product = "System Board";
    std::string version = "A";
    std::string serialNumber = "BRD0001";
    std::string assetTag = "Board asset";
    std::uint16_t chassisHandle = 0xFFFF;
    operator SMBIOS_Record() const;
};

struct EnclosureRecord {
    std::string manufacturer = "Tarnex";
    std::uint8_t chassisType = 0x17;
    bool locked = false;
    std::string version = "B";
    std::string serialNumber = "ENC0001";
    std::string assetTag = "Enclosure asset";
    std::uint32_t oemDefined = 0;
    std::uint8_t height = 2;
    std::uint8_t powerCords = 2;
    std::vector<std::vector<std::uint8_t>> containedElements = {};  // all of one length
    std::string skuNumber = "SKU-2";
    operator SMBIOS_Record() const;
};

struct ProcessorRecord {
    std::string socketDesignation = "Proc 1";
    std::uint8_t family = 0xB3;
    std::string manufacturer = "Processor maker";
    std::uint64_t processorID = 0xBFEBFBFF00050654;
    std::string version = "Processor 6000 @ 2.10GHz";
    std::uint8_t voltage = 0x92;
    std::uint16_t externalClock = 100;
    std::uint16_t maxSpeed = 4000;
    std::uint16_t currentSpeed = 2100;
    std::uint8_t status = 1;
    bool socketPopulated = true;
    std::uint16_t l1_CacheHandle = 0xFFFF;
    std::uint16_t l2_CacheHandle = 0xFFFF;
    std::uint16_t l3_CacheHandle = 0xFFFF;
    std::string serialNumber = "CPU0001";
    std::string assetTag = "Processor asset";
    std::string partNumber = "PART-1";
    std::uint8_t coreCount = 16;
    std::uint8_t coreEnabled = 16;
    std::uint8_t threadCount = 32;
    std::uint16_t characteristics = 0x00FC;
    std::uint16_t family2 = 0xB3;
    operator SMBIOS_Record() const;
};

struct CacheRecord {
    std::string socketDesignation = "L2-Cache";
    std::uint8_t level = 2;
    bool enabled = true;
    std::uint16_t maximumSize = 1024;    // in kB; bit 15 set: in 64 kB
    std::uint16_t installedSize = 1024;  // the same
    std::uint16_t supportedSRAM_Types = 0x0002;
    std::uint16_t currentSRAM_Type = 0x0002;
    std::uint8_t speed = 0;
    std::uint8_t errorCorrection = 5;
    std::uint8_t systemCacheType = 5;
    std::uint8_t associativity = 7;
    operator SMBIOS_Record() const;
};

struct SlotRecord {
    std::string designation = "PCI-E Slot 1";
    std::uint8_t type = 0xA5;
    std::uint8_t dataBusWidth = 0x0D;
    std::uint8_t currentUsage = 4;  // in use; 3: available
    std::uint8_t length = 4;
    std::uint16_t id = 1;
    std::uint16_t characteristics = 0x010C;
    std::uint16_t segment = 0;
    std::uint8_t bus = 0x5E;
    std::uint8_t device = 0;
    std::uint8_t function = 0;
    operator SMBIOS_Record() const;
};

struct MemoryDeviceRecord {
    std::uint16_t totalWidth = 72;
    std::uint16_t dataWidth = 64;
    std::uint16_t size = 0x4000;  // in MB; 0x7FFF: see the extended size
    std::string deviceLocator = "PROC 1 DIMM 1";
    std::string bankLocator = "Bank 1";
    std::uint16_t speed = 2666;
    std::string manufacturer = "Memory maker";
    std::string serialNumber = "MEM0001";
    std::string assetTag = "Memory asset";
    std::string partNumber = "MEM-1";
    std::uint8_t attributes = 2;
    std::uint32_t extendedSize = 0;
    std::uint16_t configuredSpeed = 2400;
    std::uint16_t minimumVoltage = 1200;
    std::uint16_t maximumVoltage = 1250;
    std::uint16_t configuredVoltage = 1201;
    operator SMBIOS_Record() const;
};

struct PowerSupplyRecord {
    std::uint8_t group = 1;
    std::string location = "Power Supply 1";
    std::string deviceName = "Supply";
    std::string manufacturer = "Supply maker";
    std::string serialNumber = "PSU00000000001";
    std::string assetTag = "Supply asset";
    std::string partNumber = "PSU-1";
    std::string revisionLevel = "A";
    std::uint16_t maximumPower = 800;
    std::uint16_t characteristics = 0x11A3;  // hot-replaceable, present, switching: type 4, status 3
    operator SMBIOS_Record() const;
};

struct EndOfTableRecord {
    operator SMBIOS_Record() const { return SMBIOS_Record(127); }
};
