#include "mgmt/RIS/Tavo_Manager.h"

#include <boost/make_shared.hpp>
#include <boost/python.hpp>

#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/LogTavo_Manager.h"
#include "mgmt/RIS/NetworkTavo_Manager.h"

namespace python = boost::python;

Tavo_Manager::Tavo_Manager(python::object session) {
    guardOperation("Tavo_Manager::Tavo_Manager(boost::python::api::object)", [&](EventStatus&) {
        attach(session, LUMRA_Tavo_CLASS_NAME);
        log = boost::make_shared<LogTavo_Manager>(libraryObject());
        network = boost::make_shared<NetworkTavo_Manager>(libraryObject());
    });
}

boost::shared_ptr<LogTavo_Manager> Tavo_Manager::getLogTavo_Manager() {
    return log;
}

boost::shared_ptr<NetworkTavo_Manager> Tavo_Manager::getNetworkTavo_Manager() {
    return network;
}

bool Tavo_Manager::getTavoFirmwareVersion(std::string& version) {
    const char* const SIGNATURE = "virtual bool Tavo_Manager::getTavoFirmwareVersion(std::__cxx11::string&)";
    return call({.signature = SIGNATURE, .method = "get_tavo_version", .statusLine = "%s statusCode = "},
                [&](const python::object& payload) {
                    if (payload.is_none()) return false;
                    version = pythonText(payload);
                    dbg::info(0) << SIGNATURE
                                 << "RIS call successful for get_tavo_version. Tavo FW Version: " << version
                                 << std::endl;
                    return true;
                });
}

bool Tavo_Manager::getTavoSelfTestResults(bool& passed, std::vector<std::string>& failures) {
    const char* const SIGNATURE =
        "virtual bool Tavo_Manager::getTavoSelfTestResults(bool&, "
        "std::vector<std::__cxx11::basic_string<char> >&)";
    const bool answered = call({.signature = SIGNATURE,
                                .method = "verify_self_test_result",
                                .statusLine = "TavoSelfTestResults status_code is: "},
                               [&](const python::object& payload) {
                                   const python::extract<bool> result(payload);
                                   if (result.check()) passed = result();
                                   return result.check();
                               });
    if (!answered) return false;
    if (passed) {
        dbg::info(0) << "Tavo Self Test Passed." << std::endl;
        return true;
    }
    // Failed, also when the list of what failed is refused or ends in something else.
    call({.signature = SIGNATURE, .method = "get_failed_self_test"}, [&](const python::object& payload) {
        return readIfList(payload, [&](const python::object& element) {
            const python::dict test = python::extract<python::dict>(element);
            const python::object name = test["SelfTestName"], state = test["Status"];
            const std::string text =
                "Tavo Self-Test " + pythonText(name) + " failed with Status: " + pythonText(state);
            dbg::info(0) << "Adding result: " << text << " to Tavo_Manager::getTavoSelfTestResults vector."
                         << std::endl;
            failures.push_back(text);
        });
    });
    return true;
}
