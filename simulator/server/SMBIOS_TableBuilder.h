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

// The structure types, with the fields of version 2.8 and the values of a plausible server.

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

struct EndOfTableRecord {
    operator SMBIOS_Record() const { return SMBIOS_Record(127); }
};

// The maker's own types.

struct ServerSystemIdRecord {
    std::string serverSystemId = "SERVER0123";
    std::uint16_t platformId = 0;
    operator SMBIOS_Record() const;
};

/// Belongs to the type-4 structure with the handle.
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
