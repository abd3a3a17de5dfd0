#include "mgmt/RIS/ExitHandler.h"

#include <boost/python.hpp>

#include "mgmt/RIS/Interpreter.h"
#include "mgmt/RIS/PythonError.h"

namespace python = boost::python;

ExitHandler::ExitHandler(void (*function)()) {
    if (interpreterRuns()) printPythonErrorsOf([&] { install(python::make_function(function)); });
}

ExitHandler::~ExitHandler() {
    uninstall();
}

void ExitHandler::install(const python::object& function) {
    keep(function);
    python::import("atexit").attr("register")(function);
}

void ExitHandler::uninstall() {
    if (ownsLibraryObject() && interpreterRuns())
        printPythonErrorsOf([&] { python::import("atexit").attr("unregister")(libraryObject()); });
}
