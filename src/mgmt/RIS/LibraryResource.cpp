#include "mgmt/RIS/LibraryResource.h"

#include <boost/python.hpp>

#include "mgmt/RIS/Interpreter.h"

namespace python = boost::python;

LibraryResource::~LibraryResource() {
    const InterpreterLock lock;
    if (interpreterRuns()) Py_XDECREF(object);
}

void LibraryResource::attach(const python::object& parent, const char* attribute) {
    const python::object found = parent.attr(attribute);
    Py_XDECREF(object);
    object = python::incref(found.ptr());
}

python::object LibraryResource::libraryObject() const {
    return object && interpreterRuns() ? python::object(python::handle<>(python::borrowed(object)))
                                       : python::object();
}

LibraryResult LibraryResource::callObject(const LibraryCall& call, const PayloadReader& read) const {
    const InterpreterLock lock;
    return callLibrary(libraryObject(), call, read);
}
