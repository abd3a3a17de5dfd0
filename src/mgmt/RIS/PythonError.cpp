#include "mgmt/RIS/PythonError.h"

#include <boost/python.hpp>
#include <boost/regex.hpp>

#include <stdexcept>

#include "events/Evt.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/Interpreter.h"

namespace python = boost::python;

namespace {

python::object formatTraceback(const python::object& traceback) {
    return python::str("\n").join(python::import("traceback").attr("format_tb")(traceback));
}

/// Rendering runs Python code, which can fail too.
std::string render(PyObject* part, python::object (*form)(const python::object&), const char* absent,
                   const char* unreadable) {
    if (!part) return absent;
    try {
        return pythonText(form(python::object(python::handle<>(python::borrowed(part)))));
    } catch (const python::error_already_set&) {
        PyErr_Clear();
        return unreadable;
    }
}

/// Each repeat has a limit, or ends where the next match could begin: the time grows with the length alone.
boost::regex makeSecretExpression() {
    const std::string address = R"((://)[^\s/]*(?=@))";
    // "bad credentials: certificate expired" holds no secret.
    const std::string name = R"((?:pass(?:w|phrase|code|\b)|pwd|token|secret|authorization|cookie|)"
                             R"(credentials?(?=["'=]|:\s*["']))[\w-]{0,50})";
    const std::string sign = R"(\\?["']?\s*[:=]\s*(?:(?:Basic|Bearer)\s+)?)";
    const std::string value = R"((?:\\"[^"]*"?|b?"[^"\\]*(?:\\.[^"\\]*)*"?|b?'[^'\\]*(?:\\.[^'\\]*)*'?|\S+))";
    return boost::regex(address + "|(" + name + sign + ")" + value, boost::regex::icase);
}

python::object itself(const python::object& object) {
    return object;
}

}  // namespace

PythonError PythonError::fetch() {
    const InterpreterLock lock;
    PyObject *type = nullptr, *value = nullptr, *traceback = nullptr;
    if (interpreterRuns()) PyErr_Fetch(&type, &value, &traceback);
    const PythonError error = {
        render(type, itself, "Unfetchable boost::python exception type error", "Unknown exception type."),
        render(value, itself, "Unfetchable boost::python exception message",
               "Unparseable boost::python error reading Exception Message."),
        render(traceback, formatTraceback, "Unfetchable boost::python exception traceback",
               "Unparseable boost::python error reading Exception Traceback."),
    };
    Py_XDECREF(type);
    Py_XDECREF(value);
    Py_XDECREF(traceback);
    return error;
}

std::string hideSecrets(const std::string& text) {
    static const auto& SECRET = *lasting(makeSecretExpression());
    try {
        return boost::regex_replace(text, SECRET, "$1$2****");
    } catch (const std::runtime_error&) {
        return "****";  // more than the expression can take
    }
}

std::optional<Event> eventOfPythonError(const char* signature) {
    PythonError error;
    try {
        throw;
    } catch (const PythonError& rendered) {
        error = rendered;
    } catch (const python::error_already_set&) {
        error = PythonError::fetch();
    } catch (...) {
        return std::nullopt;
    }
    error.message = hideSecrets(error.message);
    dbg::err(0) << std::endl
                << describeException(signature, error.type, error.message)
                << " and stacktrace: " << error.traceback << std::endl;
    return Evt::risInterfaceExceptionN + Msg::exceptionMessage % error.type % error.message % error.traceback;
}

void printPythonError() {
    const InterpreterLock lock;
    if (!interpreterRuns()) return;
    PyObject *type, *value, *traceback;
    PyErr_Fetch(&type, &value, &traceback);
    if (!type) return;
    PyErr_NormalizeException(&type, &value, &traceback);
    PyErr_Display(type, value, traceback);
    Py_XDECREF(type);
    Py_XDECREF(value);
    Py_XDECREF(traceback);
}

void printPythonErrorsOf(const boost::function<void()>& body) {
    const InterpreterLock lock;
    try {
        body();
    } catch (const python::error_already_set&) {
        printPythonError();
    }
}
