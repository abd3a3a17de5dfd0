// The log lines of operations that check the kind of their payload. They name the operation.
#pragma once

#include <boost/python.hpp>

#include <string>

#include "foundation/Debugger.h"
#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/LibraryCall.h"

inline LibraryCall checkedCall(const char* signature, const std::string& operation, const char* method,
                               const LibraryArgument& argument = {}) {
    return {.signature = signature,
            .method = method,
            .argument = argument,
            .entryLine = operation + " executing " + method + " attribute.",
            .statusLine = operation + " status code is ",
            .refusalLine = operation + " Value.Check failed."};
}

/// Takes a text only.
inline PayloadReader checkedText(const std::string& operation, std::string& text) {
    return [operation, &text](const boost::python::object& payload) {
        std::string read;
        if (!readIfText(payload, read)) return false;
        dbg::info(0) << operation << " Value.Check succeeded." << std::endl;
        dbg::info(0) << operation << " converted value successfully." << std::endl;
        text = read;
        return true;
    };
}

/// An order: the answer's status is all that counts.
inline LibraryCall checkedOrder(const char* signature, const std::string& operation, const char* method,
                                const LibraryArgument& argument) {
    LibraryCall call = checkedCall(signature, operation, method, argument);
    call.answerLine = operation + " reading status code.";
    call.refusalLine.clear();
    return call;
}
