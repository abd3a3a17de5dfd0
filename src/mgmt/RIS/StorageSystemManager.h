#pragma once

#include <string>

#include "events/EventStatus.h"
#include "mgmt/DeviceInventory.h"
#include "mgmt/RIS/LibraryResource.h"
#include "mgmt/StorageRecords.h"

/// Storage controllers, with what is connected to them, and their batteries. All lists are appended to.
class StorageSystemManager : LibraryResource {
public:
    StorageSystemManager() = default;
    explicit StorageSystemManager(boost::python::api::object system);
    virtual ~StorageSystemManager() {}

    EventStatus getBatteryModuleList(BatteryModuleList& batteries);
    EventStatus createVolumeForStorageController(std::string controllerID, std::string& reply);
    EventStatus deleteAllVolumeForStorageController(std::string controllerID);

    // The inventory tells the product versions of Ferrox and MegaRAID controllers.
    EventStatus getBootControllerList(DeviceInventoryList inventory, BootControllerList& controllers);
    EventStatus getFerroxControllerList(DeviceInventoryList inventory, FerroxControllerList& controllers);
    EventStatus getMegaRaidControllerList(DeviceInventoryList inventory, MegaRaidControllerList& controllers);
    EventStatus getRDEBootControllerList(DeviceInventoryList inventory, BootControllerList& controllers);
};
