// The lists of storage controllers. They share most of their tables; the flat list of boot controllers has on
// the controller itself what the others keep in an object of its own.
#include <boost/python.hpp>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "mgmt/RIS/RecordReader.h"
#include "mgmt/RIS/StorageSystemManager.h"

namespace python = boost::python;

namespace {

/// A number in the form that `write` gives it.
template <typename Value, auto write>
Optional<std::string> asText(const python::object& value) {
    const Optional<Value> number = extractPython<Value>(value);
    Optional<std::string> text;
    if (number.valid()) text = write(number.get());
    return text;
}

std::string writeDecimal(int number) {
    return std::to_string(number);
}
std::string writeLanes(int count) {
    return "x" + std::to_string(count);
}
std::string writeWholeSpeed(int gigabits) {
    return std::to_string(gigabits) + " Gbps";
}
std::string writeSpeed(double gigabits) {
    return Utility::formatText("%.1f Gbps", gigabits);
}
template <typename Value>
std::string writeHexadecimal(int number) {
    return Utility::hexify(static_cast<Value>(number), true);
}

constexpr auto decimalText = asText<int, writeDecimal>;
constexpr auto numberText = asText<double, Utility::stringify<double>>;
constexpr auto laneText = asText<int, writeLanes>;
constexpr auto speedText = asText<double, writeSpeed>;
constexpr auto byteText = asText<int, writeHexadecimal<UINT8>>;
constexpr auto wordText = asText<int, writeHexadecimal<UINT16>>;

/// Nothing for a speed that is no whole number of revolutions.
Optional<std::string> spindleSpeedText(const python::object& value) {
    constexpr double LIMIT = 0x1p64;
    const Optional<double> speed = extractPython<double>(value);
    Optional<std::string> text;
    if (speed.valid() && speed.get() >= 0 && speed.get() < LIMIT) {
        text = Utility::applyMetricPrefix(static_cast<UINT64>(speed.get()), Utility::RPM);
        dbg::info(0) << "Spindle Speed: " << text << std::endl;
    }
    return text;
}

constexpr Attribute<StorageController> STORAGE_ATTRIBUTES[] = {
    {"health_rollup", into<&StorageController::health_rollup>},
    {"health", into<&StorageController::storage_health>},
    {"state", into<&StorageController::storage_state>},
};

constexpr Attribute<StorageController> CONTROLLER_ATTRIBUTES[] = {
    {"model", into<&StorageController::model>},
    {"firmware_version", into<&StorageController::firmware_version>},
    {"health", into<&StorageController::health>},
    {"state", into<&StorageController::state>},
    {"serial_number", into<&StorageController::serial_number>},
    {"manufacturer", into<&StorageController::manufacturer>},
    {"part_number", into<&StorageController::part_number>},
    {"product_part_number", into<&StorageController::product_part_number>},
    {"location_ordinal_value", into<&StorageController::location_ordinal_value, decimalText>},
    {"durable_name", into<&StorageController::durable_name>},
    {"total_cache_size",
     intoPart<&StorageController::controller_cache, &ControllerCache::total_cache_size, decimalText>},
    {"cache_state", intoPart<&StorageController::controller_cache, &ControllerCache::cache_state>},
    {"cache_health", intoPart<&StorageController::controller_cache, &ControllerCache::cache_health>},
};

constexpr Attribute<ControllerCache> PERSISTENT_CACHE_ATTRIBUTES[] = {
    {"persistent_cache_size", into<&ControllerCache::persistent_cache_size, decimalText>},
};

constexpr Attribute<PciInfo> LINK_ATTRIBUTES[] = {
    {"max_lanes", into<&PciInfo::max_lanes, laneText>},
    {"lanes_in_use", into<&PciInfo::lanes_in_use, laneText>},
    {"max_pcie_type", into<&PciInfo::max_pcie_type>},
    {"pcie_type", into<&PciInfo::pcie_type>},
};

constexpr Attribute<PciInfo> PCI_ATTRIBUTES[] = {
    {"bus_number", into<&PciInfo::bus_number, byteText>},
    {"device_number", into<&PciInfo::device_number, byteText>},
    {"function_number", into<&PciInfo::function_number, byteText>},
    {"vendor_id", into<&PciInfo::vendor_id, wordText>},
    {"device_id", into<&PciInfo::device_id, wordText>},
    {"sub_vendor_id", into<&PciInfo::sub_vendor_id, wordText>},
    {"subsystem_id", into<&PciInfo::subsystem_id, wordText>},
    {"class_code", into<&PciInfo::class_code, decimalText>},
    {"sub_class_code", into<&PciInfo::sub_class_code, decimalText>},
};

constexpr Attribute<LogicalVolume> VOLUME_ID_ATTRIBUTES[] = {{"id", into<&LogicalVolume::id>}};

constexpr Attribute<LogicalVolume> VOLUME_ATTRIBUTES[] = {
    {"name", into<&LogicalVolume::name>},
    {"state", into<&LogicalVolume::state>},
    {"health", into<&LogicalVolume::health>},
    {"block_size_bytes", into<&LogicalVolume::block_size_bytes, decimalText>},
    {"capacity_bytes", into<&LogicalVolume::capacity_bytes>},
    {"raid_type", into<&LogicalVolume::raid_type>},
    {"strip_size_bytes", into<&LogicalVolume::strip_size_bytes>},
};

constexpr Attribute<LogicalVolume> VOLUME_CACHE_ATTRIBUTES[] = {
    {"write_cache_state", into<&LogicalVolume::write_cache_state>}};

template <auto speed, auto mediaLife>
constexpr Attribute<PhysicalDrive> DRIVE_ATTRIBUTES[] = {
    {"name", into<&PhysicalDrive::name>},
    {"health", into<&PhysicalDrive::health>},
    {"state", into<&PhysicalDrive::state>},
    {"model", into<&PhysicalDrive::model>},
    {"block_size_bytes", into<&PhysicalDrive::block_size_bytes, decimalText>},
    {"capacity_bytes", into<&PhysicalDrive::capacity_bytes>},
    {"negotiated_speed_gbs", into<&PhysicalDrive::negotiated_speed_gbs, speed>},
    {"serial_number", into<&PhysicalDrive::serial_number>},
    {"revision", into<&PhysicalDrive::revision>},
    {"protocol", into<&PhysicalDrive::protocol>},
    {"service_label", into<&PhysicalDrive::service_label>},
    {"predicated_media_life_left_percent",
     into<&PhysicalDrive::predicated_media_life_left_percent, mediaLife>},
    {"failure_predicted", into<&PhysicalDrive::failure_predicted>},
};

constexpr Attribute<PhysicalDrive> ENCRYPTION_ATTRIBUTES[] = {
    {"encryption_ability", into<&PhysicalDrive::encryption_ability>},
    {"encryption_status", into<&PhysicalDrive::encryption_status>},
};

constexpr Attribute<PhysicalDrive> MEDIA_ATTRIBUTES[] = {{"media_type", into<&PhysicalDrive::media_type>}};
constexpr Attribute<PhysicalDrive> SPINDLE_ATTRIBUTES[] = {
    {"spindle_speed", into<&PhysicalDrive::spindle_speed, spindleSpeedText>}};
constexpr Attribute<PhysicalDrive> INDICATOR_ATTRIBUTES[] = {
    {"status_indicator", into<&PhysicalDrive::status_indicator>}};
constexpr Attribute<PhysicalDrive> LED_ATTRIBUTES[] = {
    {"indicator_led", into<&PhysicalDrive::indicator_led>}};

constexpr Attribute<ControllerPort> PORT_ATTRIBUTES[] = {
    {"name", into<&ControllerPort::name>},
    {"health", into<&ControllerPort::health>},
    {"health_rollup", into<&ControllerPort::health_rollup>},
    {"state", into<&ControllerPort::state>},
    {"port_id", into<&ControllerPort::port_id>},
    {"port_type", into<&ControllerPort::port_type>},
    {"port_protocol", into<&ControllerPort::port_protocol>},
    {"location_type", into<&ControllerPort::location_type>},
    {"service_label", into<&ControllerPort::service_label>},
    {"location_ordinal_value", into<&ControllerPort::location_ordinal_value>},
    {"width", into<&ControllerPort::width>},
};
constexpr Attribute<ControllerPort> ACTIVE_WIDTH_ATTRIBUTES[] = {
    {"active_width", into<&ControllerPort::active_width>}};
constexpr Attribute<ControllerPort> PORT_SPEED_ATTRIBUTES[] = {
    {"max_speed_gbs", into<&ControllerPort::max_speed_gbs, numberText>},
    {"current_speed_gbs", into<&ControllerPort::current_speed_gbs, numberText>},
};

/// The attributes of an entry that are lists themselves; anything else there is a Python error.
void readListOf(const python::object& entry, const char* attribute, const ElementReader& read) {
    readList(entry.attr(attribute), read);
}

/// Only hard disks have a speed to ask for.
ElementReader appendDrives(std::vector<PhysicalDrive>& drives) {
    return [&](const python::object& element) {
        PhysicalDrive drive;
        readAttributes(element, DRIVE_ATTRIBUTES<speedText, numberText>, drive);
        readAttributes(element, MEDIA_ATTRIBUTES, drive);
        if (drive.media_type == "HDD") readAttributes(element, SPINDLE_ATTRIBUTES, drive);
        readAttributes(element, INDICATOR_ATTRIBUTES, drive);
        drives.push_back(drive);
    };
}

ElementReader appendPorts(const FerroxController*, std::vector<ControllerPort>& ports) {
    return appendTo(ports, PORT_ATTRIBUTES, ACTIVE_WIDTH_ATTRIBUTES, PORT_SPEED_ATTRIBUTES);
}

ElementReader appendPorts(const MegaRaidController*, std::vector<ControllerPort>& ports) {
    return appendTo(ports, PORT_ATTRIBUTES, PORT_SPEED_ATTRIBUTES);
}

/// Empty when no device has the location.
std::string findProductVersion(const DeviceInventoryList& inventory, const std::string& location) {
    for (const DeviceInventoryRecord& device : inventory) {
        dbg::info(0) << "Location: " << location << " inventoryLocation" << device.location << std::endl;
        if (device.location == location) return device.productVersion;
    }
    return "";
}

template <typename Controller>
void readRaidController(const python::object& entry, const DeviceInventoryList& inventory,
                        Controller& controller) {
    readIfText(entry.attr("id"), controller.id);
    readAttributes(entry, STORAGE_ATTRIBUTES, controller);
    const python::object information = entry.attr("controller_info");
    readAttributes(information, CONTROLLER_ATTRIBUTES, controller);
    readAttributes(information, PERSISTENT_CACHE_ATTRIBUTES, controller.controller_cache);
    const std::string& persistentCacheSize = controller.controller_cache.persistent_cache_size;
    dbg::info(0) << " Persistent Cache Size: " << persistentCacheSize << std::endl;
    controller.has_persistent_cache = persistentCacheSize != "0";
    readListOf(entry, "logical_volumes",
               appendTo(controller.logical_volumes, VOLUME_ID_ATTRIBUTES, VOLUME_ATTRIBUTES,
                        VOLUME_CACHE_ATTRIBUTES));

    const python::object function = entry.attr("pci_resource");
    readAttributes(function, PCI_ATTRIBUTES, controller.pci_info);
    std::string location;
    if (readIfText(function.attr("device_location"), location))
        controller.product_version = findProductVersion(inventory, location);
    readAttributes(information, LINK_ATTRIBUTES, controller.pci_info);
    readListOf(entry, "physical_drives", appendDrives(controller.physical_drives));
    readListOf(entry, "ports", appendPorts(&controller, controller.ports));
}

/// A reader of the payload: all controllers, each appended when it is complete.
template <typename Controller>
auto appendRaidControllers(const DeviceInventoryList& inventory, std::vector<Controller>& controllers) {
    return [&](const python::object& payload) {
        readList(payload, [&](const python::object& entry) {
            Controller controller;
            readRaidController(entry, inventory, controller);
            controllers.push_back(controller);
        });
    };
}

LibraryCall controllerList(const char* signature, const char* method, const char* successLine,
                           int otherSuccessCode) {
    return {.signature = signature,
            .method = method,
            .statusLine = "%s statusCode = ",
            .successLine = successLine,
            .otherSuccessCode = otherSuccessCode};
}

}  // namespace

EventStatus StorageSystemManager::getFerroxControllerList(DeviceInventoryList inventory,
                                                          FerroxControllerList& controllers) {
    return call(controllerList("EventStatus StorageSystemManager::getFerroxControllerList("
                               "DeviceInventoryList, FerroxControllerList&)",
                               "get_rde_ferrox_controller_list",
                               "%s RIS call successful for get_ferrox_controller_list ", 36),
                appendRaidControllers(inventory, controllers));
}

EventStatus StorageSystemManager::getMegaRaidControllerList(DeviceInventoryList inventory,
                                                            MegaRaidControllerList& controllers) {
    return call(controllerList("EventStatus StorageSystemManager::getMegaRaidControllerList("
                               "DeviceInventoryList, MegaRaidControllerList&)",
                               "get_rde_megaraid_controller_list",
                               "%s RIS call successful for get_megaraid_controller_list ", 37),
                appendRaidControllers(inventory, controllers));
}

EventStatus StorageSystemManager::getRDEBootControllerList(DeviceInventoryList,
                                                           BootControllerList& controllers) {
    const auto read = [&](const python::object& entry) {
        BootController controller;
        readAttributes(entry, STORAGE_ATTRIBUTES, controller);
        const python::object information = entry.attr("controller_info");
        readAttributes(information, CONTROLLER_ATTRIBUTES, controller);
        readAttributes(information, PERSISTENT_CACHE_ATTRIBUTES, controller.controller_cache);
        readListOf(entry, "logical_volumes", appendTo(controller.logical_volumes, VOLUME_ATTRIBUTES));
        readAttributes(information, LINK_ATTRIBUTES, controller.pci_info);
        readListOf(entry, "physical_drives",
                   appendTo(controller.physical_drives, DRIVE_ATTRIBUTES<speedText, numberText>,
                            ENCRYPTION_ATTRIBUTES, MEDIA_ATTRIBUTES, INDICATOR_ATTRIBUTES));
        controllers.push_back(controller);
    };
    return call(controllerList("EventStatus StorageSystemManager::getRDEBootControllerList("
                               "DeviceInventoryList, BootControllerList&)",
                               "get_rde_boot_controller_list",
                               "%s RIS call successful for get_boot_controller_list ", 31),
                [&](const python::object& payload) { readList(payload, read); });
}

EventStatus StorageSystemManager::getBootControllerList(DeviceInventoryList,
                                                        BootControllerList& controllers) {
    constexpr auto wholeSpeedText = asText<int, writeWholeSpeed>;
    const auto read = [&](const python::object& entry) {
        BootController controller;
        readAttributes(entry, CONTROLLER_ATTRIBUTES, controller);
        const python::object volume = entry.attr("logical_volume");
        readAttributes(volume, VOLUME_ATTRIBUTES, controller.logical_volume);
        readAttributes(entry, LINK_ATTRIBUTES, controller.pci_info);
        readListOf(entry, "physical_drives",
                   appendTo(controller.physical_drives, DRIVE_ATTRIBUTES<wholeSpeedText, decimalText>,
                            ENCRYPTION_ATTRIBUTES, MEDIA_ATTRIBUTES, INDICATOR_ATTRIBUTES, LED_ATTRIBUTES));
        controllers.push_back(controller);
    };
    return call(controllerList("EventStatus StorageSystemManager::getBootControllerList("
                               "DeviceInventoryList, BootControllerList&)",
                               "get_boot_controller_list",
                               "%s RIS call successful for get_boot_controller_list ", 31),
                [&](const python::object& payload) { readList(payload, read); });
}
