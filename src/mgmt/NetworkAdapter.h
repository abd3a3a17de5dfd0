// Network adapters of the server, as the management processor lists them.
#pragma once

#include <string>
#include <vector>

// Numbers start at 0 and texts empty, so a speed or MTU of 0 can't be told from one that was never
// filled in.
struct NetworkAdapterPort {
    std::string id;
    std::string name;
    std::vector<std::string> mac_addresses;
    std::string active_link_technology;
    std::string physical_port_number;
    int current_speed_mbps = 0;
    std::string link_status;
    int max_mtu = 0;
    std::vector<int> capable_link_speeds_mbps;
    std::vector<std::string> supported_network_technology;
};

// Each adapter holds one by value, so it is there even when nothing is known of the device; its
// numbers are then 0.
struct PciDeviceInfo {
    int bay_number = 0;
    int bus_number = 0;
    int class_code = 0;
    int device_id = 0;
    int device_instance = 0;
    std::string device_location;
    int device_number = 0;
    int device_sub_instance = 0;
    std::string device_type;
    int enclosure_number = 0;
    int function_number = 0;
    std::string id;
    std::string location_string;
    std::string name;
    int segment_number = 0;
    std::string structured_name;
    int sub_class_code = 0;
    int subsystem_device_id = 0;
    int subsystem_vendor_id = 0;
    std::string uefi_device_path;
    int vendor_id = 0;
};

// An adapter owns its ports: copying it, or a whole NetworkAdapterList, copies every port with its
// lists as well.
struct NetworkAdapter {
    std::string name;
    std::string model;
    std::string firmware;
    std::string service_label;
    std::string part_location;
    std::string manufacturer;
    std::string sku;
    std::string part_number;
    std::string serial_number;
    std::vector<NetworkAdapterPort> network_ports;
    PciDeviceInfo pci_device_info;
};

typedef std::vector<NetworkAdapter> NetworkAdapterList;
