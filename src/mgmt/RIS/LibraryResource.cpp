#include "mgmt/RIS/LibraryResource.h"

#include <boost/python.hpp>

#include "mgmt/RIS/Interpreter.h"
#include "mgmt/RIS/PythonError.h"

namespace python = boost::python;

LibraryResource::~LibraryResource() {
    if (!ownsLibraryObject()) return;
    const InterpreterLock lock;
    if (interpreterRuns()) Py_XDECREF(object);
}

void LibraryResource::attach(const python::object& parent, const char* attribute) {
    keep(parent.attr(attribute));
}

void LibraryResource::keep(const python::object& libraryObject) {
    Py_XDECREF(object);
    object = python::incref(libraryObject.ptr());
}

python::object LibraryResource::libraryObject() const {
    return object && interpreterRuns() ? python::object(python::handle<>(python::borrowed(object)))
                                       : python::object();
}

LibraryResult LibraryResource::callObject(const LibraryCall& call, const PayloadReader& read) const {
    const InterpreterLock lock;
    return callLibrary(libraryObject(), call, read);
}

std::string LibraryResource::askText(const char* method, TextConversion convert,
                                     void (*showMessage)(const std::string& message)) const {
    const InterpreterLock lock;
    try {
        python::object answer;
        try {
            answer = callMethod(libraryObject(), method);
            return statusCodeOf(answer) == 0 ? convert(payloadOf(answer)) : "";
        } catch (const python::error_already_set&) {
            printPythonError();
        }
        showMessage(messageOf(answer));
        return "";
    } catch (const python::error_already_set&) {
        throw PythonError::fetch();
    }
}
