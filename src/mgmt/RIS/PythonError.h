// What becomes of an error that Python code raises.
#pragma once

#include <boost/function.hpp>

#include <optional>
#include <string>

#include "events/OperationGuard.h"

/// A Python error as texts. Only in this form can it leave the interpreter's lock: the interpreter's own
/// record of it may be gone then.
struct PythonError {
    /// Takes the pending error from the interpreter.
    static PythonError fetch();

    std::string type;
    std::string message;
    std::string traceback;
};

/// For a text of the library's, before it is logged or shown: it may quote what the library has sent, such as
/// an address with a login, a header, the data of a request.
std::string hideSecrets(const std::string& text);

/// The arm of guardOperation for both forms of a Python error.
std::optional<Event> eventOfPythonError(const char* signature);

/// Writes the pending error, if any, to standard error and clears it. PyErr_Print would end the process after
/// sys.exit(), in the library or in the host's sys.excepthook.
void printPythonError();

/// Runs the body; a Python error is printed, everything else passes.
void printPythonErrorsOf(const boost::function<void()>& body);
