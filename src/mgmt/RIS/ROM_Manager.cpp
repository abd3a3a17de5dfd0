#include "mgmt/RIS/ROM_Manager.h"

#include <boost/python.hpp>

#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/Interpreter.h"

namespace python = boost::python;

ROM_Manager::ROM_Manager(python::object session) {
    guardOperation("ROM_Manager::ROM_Manager(boost::python::api::object)",
                   [&](EventStatus&) { attach(session, LUMRA_ROM_CLASS_NAME); });
}

EventStatus ROM_Manager::getAllBIOS_Settings(std::string& virtualSerialPort) {
    const InterpreterLock lock;
    return guardOperation(
        "virtual EventStatus ROM_Manager::getAllBIOS_Settings(std::__cxx11::string&)", [&](EventStatus&) {
            const python::object answer = callMethod(libraryObject(), "get_all_bios_settings");
            const python::dict settings = python::extract<python::dict>(payloadOf(answer));
            const int statusCode = statusCodeOf(answer);
            dbg::info(0) << "statusCode = boost::python::extract<int>(bios_SettingsMethodReturn[0].attr("
                            "status_code))"
                         << std::to_string(statusCode) << std::endl;
            if (statusCode != 0) return;
            readDictionary(settings, [&](const std::string& key, const std::string& value) {
                if (key == "VirtualSerialPort") virtualSerialPort = value;
            });
        });
}
