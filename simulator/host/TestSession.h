// Finds the machine's processors and tests them, as a technician would have it done.
#pragma once

#include <boost/noncopyable.hpp>

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "LoadedComponent.h"
#include "foundation/OnScopeExit.h"

class TestSession : boost::noncopyable {
public:
    typedef std::map<std::string, std::string> Parameters;

    struct Device {
        std::string name;
        std::string type;
        std::string caption;
        std::string description;
        std::map<std::string, std::set<std::string>> tests;  // each with the names of its parameters
    };

    /// The tests that run when none are named: they take seconds.
    static const std::vector<std::string> STANDARD_TESTS;

    /// Takes the devices from the file; when it has none yet, finds them and saves them there. Without a
    /// name the file lives as long as the session. Throws when no test of the devices has one of the
    /// parameters.
    TestSession(const LoadedComponent& component, const std::string& devicesFile,
                const Parameters& parameters);

    /// Runs the test on every device that offers it, and prints verdicts, times and events. The worst
    /// verdict: "failed", "canceled", "passed", or "not offered".
    std::string run(const std::string& test) const;

    /// What the devices offer beside some tests, with a space before each.
    std::string listTests(const std::vector<std::string>& except = {}) const;

    /// The captions of all that went wrong when the devices were found.
    const std::vector<std::string>& getErrors() const { return errors; }

    /// A document that the component sends while a test runs: shows the progress.
    static void show(const std::string& document);

private:
    const LoadedComponent& component;
    const bool isFileTemporary;
    const std::string file;
    const OnScopeExit removal{[this] {
        if (isFileTemporary) std::filesystem::remove_all(std::filesystem::path(file).parent_path());
    }};
    const Parameters parameters;
    std::vector<Device> devices;
    std::vector<std::string> errors;
};
