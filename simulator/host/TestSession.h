// Finds the machine's processors and tests them, as a technician would have it done.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "LoadedComponent.h"

class TestSession {
public:
    /// The tests that run when none are named.
    static const std::vector<std::string> STANDARD_TESTS;

    /// Saves what it finds in a file, from which the tests take their devices, and prints it.
    TestSession(const LoadedComponent& component, const std::string& saveFilename);
    ~TestSession() { std::filesystem::remove(saveFilename); }

    /// Runs the test on every device that offers it, and prints verdicts, times and events. The worst
    /// verdict: "failed", "canceled", "passed", or "not offered".
    std::string run(const std::string& test) const;

    /// A document that the component sends while a test runs: shows the progress.
    static void show(const std::string& document);

private:
    struct Device {
        std::string name;
        std::string caption;
        std::vector<std::string> tests;
    };

    const LoadedComponent& component;
    const std::string saveFilename;
    std::vector<Device> devices;
};
