// What the calls of this folder have in common: their lines in the debug log, the guard of the operations,
// and how null pointers are refused.
#pragma once

#include <boost/shared_ptr.hpp>

#include <string>

#include "events/Errors.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"

namespace IPMI {

/// Gives what the body gives and writes where the call begins and where it returns.
template <typename Body>
auto logCall(const std::string& call, const Body& body) {
    dbg::info(0) << ">>>> " << call << std::endl;
    auto result = body();
    dbg::info(0) << "<<<< " << call << std::endl;
    return result;
}

/// The frame of every operation of IPMI_Operations. `details` follow its name in the debug log.
inline EventStatus runOperation(const std::string& operation, const std::string& parameterTypes,
                                const boost::function<void(EventStatus&)>& body,
                                const std::string& details = "") {
    const std::string signature =
        "virtual EventStatus IPMI::IPMI_Operations::" + operation + "(" + parameterTypes + ")";
    return logCall("IPMI::IPMI_Operations::" + operation + details,
                   [&] { return guardOperation(signature.c_str(), body); });
}

/// "Invalid TransportFactoryPtr pointer in IPMI_Operations ctor."
template <typename Service>
void requireService(const boost::shared_ptr<Service>& service, const char* signature, const std::string& type,
                    const std::string& constructor) {
    if (!service)
        throw err::SoftwareAssertionError(signature, "Invalid " + type + " pointer in " + constructor + ".");
}

}  // namespace IPMI
