// Runs command lines through the system's shell.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

class ShellWrapper : boost::noncopyable {
public:
    virtual ~ShellWrapper() {}
    /// The exit code, 128 + the signal's number for a killed command, -1 if the shell can't be run. The
    /// output is dropped.
    virtual int run(const std::string& commandLine);
};

typedef boost::shared_ptr<ShellWrapper> ShellWrapperPtr;
