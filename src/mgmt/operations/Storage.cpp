// Storage controllers: lists of them, and single ones found by their vendor's and their own identifier.
#include "events/Errors.h"
#include "events/Evt.h"
#include "mgmt/RIS/StorageSystemManager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

typedef boost::function<boost::shared_ptr<System>()> SystemFinder;

/// What a search writes to the log.
struct SearchTexts {
    const char* announcement;
    const char* index = "Controller found at list index: ";
    const char* found = "Controller found with serial number: ";
    bool namesLine = false;  // whether both begin with the line's name
};

/// To change its volumes, a controller must have told its serial number: an empty one could be another's.
enum SearchKey { BY_SERIAL_NUMBER, BY_TOLD_SERIAL_NUMBER, BY_IDENTIFIER };

template <typename Controller>
struct Line;
template <>
struct Line<FerroxController> {
    static constexpr char NAME[] = "Ferrox ";
    static constexpr auto READER = &StorageSystemManager::getFerroxControllerList;
};
template <>
struct Line<MegaRaidController> {
    static constexpr char NAME[] = "Megaraid ";
    static constexpr auto READER = &StorageSystemManager::getMegaRaidControllerList;
};
template <>
struct Line<BootController> {
    static constexpr char NAME[] = "Boot ";
    static constexpr auto READER = &StorageSystemManager::getRDEBootControllerList;
};

/// Empty, with the failure, when the library has no such resource.
boost::shared_ptr<StorageSystemManager> findStorage(const SystemFinder& findSystem, EventStatus& status) {
    const boost::shared_ptr<System> system = findSystem();
    const boost::shared_ptr<StorageSystemManager> storage =
        system ? system->getStorageSystemManager() : nullptr;
    if (!storage) status = Evt::risInterfaceException;
    return storage;
}

/// Reads a list of controllers, whose status replaces that of the inventory.
template <typename Controllers>
void readControllers(const SystemFinder& findSystem, const DeviceInventoryList& inventory,
                     EventStatus (StorageSystemManager::*reader)(DeviceInventoryList, Controllers&),
                     Controllers& controllers, EventStatus& status) {
    if (const auto storage = findStorage(findSystem, status))
        status = ((*storage).*reader)(inventory, controllers);
}

DeviceInventoryList readInventory(const SystemFinder& findSystem, EventStatus& status) {
    DeviceInventoryList inventory;
    const boost::shared_ptr<System> system = findSystem();
    status = system ? system->getDeviceCollection(inventory) : EventStatus(Evt::risInterfaceException);
    return inventory;
}

template <typename Controllers>
EventStatus listControllers(const char* signature, const SystemFinder& findSystem,
                            EventStatus (StorageSystemManager::*reader)(DeviceInventoryList, Controllers&),
                            Controllers& controllers) {
    return guardOperation(signature, [&](EventStatus& status) {
        const DeviceInventoryList inventory = readInventory(findSystem, status);
        readControllers(findSystem, inventory, reader, controllers, status);
    });
}

/// The first controller with the key is given to `use`.
template <typename Controller, typename Use>
void searchLine(const SystemFinder& findSystem, const DeviceInventoryList& inventory, SearchKey keyKind,
                const std::string& key, const SearchTexts& texts, const Use& use, EventStatus& status) {
    std::vector<Controller> controllers;
    readControllers(findSystem, inventory, Line<Controller>::READER, controllers, status);
    if (status.hasFailureEvents()) return;
    const char* const prefix = texts.namesLine ? Line<Controller>::NAME : "";
    dbg::info(0) << texts.announcement << std::endl;
    for (std::size_t index = 0; index < controllers.size(); ++index) {
        const Controller& controller = controllers[index];
        dbg::info(0) << prefix << texts.index << std::to_string(index) << std::endl;
        if ((keyKind == BY_IDENTIFIER ? controller.id : controller.serial_number) != key) continue;
        if (*texts.found) dbg::info(0) << prefix << texts.found << key << std::endl;
        use(controller, status);
        return;
    }
}

/// Nothing found is no failure. Boot controllers are searched only if `use` takes them.
template <typename Use>
EventStatus searchController(const char* signature, const SystemFinder& findSystem, const std::string& vendor,
                             SearchKey keyKind, const std::string& key, const SearchTexts& texts,
                             const Use& use) {
    return guardOperation(signature, [&](EventStatus& status) {
        if (keyKind == BY_TOLD_SERIAL_NUMBER && key.empty())
            throw err::SoftwareInvalidArgument(signature, "The storage controller has no serial number",
                                               "serialNumber", key);
        const DeviceInventoryList inventory = readInventory(findSystem, status);
        if (vendor == "Microchip")
            searchLine<FerroxController>(findSystem, inventory, keyKind, key, texts, use, status);
        else if (vendor == "Broadcom")
            searchLine<MegaRaidController>(findSystem, inventory, keyKind, key, texts, use, status);
        else if constexpr (std::is_invocable_v<Use, const BootController&, EventStatus&>)
            if (vendor == "Marvell")
                searchLine<BootController>(findSystem, inventory, keyKind, key, texts, use, status);
    });
}

void log(const std::string& line) {
    dbg::info(0) << line << std::endl;
}

/// An output that is written to the log as soon as it is set.
void give(const char* label, const std::string& value, std::string& output) {
    output = value;
    log(label + output);
}

}  // namespace

EventStatus Tavo_Operations::getBatteryModuleList(BatteryModuleList& batteries) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getBatteryModuleList(BatteryModuleList&)",
        [&](EventStatus& status) {
            if (const auto storage = findStorage([this] { return findSystem(); }, status))
                status = storage->getBatteryModuleList(batteries);
        });
}

EventStatus Tavo_Operations::getRDEBootControllerList(BootControllerList& controllers) {
    return listControllers(
        "virtual EventStatus Tavo::Tavo_Operations::getRDEBootControllerList(BootControllerList&)",
        [this] { return findSystem(); }, &StorageSystemManager::getRDEBootControllerList, controllers);
}

EventStatus Tavo_Operations::getBootControllerList(BootControllerList& controllers) {
    return listControllers(
        "virtual EventStatus Tavo::Tavo_Operations::getBootControllerList(BootControllerList&)",
        [this] { return findSystem(); }, &StorageSystemManager::getBootControllerList, controllers);
}

EventStatus Tavo_Operations::getFerroxControllerList(FerroxControllerList& controllers) {
    return listControllers(
        "virtual EventStatus Tavo::Tavo_Operations::getFerroxControllerList(FerroxControllerList&)",
        [this] { return findSystem(); }, &StorageSystemManager::getFerroxControllerList, controllers);
}

EventStatus Tavo_Operations::getMegaRaidControllerList(MegaRaidControllerList& controllers) {
    return listControllers(
        "virtual EventStatus Tavo::Tavo_Operations::getMegaRaidControllerList(MegaRaidControllerList&)",
        [this] { return findSystem(); }, &StorageSystemManager::getMegaRaidControllerList, controllers);
}

EventStatus Tavo_Operations::getNVMeBackplanePicList(BackplanePICList& controllers) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNVMeBackplanePicList(BackplanePICList&)",
        [&](EventStatus& status) {
            const boost::shared_ptr<System> system = findSystem();
            status = system ? system->getNVMeBackplanePicList(controllers)
                            : EventStatus(Evt::risInterfaceException);
        });
}

EventStatus Tavo_Operations::getControllerPciExpressLaneWidthAndSpeed(
    std::string& serialNumber, std::string& vendor, std::string& maxLanes, std::string& lanesInUse,
    std::string& maxPCIeType, std::string& pcieType) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getControllerPciExpressLaneWidthAndSpeed("
        "std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&, "
        "std::__cxx11::string&, std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_SERIAL_NUMBER, serialNumber,
        {"Reading the controller's PCI Express link over RIS."},
        [&](const auto& controller, EventStatus&) {
            const PciInfo& link = controller.pci_info;
            maxLanes = link.max_lanes;
            lanesInUse = link.lanes_in_use;
            maxPCIeType = link.max_pcie_type;
            pcieType = link.pcie_type;
            log("Controller MaxLanes: " + maxLanes);
            log("Controller LanesInUse: " + lanesInUse);
            log("Controller MaxPCIeType: " + maxPCIeType);
            log("Controller PCIeType:: " + pcieType);
        });
}

EventStatus Tavo_Operations::getStatusHealthBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                           std::string& statusHealth) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getStatusHealthBySerialNumber(std::__cxx11::string&, "
        "std::__cxx11::string&, std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_SERIAL_NUMBER, serialNumber,
        {"Reading the controller's health over RIS."},
        [&](const auto& controller, EventStatus&) {
            give("Controller Status Health: ", controller.health, statusHealth);
        });
}

EventStatus Tavo_Operations::getCacheStatusHealthBySerialNumber(std::string& serialNumber,
                                                                std::string& vendor,
                                                                std::string& cacheStatusHealth) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getCacheStatusHealthBySerialNumber("
        "std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_SERIAL_NUMBER, serialNumber,
        {"Reading the health of the controller's cache over RIS."},
        [&](const auto& controller, EventStatus&) {
            give("Controller Cache Summary Status Health: ", controller.controller_cache.cache_health,
                 cacheStatusHealth);
        });
}

EventStatus Tavo_Operations::getCacheStatusStateBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                               std::string& cacheStatusState) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getCacheStatusStateBySerialNumber("
        "std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_SERIAL_NUMBER, serialNumber,
        {"Reading the state of the controller's cache over RIS."},
        [&]<typename L>(const RaidController<L>& controller, EventStatus&) {
            give("Controller Cache Summary Status State: ", controller.controller_cache.cache_state,
                 cacheStatusState);
        });
}

EventStatus Tavo_Operations::getHealthSummaryBySerialNumber(
    std::string& serialNumber, std::string& vendor, bool& isHealthSummaryOk,
    std::vector<std::string>& summaryHealthStatusData) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getHealthSummaryBySerialNumber(std::__cxx11::string&, "
        "std::__cxx11::string&, bool&, std::vector<std::__cxx11::basic_string<char> >&)",
        [this] { return findSystem(); }, vendor, BY_SERIAL_NUMBER, serialNumber,
        {"Reading the controller's health summary over RIS."},
        [&]<typename L>(const RaidController<L>& controller, EventStatus&) {
            log("Controller Health Summary Values:  ");
            log("Status Health: " + controller.health);
            log("Status State: " + controller.state);
            isHealthSummaryOk = controller.health == "OK" && controller.state == "Enabled";
            if (isHealthSummaryOk) return log("isHealthSummaryOk = true");
            log("Health Summary not OK.");
            for (const std::string& text : {"Storage Controller Health status: " + controller.health,
                                            "Storage Controller State status: " + controller.state}) {
                summaryHealthStatusData.push_back(text);
                log("Data " + text + " appended to summaryHealthStatusData");
            }
            log("Tavo_Operations: Summary Health Status Data has elements.");
        });
}

EventStatus Tavo_Operations::getPortsHealthBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                          bool& isPortsHealthOk,
                                                          std::vector<std::string>& portsHealthStatusData) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getPortsHealthBySerialNumber(std::__cxx11::string&, "
        "std::__cxx11::string&, bool&, std::vector<std::__cxx11::basic_string<char> >&)",
        [this] { return findSystem(); }, vendor, BY_SERIAL_NUMBER, serialNumber,
        {.announcement = "Reading the health of the controller's ports over RIS.",
         .found = "Controller with serial number: "},
        [&]<typename L>(const RaidController<L>& controller, EventStatus&) {
            log("Controller Number of Ports:  " + std::to_string(controller.ports.size()));
            for (std::size_t index = 0; index < controller.ports.size(); ++index) {
                const std::string& health = controller.ports[index].health;
                isPortsHealthOk = health == "OK";
                if (isPortsHealthOk) continue;
                portsHealthStatusData.push_back("Storage Controller Port" + std::to_string(index) +
                                                " Health Status: " + health);
                return;
            }
        });
}

EventStatus Tavo_Operations::getFerroxWWIDBySerialNumber(std::string& serialNumber, std::string& wwid) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getFerroxWWIDBySerialNumber(std::__cxx11::string&, "
        "std::__cxx11::string&)",
        [this] { return findSystem(); }, "Microchip", BY_SERIAL_NUMBER, serialNumber,
        {.announcement = "Reading the controller's WWID over RIS.", .namesLine = true},
        [&]<typename L>(const RaidController<L>& controller, EventStatus&) {
            give("Ferrox Controller WWID: ", controller.durable_name, wwid);
        });
}

EventStatus Tavo_Operations::getWriteCachePostStateByDataId(std::string& serialNumber, std::string& vendor,
                                                            std::string& dataId,
                                                            std::string& writeCachePostState) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::getWriteCachePostStateByDataId(std::__cxx11::string&, "
        "std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_SERIAL_NUMBER, serialNumber,
        {.announcement = "Reading the write cache state of a volume over RIS.", .namesLine = true},
        [&]<typename L>(const RaidController<L>& controller, EventStatus&) {
            const std::string line = Line<RaidController<L>>::NAME;
            const std::vector<LogicalVolume>& volumes = controller.logical_volumes;
            log(line + "Controller Number of volumes: " + std::to_string(volumes.size()));
            for (std::size_t index = 0; index < volumes.size(); ++index) {
                log(line + "Controller found at list index: " + std::to_string(index));
                if (volumes[index].id != dataId) continue;
                log(line + "Controller Logical Volume found with ID: " + dataId);
                writeCachePostState = volumes[index].write_cache_state;
                return;
            }
        });
}

EventStatus Tavo_Operations::createVolumeForController(std::string& serialNumber, std::string& controllerId,
                                                       std::string& vendor,
                                                       std::string& volumeCreationResult) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::createVolumeForController(std::__cxx11::string&, "
        "std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_TOLD_SERIAL_NUMBER, serialNumber,
        {"Creating a logical volume over RIS."},
        [&]<typename L>(const RaidController<L>& controller, EventStatus& status) {
            give("Controller ID: ", controller.id, controllerId);
            const auto storage = findStorage([this] { return findSystem(); }, status);
            if (!storage) return;
            std::string reply;
            status = storage->createVolumeForStorageController(controllerId, reply);
            if (!status.hasFailureEvents()) volumeCreationResult = reply;
        });
}

EventStatus Tavo_Operations::deleteAllVolumeForController(std::string& controllerId, std::string& vendor) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::deleteAllVolumeForController(std::__cxx11::string&, "
        "std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_IDENTIFIER, controllerId,
        {"Deleting the controller's logical volumes over RIS.",
         "Storage Controller found at list index: ", "Controller match with ID: "},
        [&]<typename L>(const RaidController<L>&, EventStatus& status) {
            const auto storage = findStorage([this] { return findSystem(); }, status);
            if (!storage) return;
            status = storage->deleteAllVolumeForStorageController(controllerId);
            if (!status.hasFailureEvents()) log("Volumes deleted for Controller ID:  " + controllerId);
        });
}

EventStatus Tavo_Operations::fetchControllerId(std::string& serialNumber, std::string& vendor,
                                               std::string& controllerId) {
    return searchController(
        "virtual EventStatus Tavo::Tavo_Operations::fetchControllerId(std::__cxx11::string&, "
        "std::__cxx11::string&, std::__cxx11::string&)",
        [this] { return findSystem(); }, vendor, BY_TOLD_SERIAL_NUMBER, serialNumber,
        {"Reading the controller's identifier over RIS.", "Storage Controller found at list index: ", ""},
        [&]<typename L>(const RaidController<L>& controller, EventStatus&) {
            give("Controller match with ID: ", controller.id, controllerId);
        });
}

}  // namespace Tavo
