#include "mgmt/RIS/PowerSystemManager.h"

#include <boost/python.hpp>

#include <iostream>

#include "events/OperationGuard.h"
#include "mgmt/RIS/CheckedCall.h"
#include "mgmt/RIS/Interpreter.h"
#include "mgmt/RIS/PythonError.h"
#include "mgmt/RIS/RecordReader.h"

namespace python = boost::python;

namespace {

void showOnStandardOutput(const std::string& message) {
    std::cout << message << std::endl;
}

}  // namespace

PowerSystemManager::PowerSystemManager(python::object system) {
    printPythonErrorsOf([&] {
        attach(system, LUMRA_POWER_SYSTEM_MANAGER_CLASS_NAME);
        const python::object answer = callMethod(system, "get_model");
        if (statusCodeOf(answer) == 0) serverModel = pythonText(payloadOf(answer));
    });
}

bool PowerSystemManager::getPowerCap(UINT32& watts) {
    const std::string OPERATION = "PowerSystemManager::getPowerCap";
    return call(
        checkedCall("virtual bool PowerSystemManager::getPowerCap(UINT32&)", OPERATION, "get_limit_in_watts"),
        [&](const python::object& payload) {
            const Optional<int> limit = extractPython<int>(payload);
            if (!limit.valid()) return false;
            dbg::info(0) << OPERATION << " Value.Check succeeded." << std::endl;
            watts = limit.get();
            return true;
        });
}

bool PowerSystemManager::setPowerCap(int watts) {
    return call(checkedOrder("virtual bool PowerSystemManager::setPowerCap(int)",
                             "PowerSystemManager::setPowerCap", "set_limit_in_watts", watts));
}

bool PowerSystemManager::getPowerRegulatorMode(std::string& mode) {
    const std::string OPERATION = "PowerSystemManager::getPowerRegulatorMode";
    return call(checkedCall("virtual bool PowerSystemManager::getPowerRegulatorMode(std::__cxx11::string&)",
                            OPERATION, "get_power_regulator_mode"),
                checkedText(OPERATION, mode));
}

bool PowerSystemManager::setPowerRegulatorMode(std::string mode) {
    return call(checkedOrder("virtual bool PowerSystemManager::setPowerRegulatorMode(std::__cxx11::string)",
                             "PowerSystemManager::setPowerRegulatorMode", "set_power_regulator_mode", mode));
}

std::string PowerSystemManager::getPowerPicFirmware() {
    return askText("pic_firmware_revision", pythonText, showOnStandardOutput);
}

std::string PowerSystemManager::getPowerPicType() {
    return askText("get_power_pic_type", pythonText, showOnStandardOutput);
}

bool PowerSystemManager::getSystemMaintenanceSwitches(std::map<std::string, std::string>& switches) {
    const InterpreterLock lock;
    bool wasRead = false;
    guardOperation(
        "virtual bool PowerSystemManager::getSystemMaintenanceSwitches(std::map<std::__cxx11::"
        "basic_string<char>, std::__cxx11::basic_string<char> >&)",
        [&](EventStatus&) {
            const python::object answer = callMethod(libraryObject(), "system_maintenance_switches");
            const python::dict payload = python::extract<python::dict>(payloadOf(answer));
            if (statusCodeOf(answer) != 0) return;
            readDictionary(payload, [&](const std::string& key, const std::string& value) {
                dbg::info(0) << "Key is " << key << "Value is " << value << std::endl;
                switches[key] = value;
            });
            wasRead = true;
        });
    return wasRead;
}
