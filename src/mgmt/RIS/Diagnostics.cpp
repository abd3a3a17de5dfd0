#include "mgmt/RIS/Diagnostics.h"

#include <boost/python.hpp>

#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/PythonError.h"

namespace python = boost::python;

Diagnostics::Diagnostics(python::object system) {
    printPythonErrorsOf([&] { attach(system, LUMRA_DIAGNOSTICS_CLASS_NAME); });
}

bool Diagnostics::setHealthLedState(std::string state) {
    return call({.signature = "virtual bool Diagnostics::setHealthLedState(std::__cxx11::string)",
                 .method = "set_health_led",
                 .argument = state,
                 .statusLine = "%s statusCode = ",
                 .successLine = "%s RIS call successful for set_health_led_setting.",
                 .refusalLine = "%s RIS call failed for set_health_led_setting.",
                 .reportsRefusal = true});
}

EventStatus Diagnostics::getHealthLedState(std::string& state) {
    return call(
        {.signature = "EventStatus Diagnostics::getHealthLedState(std::__cxx11::string&)",
         .method = "get_health_led_status",
         .statusLine =
             "statusCode = boost::python::extract<int>(healthLEDStatusMethodReturn[0].attr(status_code))"},
        [&](const python::object& payload) { readIfText(payload.attr("setting"), state); });
}
