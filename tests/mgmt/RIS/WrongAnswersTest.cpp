// Whatever the management library answers, an operation ends in its own way and the process lives.
#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/OperationGuard.h"
#include "mgmt/RIS/Diagnostics.h"
#include "mgmt/RIS/LedSystemManager.h"
#include "mgmt/RIS/LogTavo_Manager.h"
#include "mgmt/RIS/Memory.h"
#include "mgmt/RIS/NetworkTavo_Manager.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/PythonObjects.h"
#include "mgmt/RIS/ROM_Manager.h"
#include "mgmt/RIS/StorageSystemManager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/RIS/Tavo_Manager.h"

namespace {

namespace python = boost::python;

/// What an operation reports: events, a flag, or a text that is empty when nothing was read.
struct Outcome {
    Outcome(const EventStatus& status) : status(status) {}
    Outcome(bool succeeded) : succeeded(succeeded) {}
    Outcome(const std::string& text) : succeeded(!text.empty()) {}
    EventStatus status;
    bool succeeded = false;
};

struct Operation {
    const char* name;
    boost::function<Outcome(const python::object& parent)> run;
};

/// Reads into an output of its own.
template <typename Resource, typename Result, typename Output>
Operation reader(const char* name, Result (Resource::*operation)(Output&)) {
    return {name, [operation](const python::object& parent) -> Outcome {
                Output output = Output();
                return (Resource(parent).*operation)(output);
            }};
}

template <typename Resource, typename Output>
Operation reader(const char* name, EventStatus (Resource::*operation)(DeviceInventoryList, Output&)) {
    return {name, [operation](const python::object& parent) -> Outcome {
                Output output;
                return (Resource(parent).*operation)({}, output);
            }};
}

template <typename Resource, typename Result>
Operation question(const char* name, Result (Resource::*operation)()) {
    return {name,
            [operation](const python::object& parent) -> Outcome { return (Resource(parent).*operation)(); }};
}

template <typename Resource, typename Result, typename Argument, typename Value>
Operation order(const char* name, Result (Resource::*operation)(Argument), Value value) {
    return {name,
            [=](const python::object& parent) -> Outcome { return (Resource(parent).*operation)(value); }};
}

template <typename Argument, typename Value>
Operation portReader(const char* name, bool (NetworkTavo_Manager::*operation)(Argument, std::string&),
                     Value value) {
    return {name, [=](const python::object& parent) -> Outcome {
                std::string text;
                return (NetworkTavo_Manager(parent).*operation)(value, text);
            }};
}

/// Their refusals are failures: somebody has a second road, or acts on disks.
const std::vector<Operation> STRICT_OPERATIONS = {
    reader("getFanSensorDeviceRecords", &System::getFanSensorDeviceRecords),
    reader("getOMBERLog_RIS", &LogTavo_Manager::getOMBERLog_RIS),
    reader("getMAC_Address", &NetworkTavo_Manager::getMAC_Address),
    reader("getDNS_Name", &NetworkTavo_Manager::getDNS_Name),
    reader("getIPv6_Address", &NetworkTavo_Manager::getIPv6_Address),
    order("deleteAllVolume", &StorageSystemManager::deleteAllVolumeForStorageController, "1"),
    {"createVolume",
     [](const python::object& parent) -> Outcome {
         std::string reply;
         return StorageSystemManager(parent).createVolumeForStorageController("1", reply);
     }},
};

const std::vector<Operation> QUIET_OPERATIONS = {
    reader("getTemperatureSensors", &System::getTemperatureSensors),
    reader("getDeviceCollection", &System::getDeviceCollection),
    reader("getInnovationEngineVersion", &System::getInnovationEngineVersion),
    reader("getFirmwareList", &System::getFirmwareList),
    reader("getHealthStatus", &System::getHealthStatus),
    reader("getUsbPortList", &System::getUsbPortList),
    reader("detectExpander", &System::detectExpander),
    reader("getIntrusionSensor", &System::getIntrusionSensor),
    reader("getFansRotorCount", &System::getFansRotorCount),
    reader("getNVMeBackplanePicList", &System::getNVMeBackplanePicList),
    reader("getPowerSupplies", &PowerSystemManager::getPowerSupplies),
    reader("getHealthLedState", &Diagnostics::getHealthLedState),
    reader("getActiveAmpMode", &Memory::getActiveAmpMode),
    reader("getSpdBytesList", &Memory::getSpdBytesList),
    reader("getDimmSpdVector", &Memory::getDimmSpdVector),
    reader("getBatteryModuleList", &StorageSystemManager::getBatteryModuleList),
    reader("getBootControllerList", &StorageSystemManager::getBootControllerList),
    reader("getFerroxControllerList", &StorageSystemManager::getFerroxControllerList),
    reader("getMegaRaidControllerList", &StorageSystemManager::getMegaRaidControllerList),
    reader("getRDEBootControllerList", &StorageSystemManager::getRDEBootControllerList),
    reader("getNetworkAdapterList", &NetworkTavo_Manager::getNetworkAdapterList),
};

/// They answer no events: false, or an empty text.
const std::vector<Operation> FLAG_OPERATIONS = {
    question("getUuid", &System::getUuid),
    question("getReadSpdBytesEnabled", &System::getReadSpdBytesEnabled),
    order("setReadSpdBytesEnabled", &System::setReadSpdBytesEnabled, true),
    reader("getPowerCap", &PowerSystemManager::getPowerCap),
    order("setPowerCap", &PowerSystemManager::setPowerCap, 300),
    reader("getPowerRegulatorMode", &PowerSystemManager::getPowerRegulatorMode),
    order("setPowerRegulatorMode", &PowerSystemManager::setPowerRegulatorMode, "Max"),
    reader("getSystemMaintenanceSwitches", &PowerSystemManager::getSystemMaintenanceSwitches),
    reader("getUIDState", &LedSystemManager::getUIDState),
    question("setUID_ON", &LedSystemManager::setUID_ON),
    order("setHealthLedState", &Diagnostics::setHealthLedState, "Normal"),
    question("isAmpModeSupported", &Memory::isAmpModeSupported),
    question("isAdvancedEccSupported", &Memory::isAdvancedEccSupported),
    question("clearOmberLog_Ris", &LogTavo_Manager::clearOmberLog_Ris),
    question("clearTAVO_EventLog", &LogTavo_Manager::clearTAVO_EventLog),
    order("addOmberMaintenanceNote", &LogTavo_Manager::addOmberMaintenanceNote, "note"),
    portReader("getPortFirmwareVersion", &NetworkTavo_Manager::getPortFirmwareVersion, "a"),
    portReader("getNetworkProductName", &NetworkTavo_Manager::getNetworkProductName, "a"),
    portReader("getSlotNumberFirmwareVersion", &NetworkTavo_Manager::getSlotNumberFirmwareVersion, 1),
    reader("getTavoFirmwareVersion", &Tavo_Manager::getTavoFirmwareVersion),
    {"getTavoSelfTestResults",
     [](const python::object& parent) -> Outcome {
         bool passed = false;
         std::vector<std::string> failures;
         return Tavo_Manager(parent).getTavoSelfTestResults(passed, failures);
     }},
};

/// Every resource and every method of it exists, and gives the same answer.
python::object libraryThatAnswers(const std::string& answer) {
    return pythonObject((R"(
class Resource:
    def __getattr__(self, name):
        return method()" +
                         answer + R"()
resource = Resource()
library = Object(system=resource, tavo=resource, rom=resource, power=resource, led=resource,
                 diagnostics=resource, memory=resource, storage=resource, log=resource, network=resource)
)")
                            .c_str());
}

std::vector<Operation> allOperations() {
    std::vector<Operation> all = STRICT_OPERATIONS;
    all.insert(all.end(), QUIET_OPERATIONS.begin(), QUIET_OPERATIONS.end());
    all.insert(all.end(), FLAG_OPERATIONS.begin(), FLAG_OPERATIONS.end());
    return all;
}

TEST(WrongAnswersTest, ARefusalIsAFailureWhereItMatters) {
    const python::object library = libraryThatAnswers("answer(None, 5)");
    for (const Operation& operation : STRICT_OPERATIONS)
        EXPECT_TRUE(operation.run(library).status.hasEventWithKeyOf(Evt::risInterfaceException))
            << operation.name;
    for (const Operation& operation : QUIET_OPERATIONS)
        EXPECT_EQ(operation.run(library).status.getEventCount(), 0u) << operation.name;
    for (const Operation& operation : FLAG_OPERATIONS)
        EXPECT_FALSE(operation.run(library).succeeded) << operation.name;
}

TEST(WrongAnswersTest, ErrorsOfTheLibraryBecomeEvents) {
    for (const char* answer :
         {"None", "[]", "[5]", "ValueError('why')", "SystemExit(3)", "KeyboardInterrupt()"}) {
        SCOPED_TRACE(answer);
        const python::object library = libraryThatAnswers(answer);
        for (const Operation& operation : STRICT_OPERATIONS)
            EXPECT_TRUE(operation.run(library).status.hasEventWithKeyOf(Evt::risInterfaceExceptionN))
                << operation.name;
        for (const Operation& operation : QUIET_OPERATIONS)
            EXPECT_TRUE(operation.run(library).status.hasEventWithKeyOf(Evt::risInterfaceExceptionN))
                << operation.name;
        for (const Operation& operation : FLAG_OPERATIONS)
            EXPECT_FALSE(operation.run(library).succeeded) << operation.name;
        EXPECT_FALSE(PyErr_Occurred());
    }
}

TEST(WrongAnswersTest, PayloadsOfAnyKindLeaveTheProcessAlive) {
    for (const char* payload : {"None", "5", "'text'", "1 << 70", "(1, 2)", "[None]", "[5, 'text']", "{}"}) {
        const python::object library = libraryThatAnswers(std::string("answer(") + payload + ")");
        for (const Operation& operation : allOperations())
            EXPECT_NO_THROW(operation.run(library)) << operation.name << " " << payload;
        EXPECT_FALSE(PyErr_Occurred());
    }
}

TEST(WrongAnswersTest, AResourceThatIsMissingFailsInEachOperation) {
    const python::object library = pythonObject("library = Object()");
    for (const Operation& operation : allOperations()) {
        const Outcome outcome = operation.run(library);
        EXPECT_FALSE(outcome.succeeded) << operation.name;
    }
    EXPECT_TRUE(StorageSystemManager(library).deleteAllVolumeForStorageController("1").hasFailureEvents());
}

TEST(WrongAnswersTest, TheThreeTextsOfTheServerLetAnErrorWithoutAnAnswerOut) {
    const python::object library = libraryThatAnswers("ValueError('why')");
    const EventStatus status = guardOperation("f()", [&](EventStatus&) { System(library).getServerModel(); });
    EXPECT_TRUE(status.hasEventWithKeyOf(Evt::risInterfaceExceptionN));
    EXPECT_EQ(System(libraryThatAnswers("answer('R5', 1)")).getServerModel(), "");
    EXPECT_EQ(System(libraryThatAnswers("answer('R5')")).getServerModel(), "R5");
    EXPECT_EQ(System(libraryThatAnswers("answer(None)")).getServerModel(), "");
}

TEST(WrongAnswersTest, NoOrderForVolumesGoesOutWithoutAController) {
    const python::object library = pythonObject(R"(
calls = []
storage = Object(delete_all_volumes_for_controller_id=lambda id: calls.append(id) or answer(None, 40),
                 do_volume_creation=lambda id: calls.append(id) or answer('made'))
library = Object(storage=storage, calls=calls))");
    StorageSystemManager storage(library);
    std::string reply;
    EXPECT_TRUE(storage.deleteAllVolumeForStorageController("").hasFailureEvents());
    EXPECT_TRUE(storage.createVolumeForStorageController("", reply).hasFailureEvents());
    EXPECT_EQ(python::len(library.attr("calls")), 0);
    EXPECT_EQ(storage.deleteAllVolumeForStorageController("DE00").getEventCount(), 0u);
    EXPECT_EQ(storage.createVolumeForStorageController("DE00", reply).getEventCount(), 0u);
    EXPECT_EQ(reply, "made");
}

}  // namespace
