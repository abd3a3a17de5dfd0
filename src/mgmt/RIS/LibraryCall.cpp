#include "mgmt/RIS/LibraryCall.h"

#include <boost/python.hpp>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "mgmt/RIS/Interpreter.h"
#include "mgmt/RIS/PythonError.h"
#include "mgmt/RIS/RecordReader.h"

namespace python = boost::python;

namespace {

constexpr std::string_view SIGNATURE_PLACE = "%s";

void writeLine(const LibraryCall& call, const std::string& line, const std::string& value = "") {
    if (line.empty()) return;
    const bool withSignature = line.starts_with(SIGNATURE_PLACE);
    dbg::info(0) << (withSignature ? call.signature : "")
                 << line.substr(withSignature ? SIGNATURE_PLACE.size() : 0) << value << std::endl;
}

/// Whether the library did what was asked.
bool perform(const python::object& target, const LibraryCall& call, const PayloadReader& read) {
    writeLine(call, call.entryLine);
    if (call.precondition) call.precondition();
    const python::object answer = callMethod(target, call.method, call.argument);
    writeLine(call, call.answerLine);
    const int statusCode = statusCodeOf(answer);
    writeLine(call, call.statusLine, std::to_string(statusCode));
    if (statusCode == 0 || statusCode == call.otherSuccessCode) {
        writeLine(call, call.successLine);
        if (!read || read(payloadOf(answer))) return true;
    }
    writeLine(call, call.refusalLine);
    if (call.reportsRefusal) {
        printPythonError();
        const std::string message = messageOf(answer);
        dbg::info(0) << message << std::endl;
    }
    return false;
}

}  // namespace

LibraryResult callLibrary(const python::object& target, const LibraryCall& call, const PayloadReader& read) {
    const InterpreterLock lock;
    LibraryResult result;
    guardOperation(call.signature, result.status, [&] {
        result.succeeded = perform(target, call, read);
        if (!result.succeeded && call.refusalIsFailure) result.status.append(Evt::risInterfaceException);
    });
    return result;
}

python::object callMethod(const python::object& target, const char* method, const LibraryArgument& argument) {
    if (!interpreterRuns())
        throw err::SoftwareAssertionError("python::object callMethod(const python::object&, const char*)",
                                          "The Python interpreter doesn't run");
    const python::object function = target.attr(method);
    return std::visit(
        [&]<typename Argument>(const Argument& value) -> python::object {
            if constexpr (std::is_same_v<Argument, std::monostate>)
                return function();
            else
                return function(value);
        },
        argument);
}

int statusCodeOf(const python::object& answer) {
    const python::object status = answer[0];
    return requirePython<int>(status.attr("status_code"));
}

std::string messageOf(const python::object& answer) {
    const python::object status = answer[0];
    return pythonText(status.attr("message"));
}

python::object payloadOf(const python::object& answer) {
    return answer[-1];
}
