// Summaries of the server that the management library gives.
#pragma once

#include <string>
#include <vector>

struct FirmwareRecord {
    std::string versionString;
    std::string name;
    std::string deviceContext;
    std::string deviceClass;
};

typedef std::vector<FirmwareRecord> FirmwareRecords;

struct HealthStatus {
    std::string biosOrHardwareHealth;
    std::string fans;
    std::string memory;
    std::string network;
    std::string powerSupplies;
    std::string processors;
    std::string vantisBattery;
    std::string storage;
    std::string temperatures;
};

struct UsbPortRecord {
    std::string name;
    std::string location;
    std::string speedCapability;
};

typedef std::vector<UsbPortRecord> UsbPortRecords;
