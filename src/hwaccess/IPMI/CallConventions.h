// What the calls of this folder have in common: their lines in the debug log, and how they refuse null
// pointers.
#pragma once

#include <boost/shared_ptr.hpp>

#include <string>

#include "foundation/Debugger.h"
#include "foundation/Errors.h"

namespace IPMI {

/// Gives what the body gives and writes where the call begins and where it returns.
template <typename Body>
auto logCall(const std::string& call, const Body& body) {
    dbg::info(0) << ">>>> " << call << std::endl;
    auto result = body();
    dbg::info(0) << "<<<< " << call << std::endl;
    return result;
}

/// "Invalid TransportFactoryPtr pointer in IPMI_Operations ctor."
template <typename Service>
void requireService(const boost::shared_ptr<Service>& service, const char* signature, const std::string& type,
                    const std::string& constructor) {
    if (!service)
        throw err::SoftwareAssertionError(signature, "Invalid " + type + " pointer in " + constructor + ".");
}

}  // namespace IPMI
