// The resources on the library of the simulated management processor.
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "mgmt/RIS/Diagnostics.h"
#include "mgmt/RIS/LedSystemManager.h"
#include "mgmt/RIS/LogTavo_Manager.h"
#include "mgmt/RIS/Memory.h"
#include "mgmt/RIS/NetworkTavo_Manager.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/PythonObjects.h"
#include "mgmt/RIS/RISManager.h"
#include "mgmt/RIS/ROM_Manager.h"
#include "mgmt/RIS/StorageSystemManager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "support/SimulatedLibrary.h"

namespace {

namespace python = boost::python;

// Gives each test a simulated library of its own with an open session. Members are destroyed in
// reverse order, so the resources and the session have to be declared after the library they use:
// the session then ends while the library still exists.
class SimulatedLibraryTest : public testing::Test {
protected:
    /// What a list operation appends to an empty list.
    template <typename Resource, typename List>
    List read(Resource& resource, EventStatus (Resource::*operation)(List&)) {
        // The type of the list follows from the operation passed in. It may also be a text or a
        // map, since nothing but empty() is asked of it.
        List list;
        EXPECT_EQ((resource.*operation)(list).getEventCount(), 0u);
        EXPECT_FALSE(list.empty());
        return list;
    }
    template <typename List>
    List readControllers(EventStatus (StorageSystemManager::*operation)(DeviceInventoryList, List&)) {
        List list;
        // The storage operations take the inventory as input, so it is read from the system first.
        const DeviceInventoryList inventory = read(*system, &System::getDeviceCollection);
        EXPECT_EQ((*system->getStorageSystemManager().*operation)(inventory, list).getEventCount(), 0u);
        EXPECT_EQ(list.size(), 1u);
        // The macros that stop a test can't be used in a function that returns a value. If the
        // list is empty, this makes the access to its first element below valid, and the test
        // fails without crashing.
        list.resize(1);
        EXPECT_FALSE(list[0].physical_drives.empty());
        return list;
    }

    const SimulatedLibrary library;
    // Refers to the state inside the library, so what a test sets here is what the library sees.
    const simulator::State& state = library.state;
    boost::shared_ptr<RISManager> session = library.openSession();
    boost::shared_ptr<System> system = session->getSystem();
    boost::shared_ptr<Tavo_Manager> tavo = session->getTavo();
};

TEST_F(SimulatedLibraryTest, TellsEverythingThatTheResourcesAskFor) {
    EXPECT_NE(system->getServerModel(), "");
    EXPECT_NE(system->getServerName(), "");
    EXPECT_NE(system->getPowerSupplyRedunduncyMode(), "");
    EXPECT_NE(system->getUuid(), "");
    read(*system, &System::getTemperatureSensors);
    read(*system, &System::getFanSensorDeviceRecords);
    read(*system, &System::getInnovationEngineVersion);
    read(*system, &System::getFirmwareList);
    read(*system, &System::getUsbPortList);
    read(*system, &System::detectExpander);
    read(*system, &System::getIntrusionSensor);
    read(*system, &System::getFansRotorCount);
    read(*system, &System::getNVMeBackplanePicList);
    HealthStatus health;
    EXPECT_EQ(system->getHealthStatus(health).getEventCount(), 0u);
    EXPECT_EQ(health.temperatures, "OK");

    PowerSystemManager& power = *system->getPowerSystemManager();
    read(power, &PowerSystemManager::getPowerSupplies);
    // Compared with the simulator's own constant, so the two can't drift apart.
    EXPECT_EQ(power.getPowerPicFirmware(), simulator::USUAL_POWER_PIC_VERSION);
    EXPECT_NE(power.getPowerPicType(), "");
    std::map<std::string, std::string> switches;
    EXPECT_TRUE(power.getSystemMaintenanceSwitches(switches) && !switches.empty());

    Memory& memory = *system->getMemory();
    EXPECT_TRUE(memory.isAdvancedEccSupported());
    EXPECT_FALSE(memory.isLockStepSupported() || memory.isRaidXorSupported());
    read(memory, &Memory::getActiveAmpMode);
    // The bytes of the module have to be there too, not just the module.
    EXPECT_FALSE(read(memory, &Memory::getDimmSpdVector)[0].getSpd().empty());

    read(*system->getStorageSystemManager(), &StorageSystemManager::getBatteryModuleList);
    readControllers(&StorageSystemManager::getBootControllerList);
    readControllers(&StorageSystemManager::getRDEBootControllerList);
    const FerroxController ferrox = readControllers(&StorageSystemManager::getFerroxControllerList)[0];
    EXPECT_NE(ferrox.product_version, "") << "The inventory has it at the same location";
    EXPECT_NE(ferrox.physical_drives[0].spindle_speed, "");

    NetworkTavo_Manager& network = *tavo->getNetworkTavo_Manager();
    read(network, &NetworkTavo_Manager::getMAC_Address);
    read(network, &NetworkTavo_Manager::getDNS_Name);
    read(network, &NetworkTavo_Manager::getIPv6_Address);
    const NetworkAdapter adapter = read(network, &NetworkTavo_Manager::getNetworkAdapterList)[0];
    std::string version;
    // Uses an address that the library itself listed, that of the second port, so the query has to
    // find the adapter by any of its ports and give the same firmware as the list.
    EXPECT_TRUE(network.getPortFirmwareVersion(adapter.network_ports.at(1).mac_addresses.at(0), version));
    EXPECT_EQ(version, adapter.firmware);
    EXPECT_TRUE(network.getSlotNumberFirmwareVersion(1, version));
    // A slot that doesn't exist gives false.
    EXPECT_FALSE(network.getSlotNumberFirmwareVersion(99, version));

    EXPECT_TRUE(tavo->getTavoFirmwareVersion(version));
    EXPECT_EQ(version, "2.78 Jan 15 2026");
    read(*session->getROM_Manager(), &ROM_Manager::getAllBIOS_Settings);
}

TEST_F(SimulatedLibraryTest, WhatIsChangedReadsBack) {
    PowerSystemManager& power = *system->getPowerSystemManager();
    // The setters return whether the library accepted the value; that doesn't mean it is in effect
    // yet.
    EXPECT_TRUE(power.setPowerCap(180));
    EXPECT_TRUE(power.setPowerRegulatorMode("Min"));
    // A mode that doesn't exist is refused, and the Min set before it stays pending, as the check
    // after the commit shows.
    EXPECT_FALSE(power.setPowerRegulatorMode("NoSetting"));
    EXPECT_TRUE(system->getLedSystemManager()->setUID_ON());
    EXPECT_TRUE(system->getDiagnostics()->setHealthLedState("Caution"));
    EXPECT_TRUE(system->setReadSpdBytesEnabled(false));
    // Looks at the simulator and not at the resource, to see what has really reached the
    // management processor.
    EXPECT_FALSE(isCapped(state)) << "Nothing is committed yet";

    // One commit carries out the changes of all the resources above.
    EXPECT_TRUE(session->commitAllData());
    UINT32 watts = 0;
    EXPECT_TRUE(power.getPowerCap(watts));
    EXPECT_EQ(watts, 180u);
    EXPECT_TRUE(isCapped(state));
    std::string text;
    EXPECT_TRUE(power.getPowerRegulatorMode(text));
    EXPECT_EQ(text, "Min");
    EXPECT_TRUE(system->getLedSystemManager()->getUIDState(text));
    // The state is read back as Lit, not as On.
    EXPECT_EQ(text, "Lit");
    system->getDiagnostics()->getHealthLedState(text);
    EXPECT_EQ(text, "Caution");
    EXPECT_FALSE(system->getReadSpdBytesEnabled());
}

TEST_F(SimulatedLibraryTest, ActionsTakeEffectAtOnce) {
    StorageSystemManager& storage = *system->getStorageSystemManager();
    const auto readController = [&] {
        // Reads the controller anew each time, since a record read earlier doesn't show later
        // changes.
        return readControllers(&StorageSystemManager::getMegaRaidControllerList)[0];
    };
    const std::string id = readController().id;
    std::string reply;
    EXPECT_EQ(storage.createVolumeForStorageController(id, reply).getEventCount(), 0u);
    // The controller had one volume before, so there are now two.
    EXPECT_EQ(readController().logical_volumes.size(), 2u);
    // The second round deletes from a controller that has no volumes left, which must not give an
    // event either.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(storage.deleteAllVolumeForStorageController(id).getEventCount(), 0u);
    EXPECT_EQ(readController().logical_volumes.size(), 0u);

    LogTavo_Manager& log = *tavo->getLogTavo_Manager();
    // Empties the log first, so that the note added next is its one entry.
    EXPECT_TRUE(log.clearOmberLog_Ris());
    EXPECT_TRUE(log.addOmberMaintenanceNote("Fan 2|replaced\n"));
    const Tavo::Events events = read(log, &LogTavo_Manager::getOMBERLog_RIS);
    ASSERT_EQ(events.size(), 1u);
    // The bar in the note is replaced by a slash and the line break at its end is dropped.
    EXPECT_EQ(events[0].description, "Fan 2/replaced");
    EXPECT_EQ(events[0].className, "Maintenance");
    EXPECT_NE(events[0].initialUpdate, "");
}

TEST_F(SimulatedLibraryTest, FailsOnRequest) {
    state.set("selfTestErrors", 2);
    bool passed = true;
    std::vector<std::string> failures;
    // The results could be read, so this is true although a test has failed.
    EXPECT_TRUE(tavo->getTavoSelfTestResults(passed, failures));
    EXPECT_EQ(failures, std::vector<std::string>{"Tavo Self-Test Memory failed with Status: Degraded"});

    UINT32 watts = 0;
    // Three ways for a call to fail: an answer with an error code, a Python exception and an
    // attempt to exit. Each has to end in false, with the process still running.
    for (const char* const fault : {"refused", "raised", "exited"}) {
        SCOPED_TRACE(fault);
        // The fault is used up by the first call, so the second one succeeds.
        state.set(std::string(fault) + ".get_limit_in_watts", 1);
        EXPECT_FALSE(system->getPowerSystemManager()->getPowerCap(watts));
        EXPECT_TRUE(system->getPowerSystemManager()->getPowerCap(watts));
    }
    for (const char* const fault : {"refused.login", "raised.login"}) {
        SCOPED_TRACE(fault);
        // Set before the manager is made, because its constructor logs in; the session of the
        // fixture is open already and isn't touched by it.
        state.set(fault, 1);
        RISManager unopened(false, true, boost::make_shared<FakeInterprocessOperations>());
        // The constructor itself doesn't throw. The failed login comes out when a resource is
        // asked for.
        EXPECT_THROW(unopened.getSystem(), err::SoftwareAssertionError);
    }
}

}  // namespace
