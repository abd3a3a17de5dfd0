// Devices of the server, as the management processor lists them.
#pragma once

#include <string>
#include <vector>

struct DeviceInventoryRecord {
    std::string name;
    std::string deviceType;
    std::string location;
    std::string manufacturer;
    std::string firmwareVersion;
    std::string partNumber;
    std::string productPartNumber;
    std::string productVersion;
    std::string serialNumber;
    std::string statusHealth;
};

typedef std::vector<DeviceInventoryRecord> DeviceInventoryList;

struct ExpanderDeviceRecord {
    std::string name;
    std::string location;
};

typedef std::vector<ExpanderDeviceRecord> ExpanderDeviceRecords;

/// A controller of a backplane for NVMe drives. Slot, port, box and type of connection come from the
/// location.
struct NVMeBackplanePic {
    std::string name;
    std::string productVersion;
    std::string serialNumber;
    std::string deviceType;
    std::string location;
    std::string partNumber;
    std::string slot;
    std::string port;
    std::string box;
    std::string connectionType;  // "Controller", "Local" or empty
    std::string statusState;
    std::string statusHealth;
    std::string productPartNumber;
    std::string firmwareVersion;
};

typedef std::vector<NVMeBackplanePic> BackplanePICList;
