// What the management processor knows of the server's storage. Empty texts are values that it didn't tell.
#pragma once

#include <string>
#include <vector>

struct BatteryModule {
    std::string product_name;
    std::string model;
    std::string spare_part_number;
    std::string firmware_version;
    std::string health;
    std::string state;
    std::string serial_number;
    int remaining_charge_time = 0;
    int max_cap_watts = 0;
    int charge_level_percent = 0;
};

struct LogicalVolume {
    std::string id;
    std::string name;
    std::string state;
    std::string health;
    std::string block_size_bytes;
    unsigned long capacity_bytes = 0;
    std::string raid_type;
    unsigned long strip_size_bytes = 0;
    std::string write_cache_state;
};

struct ControllerCache {
    std::string total_cache_size;
    std::string persistent_cache_size;
    std::string cache_state;
    std::string cache_health;
};

/// Numbers and identifiers are hexadecimal ("0x1F"), class codes decimal, lanes like "x8".
struct PciInfo {
    std::string bus_number;
    std::string device_number;
    std::string function_number;
    std::string vendor_id;
    std::string device_id;
    std::string sub_vendor_id;
    std::string subsystem_id;
    std::string class_code;
    std::string sub_class_code;
    std::string max_lanes;
    std::string lanes_in_use;
    std::string max_pcie_type;
    std::string pcie_type;
};

struct PhysicalDrive {
    std::string name;
    std::string health;
    std::string state;
    std::string model;
    std::string block_size_bytes;
    unsigned long capacity_bytes = 0;
    std::string negotiated_speed_gbs;  // "12.0 Gbps"
    std::string serial_number;
    std::string revision;
    std::string protocol;
    std::string service_label;
    std::string predicated_media_life_left_percent;
    int failure_predicted = 0;
    std::string encryption_ability;
    std::string encryption_status;
    std::string media_type;
    std::string spindle_speed;  // "15k RPM", of hard disks only
    std::string indicator_led;
    std::string status_indicator;
};

struct ControllerPort {
    std::string name;
    std::string health;
    std::string health_rollup;
    std::string state;
    std::string port_id;
    std::string port_type;
    std::string port_protocol;
    std::string location_type;
    std::string service_label;
    int location_ordinal_value = 0;
    int width = 0;
    int active_width = 0;
    std::string max_speed_gbs;
    std::string current_speed_gbs;
};

struct StorageController {
    std::string id;
    std::string model;
    std::string firmware_version;
    std::string health;
    std::string health_rollup;
    std::string storage_health;
    std::string storage_state;
    std::string state;
    std::string serial_number;
    std::string manufacturer;
    std::string part_number;
    std::string product_part_number;
    std::string product_version;  // from the device inventory
    std::string durable_name;     // the world-wide identifier
    ControllerCache controller_cache;
    PciInfo pci_info;
    std::string location_ordinal_value;
    std::vector<PhysicalDrive> physical_drives;
    std::vector<LogicalVolume> logical_volumes;
};

/// One type for each line of controllers, so that their lists can't be mixed up.
template <typename Line>
struct RaidController : StorageController {
    std::vector<ControllerPort> ports;
    bool has_persistent_cache = false;
};

typedef RaidController<struct FerroxLine> FerroxController;
typedef RaidController<struct MegaRaidLine> MegaRaidController;

struct BootController : StorageController {
    LogicalVolume logical_volume;
};

typedef std::vector<BatteryModule> BatteryModuleList;
typedef std::vector<BootController> BootControllerList;
typedef std::vector<FerroxController> FerroxControllerList;
typedef std::vector<MegaRaidController> MegaRaidControllerList;
