// Library objects for tests, described in Python.
#pragma once

#include <boost/python.hpp>

#include "mgmt/RIS/Interpreter.h"

/// Runs the code and gives what it calls `library`. From then on the thread holds the interpreter's lock
/// until it ends, so that the test may use Python objects. At the code's disposal:
///     Object(a=1)                an object with these attributes
///     answer(payload, code=0)    what a library method answers; its message is "refused"
///     method(value)              a method that gives the value, or raises it if it is an exception
inline boost::python::object pythonObject(const char* code) {
    static const char* const PRELUDE = R"(
class Object:
    def __init__(self, **attributes):
        self.__dict__.update(attributes)

def answer(payload=None, code=0):
    return [Object(status_code=code, message='refused'), payload]

def method(value):
    def call(*arguments):
        if isinstance(value, BaseException):
            raise value
        return value
    return call
)";
    startInterpreter();
    static thread_local const InterpreterLock lock;
    boost::python::dict names;
    names["__builtins__"] = boost::python::import("builtins");
    boost::python::exec(PRELUDE, names);
    boost::python::exec(code, names);
    return names["library"];
}
