/*
 * Builds the managers for the server's parts and answers single questions about the server, such
 * as its name, its UUID or the state of its intrusion sensor. The constructor gives one library
 * object to all five managers, and the getters hand these out as shared handles. Plain texts are
 * fetched with askText(), the other values with call(), where a lambda takes the value out of the
 * payload.
 */
#include "mgmt/RIS/System.h"

#include <boost/make_shared.hpp>
#include <boost/python.hpp>

#include "foundation/Debugger.h"
#include "mgmt/RIS/Diagnostics.h"
#include "mgmt/RIS/LedSystemManager.h"
#include "mgmt/RIS/Memory.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/PythonError.h"
#include "mgmt/RIS/RecordReader.h"
#include "mgmt/RIS/StorageSystemManager.h"

namespace python = boost::python;

namespace {

// Handed to askText() as a callback by the three short text queries.
void showInLog(const std::string& message) {
    dbg::info(0) << message << std::endl;
}

}  // namespace

System::System(python::object session) {
    printPythonErrorsOf([&] {
        attach(session, LUMRA_SYSTEM_CLASS_NAME);
        const python::object system = libraryObject();
        // The managers are built one after the other, so an exception skips those that follow. If
        // building Memory throws, memory and storage stay empty while the three handles before
        // them are set.
        power = boost::make_shared<PowerSystemManager>(system);
        indicatorLED = boost::make_shared<LedSystemManager>(system);
        healthLED = boost::make_shared<Diagnostics>(system);
        memory = boost::make_shared<Memory>(system);
        storage = boost::make_shared<StorageSystemManager>(system);
    });
}

// The caller becomes a co-owner, so the manager can outlive this System. After default
// construction this handle and the four below are empty, so test them before use.
boost::shared_ptr<PowerSystemManager> System::getPowerSystemManager() {
    return power;
}

boost::shared_ptr<LedSystemManager> System::getLedSystemManager() {
    return indicatorLED;
}

boost::shared_ptr<Diagnostics> System::getDiagnostics() {
    return healthLED;
}

boost::shared_ptr<Memory> System::getMemory() {
    return memory;
}

boost::shared_ptr<StorageSystemManager> System::getStorageSystemManager() {
    return storage;
}

std::string System::getPowerSupplyRedunduncyMode() {
    return askText("get_power_supply_redundancy_mode", pythonText, showInLog);
}

std::string System::getServerName() {
    return askText("get_server_name", pythonText, showInLog);
}

// Unlike the two queries above, this one uses the converter that allows for None in place of a
// text.
std::string System::getServerModel() {
    return askText("get_model", pythonTextUnlessNone, showInLog);
}

bool System::getReadSpdBytesEnabled() {
    const char* const SIGNATURE = "virtual bool System::getReadSpdBytesEnabled()";
    bool enabled = false;
    const bool answered = call({.signature = SIGNATURE,
                                .method = "get_read_spd_bytes_enabled",
                                .entryLine = "%s",
                                .statusLine = "%s: statusCode => ",
                                .reportsRefusal = true},
                               [&](const python::object& payload) {
                                   enabled = requirePython<bool>(payload);
                                   dbg::info(0)
                                       << SIGNATURE << ": isSpdBytesEnabled => " << enabled << std::endl;
                               });
    // False means either that the setting is off or that the call failed; the caller can't tell
    // which. Both parts are needed, as enabled may already be true when call() reports a failure.
    return answered && enabled;
}

// The result tells whether the order went through, not what the setting is now: switching it off
// successfully gives true as well.
bool System::setReadSpdBytesEnabled(bool enabled) {
    const char* const SIGNATURE = "virtual bool System::setReadSpdBytesEnabled(bool)";
    dbg::info(0) << SIGNATURE << std::endl;
    return call({.signature = SIGNATURE,
                 .method = "set_read_spd_bytes_enabled",
                 .argument = enabled,
                 .entryLine = std::string("%s: enableSpdBytesRead => ") + (enabled ? "1" : "0"),
                 .statusLine = "%s: statusCode => ",
                 .successLine = "%s: setReadSpdBytesEnabledStatus => 1",
                 .reportsRefusal = true});
}

std::string System::getUuid() {
    const char* const SIGNATURE = "virtual std::__cxx11::string System::getUuid()";
    std::string uuid;
    // The status is dropped here. If the lambda doesn't run, uuid is still empty and the caller
    // gets an empty text.
    call({.signature = SIGNATURE,
          .method = "get_uuid",
          .entryLine = "%s",
          .statusLine = "%s statusCode = ",
          .reportsRefusal = true},
         [&](const python::object& payload) {
             uuid = pythonTextUnlessNone(payload);
             dbg::info(0) << SIGNATURE << " RIS call successful, uuid = " << uuid << std::endl;
         });
    return uuid;
}

EventStatus System::getIntrusionSensor(std::string& state) {
    const char* const SIGNATURE = "virtual EventStatus System::getIntrusionSensor(std::__cxx11::string&)";
    // Set before the call, so that it also holds after a failure. Only the EventStatus tells a
    // failed call from a sensor that isn't there.
    state = "Not Present";
    return call({.signature = SIGNATURE,
                 .method = "get_intrusion_sensor",
                 .entryLine = "%s",
                 .statusLine = "%s statusCode = ",
                 .reportsRefusal = true},
                [&](const python::object& payload) {
                    // None has to be caught before the conversion to text; it leaves the default
                    // in place.
                    if (!payload.is_none()) state = pythonText(payload);
                    dbg::info(0) << SIGNATURE << " RIS call successful, intrusionSensorState = " << state
                                 << std::endl;
                });
}
