// Runs other programs: those of the system, and those that the build put beside the tests.
#pragma once

#include <cstdio>
#include <stdexcept>
#include <string>

#include "support/RunDirectory.h"

/// What a shell command prints. Throws, with the output, when the command fails.
inline std::string runCommand(const std::string& command) {
    FILE* const pipe = popen(command.c_str(), "r");
    if (!pipe) throw std::runtime_error("can't run " + command);
    std::string output;
    char part[4096];
    while (const std::size_t size = fread(part, 1, sizeof part, pipe)) output.append(part, size);
    if (pclose(pipe) != 0) throw std::runtime_error(command + " failed:\n" + output);
    return output;
}

/// What a program, of the build or of the system, prints on the simulated server.
inline std::string runOnSimulatedServer(const std::string& command, const std::string& serverOptions = "") {
    const std::string programs = getBuildDirectory();
    return runCommand("export PATH=" + programs + ":$PATH; simulated_server " + serverOptions + " " +
                      command);
}

inline std::string runTestController(const std::string& arguments) {
    return runOnSimulatedServer("test_controller " + arguments);
}
