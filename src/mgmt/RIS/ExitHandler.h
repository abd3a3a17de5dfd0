// What Python calls when it ends: before it ends its other threads, so that these still get its lock.
#pragma once

#include "mgmt/RIS/LibraryResource.h"

/// Called at most once, and only while this lives.
class ExitHandler : LibraryResource {
public:
    ExitHandler() = default;
    explicit ExitHandler(void (*function)());
    ~ExitHandler();

    /// For a Python function. Whoever calls it holds an InterpreterLock. Python errors pass.
    void install(const boost::python::api::object& function);
    void uninstall();
};
