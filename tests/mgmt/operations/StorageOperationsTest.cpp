// Single storage controllers and expansion cards, as the simulated management processor describes them.
#include <gtest/gtest.h>

#include "events/Evt.h"
#include "mgmt/RIS/RISManager.h"
#include "support/SimulatedLibrary.h"

namespace {

class StorageOperationsTest : public testing::Test {
protected:
    SimulatedLibrary library;
    Tavo::Tavo_Operations tavo{nullptr, nullptr, nullptr, library.openSession(),
                               nullptr, nullptr, nullptr, false};
};

TEST_F(StorageOperationsTest, AControllerIsFoundByVendorAndSerialNumber) {
    struct Case {
        const char* name;
        EventStatus (Tavo::Tavo_Operations::*operation)(std::string&, std::string&, std::string&);
        const char* ferrox;
        const char* boot;  // "kept" where boot controllers aren't searched
    };
    const Case cases[] = {
        {"Health", &Tavo::Tavo_Operations::getStatusHealthBySerialNumber, "OK", "OK"},
        {"CacheHealth", &Tavo::Tavo_Operations::getCacheStatusHealthBySerialNumber, "OK", "OK"},
        {"CacheState", &Tavo::Tavo_Operations::getCacheStatusStateBySerialNumber, "Enabled", "kept"},
        {"Identifier", &Tavo::Tavo_Operations::fetchControllerId, "storage-2", "kept"},
    };
    FerroxControllerList ferrox;
    BootControllerList boot;
    EXPECT_EQ(tavo.getFerroxControllerList(ferrox).getEventCount(), 0u);
    EXPECT_EQ(tavo.getRDEBootControllerList(boot).getEventCount(), 0u);
    ASSERT_FALSE(ferrox.empty() || boot.empty());
    for (const Case& row : cases) {
        const auto ask = [&](std::string serialNumber, std::string vendor) {
            std::string output = "kept";
            EXPECT_EQ((tavo.*row.operation)(serialNumber, vendor, output).getEventCount(), 0u) << row.name;
            return output;
        };
        EXPECT_EQ(ask(ferrox[0].serial_number, "Microchip"), row.ferrox) << row.name;
        EXPECT_EQ(ask(ferrox[0].serial_number, "Broadcom"), "kept") << row.name;
        EXPECT_EQ(ask(ferrox[0].serial_number, "microchip"), "kept") << row.name;
        EXPECT_EQ(ask(boot[0].serial_number, "Marvell"), row.boot) << row.name;
    }
}

TEST_F(StorageOperationsTest, VolumesAreCreatedAndDeletedOnTheControllerFound) {
    FerroxControllerList controllers;
    tavo.getFerroxControllerList(controllers);
    ASSERT_FALSE(controllers.empty());
    std::string serialNumber = controllers[0].serial_number, vendor = "Microchip", id, result = "kept";
    const auto countVolumes = [&] {
        FerroxControllerList now;
        tavo.getFerroxControllerList(now);
        return now.at(0).logical_volumes.size();
    };
    const std::size_t before = countVolumes();
    EXPECT_EQ(tavo.createVolumeForController(serialNumber, id, vendor, result).getEventCount(), 0u);
    EXPECT_EQ(id, controllers[0].id);
    EXPECT_NE(result, "kept");
    EXPECT_EQ(countVolumes(), before + 1);
    EXPECT_EQ(tavo.deleteAllVolumeForController(serialNumber, vendor).getEventCount(), 0u);
    EXPECT_EQ(countVolumes(), before + 1) << "The serial number is no identifier";
    EXPECT_EQ(tavo.deleteAllVolumeForController(id, vendor).getEventCount(), 0u);
    EXPECT_EQ(countVolumes(), 0u);

    library.state.set("refused.do_volume_creation", 1);
    result = "kept";
    EXPECT_TRUE(tavo.createVolumeForController(serialNumber, id, vendor, result).hasFailureEvents());
    EXPECT_EQ(result, "kept");

    const InterpreterLock lock;
    boost::python::import("lumra.storage").attr("FERROX").attr("serial_number") = "";
    serialNumber.clear();
    EXPECT_TRUE(tavo.createVolumeForController(serialNumber, id, vendor, result).hasFailureEvents());
    EXPECT_EQ(countVolumes(), 0u) << "A controller without a serial number isn't the one that is meant";
    id = "kept";
    EXPECT_TRUE(tavo.fetchControllerId(serialNumber, vendor, id).hasFailureEvents());
    EXPECT_EQ(id, "kept");
}

TEST_F(StorageOperationsTest, AHealthyControllerSaysSo) {
    FerroxControllerList controllers;
    tavo.getFerroxControllerList(controllers);
    ASSERT_FALSE(controllers.empty());
    std::string serialNumber = controllers[0].serial_number, vendor = "Microchip", text;
    bool isGood = false, hasGoodPorts = false;
    std::vector<std::string> problems;
    tavo.getHealthSummaryBySerialNumber(serialNumber, vendor, isGood, problems);
    tavo.getPortsHealthBySerialNumber(serialNumber, vendor, hasGoodPorts, problems);
    EXPECT_TRUE(isGood && hasGoodPorts && problems.empty());
    tavo.getFerroxWWIDBySerialNumber(serialNumber, text);
    EXPECT_EQ(text, controllers[0].durable_name);
    tavo.getWriteCachePostStateByDataId(serialNumber, vendor, controllers[0].logical_volumes.at(0).id, text);
    EXPECT_EQ(text, controllers[0].logical_volumes[0].write_cache_state);
    std::string maxLanes, lanes, maxType, type;
    tavo.getControllerPciExpressLaneWidthAndSpeed(serialNumber, vendor, maxLanes, lanes, maxType, type);
    EXPECT_EQ(maxLanes + lanes + maxType + type,
              controllers[0].pci_info.max_lanes + controllers[0].pci_info.lanes_in_use +
                  controllers[0].pci_info.max_pcie_type + controllers[0].pci_info.pcie_type);
}

TEST_F(StorageOperationsTest, AnUnhealthyControllerSaysWhy) {
    const InterpreterLock lock;
    boost::python::object storage = boost::python::import("lumra.storage");
    storage.attr("FERROX").attr("health") = "Degraded";
    storage.attr("PORTS")[1].attr("health") = "Warning";
    std::string serialNumber = "FX0001", vendor = "Microchip";
    bool isGood = true, hasGoodPorts = true;
    std::vector<std::string> problems;
    EXPECT_EQ(tavo.getHealthSummaryBySerialNumber(serialNumber, vendor, isGood, problems).getEventCount(),
              0u);
    EXPECT_EQ(tavo.getPortsHealthBySerialNumber(serialNumber, vendor, hasGoodPorts, problems).getEventCount(),
              0u);
    EXPECT_FALSE(isGood || hasGoodPorts);
    EXPECT_EQ(problems, (std::vector<std::string>{"Storage Controller Health status: Degraded",
                                                  "Storage Controller State status: Enabled",
                                                  "Storage Controller Port1 Health Status: Warning"}));
}

TEST_F(StorageOperationsTest, ExpansionCardsAreFoundInTheInventory) {
    std::vector<std::string> slots;
    std::string name;
    EXPECT_EQ(tavo.expanderDeviceSlot(slots, name).getEventCount(), 0u);
    EXPECT_EQ(slots, std::vector<std::string>{"5"});
    std::map<std::string, UINT8> usage = {{"PCI-E Slot 5", 3}, {"PCI-E Slot 1", 3}};
    tavo.getNonSystemSlot(usage);
    EXPECT_EQ(usage,
              (std::map<std::string, UINT8>{{"PCI-E Slot 1", 3}, {"PCI-E Slot 5", 4}, {"PCI-E Slot 7", 4}}));
    DeviceInventoryList retimers, adapters;
    tavo.findRetimers(retimers);
    tavo.getFibreChannelAdapters(adapters);
    EXPECT_EQ(retimers.size(), 2u);
    EXPECT_EQ(adapters.size(), 1u);
    powercooling::AuxiliaryPLUNA_CardRecord card;
    tavo.getAuxiliaryPLUNACard(card);
    EXPECT_EQ(card.serial_number, "MC0001");

    library.state.set("raised.get_expander_device", 1);
    EXPECT_TRUE(tavo.getNonSystemSlot(usage).hasFailureEvents());
}

}  // namespace
