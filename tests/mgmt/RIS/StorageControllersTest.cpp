#include <gtest/gtest.h>

#include "events/Evt.h"
#include "mgmt/RIS/PythonObjects.h"
#include "mgmt/RIS/StorageSystemManager.h"
#include "support/DebugLogRecorder.h"

namespace {

namespace python = boost::python;

/// A library whose four controller lists answer with their second success code. The last controller is
/// incomplete.
python::object storageLibrary() {
    return pythonObject(R"(
information = dict(model='C1', firmware_version='5.0', health='OK', state='Enabled', serial_number='S1',
    manufacturer='M', part_number='P', product_part_number='PP', location_ordinal_value=0, durable_name='W',
    total_cache_size=4096, cache_state='Enabled', cache_health='OK', max_lanes=16, lanes_in_use=None,
    max_pcie_type='Gen4', pcie_type='Gen3')
volume = Object(id='1', name='V', state='Enabled', health='OK', block_size_bytes=512, capacity_bytes=1 << 40,
    raid_type='RAID1', strip_size_bytes=4096, write_cache_state='On')
def drive(media, speed):
    return Object(name='D', health='OK', state='Enabled', model='M', block_size_bytes=512, capacity_bytes=5,
        negotiated_speed_gbs=12, serial_number='S', revision='R', protocol='SAS', service_label='L',
        predicated_media_life_left_percent=97, failure_predicted=True, encryption_ability='None',
        encryption_status='Off', media_type=media, spindle_speed=speed, status_indicator='OK', indicator_led='Off')
drives = [drive('HDD', 7200), drive('HDD', -1.0), drive('SSD', 7200)]
port = Object(name='P', health='OK', health_rollup='OK', state='Enabled', port_id='1', port_type='SAS',
    port_protocol='SAS', location_type='Slot', service_label='L', location_ordinal_value=1, width=4,
    active_width=2, max_speed_gbs=22.5, current_speed_gbs=12.0)
function = Object(bus_number=300, device_number=0, function_number=1, vendor_id=4096, device_id=70000,
    sub_vendor_id=1, subsystem_id=2, class_code=1, sub_class_code=4, device_location='Slot 3')
def raid(cache):
    return Object(id='DE00', health_rollup='OK', health='Warning', state='Starting',
        controller_info=Object(persistent_cache_size=cache, **information), logical_volumes=[volume],
        pci_resource=function, physical_drives=drives, ports=[port])
incomplete = Object(id='DE01', health_rollup='OK', health='OK', state='OK', controller_info=None)
library = Object(storage=Object(
    get_rde_ferrox_controller_list=method(answer([raid(0), raid(None), incomplete], 36)),
    get_rde_megaraid_controller_list=method(answer([raid(2048)], 37)),
    get_rde_boot_controller_list=method(answer([raid(2048), incomplete], 31)),
    get_boot_controller_list=method(answer(
        [Object(logical_volume=volume, physical_drives=drives, **information), incomplete], 31))))
)");
}

DeviceInventoryList inventoryWith(const std::vector<std::string>& locations) {
    DeviceInventoryList inventory;
    for (const std::string& location : locations) {
        inventory.emplace_back();
        inventory.back().location = location;
        inventory.back().productVersion = "version " + std::to_string(inventory.size());
    }
    return inventory;
}

TEST(StorageControllersTest, FerroxControllersWithEverythingConnected) {
    FerroxControllerList controllers(1);
    const EventStatus status =
        StorageSystemManager(storageLibrary())
            .getFerroxControllerList(inventoryWith({"Slot 1", "Slot 3", "Slot 3"}), controllers);
    EXPECT_TRUE(status.hasEventWithKeyOf(Evt::risInterfaceExceptionN));
    ASSERT_EQ(controllers.size(), 3u) << "The one before the call, and two complete ones";
    const FerroxController& first = controllers[1];
    EXPECT_EQ(first.id + first.health + first.storage_health + first.state + first.storage_state,
              "DE00OKWarningEnabledStarting");
    EXPECT_EQ(first.product_version, "version 2");
    EXPECT_EQ(first.location_ordinal_value + first.controller_cache.total_cache_size, "04096");
    EXPECT_FALSE(first.has_persistent_cache);
    EXPECT_TRUE(controllers[2].has_persistent_cache);
    const PciInfo& pci = first.pci_info;
    EXPECT_EQ(pci.bus_number + pci.vendor_id + pci.device_id + pci.class_code, "0x2C0x10000x11701");
    EXPECT_EQ(pci.max_lanes + pci.lanes_in_use + pci.pcie_type, "x16Gen3");
    ASSERT_EQ(first.logical_volumes.size(), 1u);
    EXPECT_EQ(first.logical_volumes[0].capacity_bytes, 1ul << 40);
    EXPECT_EQ(first.logical_volumes[0].write_cache_state, "On");
    ASSERT_EQ(first.physical_drives.size(), 3u);
    EXPECT_EQ(first.physical_drives[0].negotiated_speed_gbs, "12.0 Gbps");
    EXPECT_EQ(first.physical_drives[0].spindle_speed, "7k RPM");
    EXPECT_EQ(first.physical_drives[1].spindle_speed + first.physical_drives[2].spindle_speed, "");
    ASSERT_EQ(first.ports.size(), 1u);
    EXPECT_EQ(first.ports[0].active_width, 2);
    EXPECT_EQ(first.ports[0].max_speed_gbs + first.ports[0].current_speed_gbs, "22.512");
}

TEST(StorageControllersTest, MegaRaidPortsHaveNoActiveWidth) {
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    MegaRaidControllerList controllers;
    const EventStatus status = StorageSystemManager(storageLibrary())
                                   .getMegaRaidControllerList(inventoryWith({"slot 3"}), controllers);
    EXPECT_EQ(status.getEventCount(), 0u);
    const std::string signature =
        "EventStatus StorageSystemManager::getMegaRaidControllerList(DeviceInventoryList, "
        "MegaRaidControllerList&)";
    EXPECT_EQ(log.take(), signature + " statusCode = 37\n" + signature +
                              " RIS call successful for get_megaraid_controller_list \n"
                              " Persistent Cache Size: 2048\n"
                              "Location: Slot 3 inventoryLocationslot 3\n"
                              "Spindle Speed: 7k RPM\n");
    ASSERT_EQ(controllers.size(), 1u);
    EXPECT_EQ(controllers[0].product_version, "");
    EXPECT_EQ(controllers[0].ports.at(0).width, 4);
    EXPECT_EQ(controllers[0].ports.at(0).active_width, 0);
}

TEST(StorageControllersTest, BootControllersOfBothLists) {
    StorageSystemManager storage(storageLibrary());
    BootControllerList nested, flat;
    EXPECT_TRUE(storage.getRDEBootControllerList({}, nested).hasFailureEvents());
    EXPECT_TRUE(storage.getBootControllerList({}, flat).hasFailureEvents());
    ASSERT_EQ(nested.size(), 1u);
    ASSERT_EQ(flat.size(), 1u);
    EXPECT_EQ(nested[0].storage_health + nested[0].controller_cache.persistent_cache_size, "Warning2048");
    EXPECT_EQ(nested[0].logical_volumes.at(0).name + nested[0].logical_volume.name, "V");
    EXPECT_EQ(flat[0].logical_volume.name + flat[0].storage_health, "V");
    EXPECT_TRUE(flat[0].logical_volumes.empty());
    EXPECT_EQ(nested[0].physical_drives.at(0).negotiated_speed_gbs, "12.0 Gbps");
    EXPECT_EQ(flat[0].physical_drives.at(0).negotiated_speed_gbs, "12 Gbps");
    EXPECT_EQ(flat[0].physical_drives.at(0).indicator_led + nested[0].physical_drives.at(0).indicator_led,
              "Off");
    EXPECT_EQ(flat[0].pci_info.max_lanes + nested[0].model, "x16C1");
}

}  // namespace
