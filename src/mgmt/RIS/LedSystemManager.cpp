#include "mgmt/RIS/LedSystemManager.h"

#include <boost/python.hpp>

#include "events/OperationGuard.h"
#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/PythonError.h"

namespace python = boost::python;

LedSystemManager::LedSystemManager(python::object system) {
    guardOperation("LedSystemManager::LedSystemManager(boost::python::api::object)",
                   [&](EventStatus&) { attach(system, LUMRA_LED_SYSTEM_MANAGER_CLASS_NAME); });
}

bool LedSystemManager::getUIDState(std::string& state) {
    return call({.signature = "virtual bool LedSystemManager::getUIDState(std::__cxx11::string&)",
                 .method = "get_indicator_led"},
                [&](const python::object& payload) { return readIfText(payload, state); });
}

bool LedSystemManager::setUID_OFF() {
    return setUIDState("Off");
}

bool LedSystemManager::setUID_ON() {
    return setUIDState("Lit");
}

bool LedSystemManager::setUIDState(std::string state) {
    bool wasSet = false;
    printPythonErrorsOf(
        [&] { wasSet = statusCodeOf(callMethod(libraryObject(), "set_indicator_led", state)) == 0; });
    return wasSet;
}
