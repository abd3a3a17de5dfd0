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
    Outcome(const EventStatus& status) : status(status), succeeded(!status.hasFailureEvents()) {}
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

/// How an operation that returns events ends.
enum Ending { QUIET, REFUSED, PYTHON_ERROR, RANGE_ERROR, OTHERWISE };

Ending endingOf(const EventStatus& status) {
    if (status.getEventCount() == 0) return QUIET;
    if (status.getEventCount() > 1) return OTHERWISE;
    if (status.hasEventWithKeyOf(Evt::risInterfaceException)) return REFUSED;
    if (status.hasEventWithKeyOf(Evt::risInterfaceExceptionN)) return PYTHON_ERROR;
    return status.hasEventWithKeyOf(Evt::operationException) ? RANGE_ERROR : OTHERWISE;
}

/// What the endings below belong to. An Entry has every attribute, all of one value.
const char* const ANSWERS[] = {
    "answer(None, 5)",         "answer(5)", "answer([Object()])", "answer([Entry(1 << 40)])",
    "answer([Entry('text')])",
};

const struct EventOperation {
    Operation operation;
    Ending endings[std::size(ANSWERS)];
} EVENT_OPERATIONS[] = {
    // Refused, no list, a missing attribute, a number out of range, a text for a number.
    {reader("getTemperatureSensors", &System::getTemperatureSensors),
     {QUIET, QUIET, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getFanSensorDeviceRecords", &System::getFanSensorDeviceRecords),
     {REFUSED, REFUSED, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getDeviceCollection", &System::getDeviceCollection), {QUIET, QUIET, PYTHON_ERROR, QUIET, QUIET}},
    {reader("getFirmwareList", &System::getFirmwareList), {QUIET, QUIET, PYTHON_ERROR, QUIET, QUIET}},
    {reader("getUsbPortList", &System::getUsbPortList), {QUIET, QUIET, PYTHON_ERROR, QUIET, QUIET}},
    {reader("detectExpander", &System::detectExpander), {QUIET, QUIET, PYTHON_ERROR, QUIET, QUIET}},
    {reader("getFansRotorCount", &System::getFansRotorCount),
     {QUIET, QUIET, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getNVMeBackplanePicList", &System::getNVMeBackplanePicList),
     {QUIET, QUIET, PYTHON_ERROR, QUIET, QUIET}},
    {reader("getPowerSupplies", &PowerSystemManager::getPowerSupplies),
     {QUIET, QUIET, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getSpdBytesList", &Memory::getSpdBytesList), {QUIET, QUIET, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getDimmSpdVector", &Memory::getDimmSpdVector),
     {QUIET, QUIET, PYTHON_ERROR, RANGE_ERROR, PYTHON_ERROR}},
    {reader("getBatteryModuleList", &StorageSystemManager::getBatteryModuleList),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getBootControllerList", &StorageSystemManager::getBootControllerList),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getFerroxControllerList", &StorageSystemManager::getFerroxControllerList),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getMegaRaidControllerList", &StorageSystemManager::getMegaRaidControllerList),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getRDEBootControllerList", &StorageSystemManager::getRDEBootControllerList),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getOMBERLog_RIS", &LogTavo_Manager::getOMBERLog_RIS),
     {REFUSED, REFUSED, PYTHON_ERROR, RANGE_ERROR, QUIET}},
    {reader("getNetworkAdapterList", &NetworkTavo_Manager::getNetworkAdapterList),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, RANGE_ERROR, QUIET}},

    // Their payload is no list, but an object, a text or of no interest.
    {reader("getHealthStatus", &System::getHealthStatus),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR}},
    {reader("getHealthLedState", &Diagnostics::getHealthLedState),
     {QUIET, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR}},
    {reader("getAllBIOS_Settings", &ROM_Manager::getAllBIOS_Settings),
     {PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR}},
    {reader("getInnovationEngineVersion", &System::getInnovationEngineVersion),
     {QUIET, QUIET, QUIET, QUIET, QUIET}},
    {reader("getIntrusionSensor", &System::getIntrusionSensor), {QUIET, QUIET, QUIET, QUIET, QUIET}},
    {reader("getActiveAmpMode", &Memory::getActiveAmpMode), {QUIET, QUIET, QUIET, QUIET, QUIET}},
    {reader("getMAC_Address", &NetworkTavo_Manager::getMAC_Address),
     {REFUSED, PYTHON_ERROR, PYTHON_ERROR, QUIET, QUIET}},
    {reader("getDNS_Name", &NetworkTavo_Manager::getDNS_Name),
     {REFUSED, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR}},
    {reader("getIPv6_Address", &NetworkTavo_Manager::getIPv6_Address),
     {REFUSED, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR}},
    {order("deleteAllVolume", &StorageSystemManager::deleteAllVolumeForStorageController, "1"),
     {REFUSED, QUIET, QUIET, QUIET, QUIET}},
    {{"createVolume",
      [](const python::object& parent) -> Outcome {
          std::string reply;
          return StorageSystemManager(parent).createVolumeForStorageController("1", reply);
      }},
     {REFUSED, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR, PYTHON_ERROR}},
};

/// They answer no events: false, or an empty text.
const struct FlagOperation {
    Operation operation;
    const char* wrongPayload = nullptr;  // none where any will do
} FLAG_OPERATIONS[] = {
    {question("getUuid", &System::getUuid)},
    {question("getReadSpdBytesEnabled", &System::getReadSpdBytesEnabled), "'text'"},
    {order("setReadSpdBytesEnabled", &System::setReadSpdBytesEnabled, true)},
    {reader("getPowerCap", &PowerSystemManager::getPowerCap), "1 << 40"},
    {order("setPowerCap", &PowerSystemManager::setPowerCap, 300)},
    {reader("getPowerRegulatorMode", &PowerSystemManager::getPowerRegulatorMode), "5"},
    {order("setPowerRegulatorMode", &PowerSystemManager::setPowerRegulatorMode, "Max")},
    {reader("getSystemMaintenanceSwitches", &PowerSystemManager::getSystemMaintenanceSwitches), "[]"},
    {reader("getUIDState", &LedSystemManager::getUIDState), "5"},
    {question("setUID_ON", &LedSystemManager::setUID_ON)},
    {question("setUID_OFF", &LedSystemManager::setUID_OFF)},
    {order("setHealthLedState", &Diagnostics::setHealthLedState, "Normal")},
    {question("isAmpModeSupported", &Memory::isAmpModeSupported)},
    {question("isAdvancedEccSupported", &Memory::isAdvancedEccSupported), "Object()"},
    {question("isLockStepSupported", &Memory::isLockStepSupported), "Object()"},
    {question("isIntraSocketMirroringSupported", &Memory::isIntraSocketMirroringSupported), "Object()"},
    {question("isRaidXorSupported", &Memory::isRaidXorSupported), "Object()"},
    {question("isOnlineSpareRankSupported", &Memory::isOnlineSpareRankSupported), "Object()"},
    {question("clearOmberLog_Ris", &LogTavo_Manager::clearOmberLog_Ris)},
    {question("clearTAVO_EventLog", &LogTavo_Manager::clearTAVO_EventLog)},
    {order("addOmberMaintenanceNote", &LogTavo_Manager::addOmberMaintenanceNote, "note")},
    {portReader("getPortFirmwareVersion", &NetworkTavo_Manager::getPortFirmwareVersion, "a"), "5"},
    {portReader("getPortSerialNumber", &NetworkTavo_Manager::getPortSerialNumber, "a"), "5"},
    {portReader("getPortPartNumber", &NetworkTavo_Manager::getPortPartNumber, "a"), "5"},
    {portReader("getNetworkProductName", &NetworkTavo_Manager::getNetworkProductName, "a"), "5"},
    {portReader("getSlotNumberFirmwareVersion", &NetworkTavo_Manager::getSlotNumberFirmwareVersion, 1), "5"},
    {reader("getTavoFirmwareVersion", &Tavo_Manager::getTavoFirmwareVersion), "None"},
    {{"getTavoSelfTestResults",
      [](const python::object& parent) -> Outcome {
          bool passed = false;
          std::vector<std::string> failures;
          return Tavo_Manager(parent).getTavoSelfTestResults(passed, failures);
      }},
     "'text'"},
};

/// Every resource and every method of it exists, and gives the same answer.
python::object libraryThatAnswers(const std::string& answer) {
    return pythonObject((R"(
class Entry:
    def __init__(self, value):
        self.value = value
    def __getattr__(self, name):
        if name.startswith('get_'):
            return method(answer(self.value))
        if name in ('controller_info', 'pci_resource', 'logical_volume', 'pci_device_info'):
            return self
        if name in ('logical_volumes', 'physical_drives', 'ports', 'network_ports'):
            return [self]
        return [self.value] if name == 'spd_bytes' else self.value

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
    std::vector<Operation> all;
    for (const EventOperation& row : EVENT_OPERATIONS) all.push_back(row.operation);
    for (const FlagOperation& row : FLAG_OPERATIONS) all.push_back(row.operation);
    return all;
}

TEST(WrongAnswersTest, EachOperationEndsInItsOwnWay) {
    for (std::size_t i = 0; i < std::size(ANSWERS); ++i) {
        const python::object library = libraryThatAnswers(ANSWERS[i]);
        for (const auto& [operation, endings] : EVENT_OPERATIONS)
            EXPECT_EQ(endingOf(operation.run(library).status), endings[i]) << operation.name << ANSWERS[i];
    }
    for (const auto& [operation, wrongPayload] : FLAG_OPERATIONS) {
        EXPECT_FALSE(operation.run(libraryThatAnswers("answer(None, 5)")).succeeded) << operation.name;
        if (!wrongPayload) continue;
        const python::object library = libraryThatAnswers(std::string("answer(") + wrongPayload + ")");
        EXPECT_FALSE(operation.run(library).succeeded) << operation.name << " " << wrongPayload;
    }
}

TEST(WrongAnswersTest, ErrorsOfTheLibraryBecomeEvents) {
    for (const char* answer :
         {"None", "[]", "[5]", "ValueError('why')", "SystemExit(3)", "KeyboardInterrupt()"}) {
        SCOPED_TRACE(answer);
        const python::object library = libraryThatAnswers(answer);
        for (const EventOperation& row : EVENT_OPERATIONS)
            EXPECT_EQ(endingOf(row.operation.run(library).status), PYTHON_ERROR) << row.operation.name;
        for (const FlagOperation& row : FLAG_OPERATIONS)
            EXPECT_FALSE(row.operation.run(library).succeeded) << row.operation.name;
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
    for (const Operation& operation : allOperations())
        EXPECT_FALSE(operation.run(library).succeeded) << operation.name;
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
