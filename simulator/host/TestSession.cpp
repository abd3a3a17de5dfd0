#include "TestSession.h"

#include <boost/property_tree/ptree.hpp>
#include <boost/property_tree/xml_parser.hpp>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <numeric>
#include <sstream>
#include <stdexcept>

#include "Progress.h"

namespace {

using boost::property_tree::ptree;

Progress progress;  // of the running test; the component's callback is a plain function

ptree parse(const std::string& xml) {
    std::istringstream text(xml);
    ptree tree;
    read_xml(text, tree, boost::property_tree::xml_parser::trim_whitespace);
    return tree;
}

std::string attribute(const ptree& element, const std::string& name) {
    return element.get("<xmlattr>." + name, "");
}

void printIndented(const std::string& text, const std::string& indentation) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) std::cout << indentation << line << "\n";
}

/// The events that stand among an element's children, or anywhere below them.
void printEvents(const ptree& element) {
    for (const auto& [tag, child] : element) {
        if (tag == "error" || tag == "warning" || tag == "info") {
            std::cout << "    " << tag << ": " << attribute(child, "caption") << "\n";
            printIndented(child.data(), "      ");
            printIndented(child.get("repairAction", ""), "      Repair: ");
        } else {
            printEvents(child);
        }
    }
}

/// What `id` found, or the types of devices that the catalog knows.
std::vector<TestSession::Device> readDevices(const ptree& result) {
    std::vector<TestSession::Device> devices;
    for (const auto& [tag, element] : result) {
        if (tag != "device") continue;
        devices.push_back({attribute(element, "name"),
                           attribute(element, "class"),
                           attribute(element, "caption"),
                           attribute(element, "description"),
                           {}});
        for (const auto& [childTag, test] : element) {
            if (childTag != "test") continue;
            std::set<std::string>& parameters = devices.back().tests[attribute(test, "name")];
            for (const auto& [_, parameter] : test) parameters.insert(attribute(parameter, "name"));
        }
    }
    return devices;
}

/// What stands in the file, with the tests that the catalog knows for its types of devices.
std::vector<TestSession::Device> loadDevices(const LoadedComponent& component, const std::string& file) {
    const ptree catalog = parse(component.execute("<catalog/>"));
    const std::vector<TestSession::Device> types = readDevices(catalog.get_child("catResult"));
    ptree saved;
    read_xml(file, saved);
    std::vector<TestSession::Device> devices;
    for (const auto& [tag, element] : saved.get_child("discoveredDevices"))
        for (const TestSession::Device& type : types)
            if (tag == "device" && attribute(element, "type") == type.type) {
                const std::string name = attribute(element, "id");
                devices.push_back({name, type.type, name, "saved in " + file, type.tests});
            }
    return devices;
}

/// In a new folder, where nobody else can have put a link.
std::string makeTemporaryName() {
    std::string folder = std::filesystem::temp_directory_path() / "test-controller-XXXXXX";
    if (!::mkdtemp(folder.data())) throw std::runtime_error("Can't make the folder " + folder);
    return folder + "/devices.xml";
}

}  // namespace

const std::vector<std::string> TestSession::STANDARD_TESTS = {"FloatingPointOperation", "Integer64Operation",
                                                              "TemperatureCheck",       "L1_CacheCoherency",
                                                              "L2_CacheCoherency",      "L3_CacheCoherency"};

TestSession::TestSession(const LoadedComponent& component, const std::string& devicesFile,
                         const Parameters& parameters)
    : component(component),
      isFileTemporary(devicesFile.empty()),
      file(isFileTemporary ? makeTemporaryName() : devicesFile),
      parameters(parameters) {
    ptree reply;
    if (isFileTemporary || !std::filesystem::exists(file)) {
        reply = parse(component.execute("<id" + makeAttribute("tcSaveFilename", file) + "/>"));
        devices = readDevices(reply.get_child("idResult"));
    } else {
        devices = loadDevices(component, file);
    }
    for (const Device& device : devices) std::cout << device.caption << ": " << device.description << "\n";
    if (devices.empty()) std::cout << "No processors found\n";
    printEvents(reply);
    std::cout << std::endl;

    std::set<std::string> known;
    for (const Device& device : devices)
        for (const auto& [test, names] : device.tests) known.insert(names.begin(), names.end());
    for (const auto& [name, value] : parameters)
        if (!devices.empty() && !known.count(name))
            throw std::runtime_error("No test has a parameter " + name);
}

std::string TestSession::run(const std::string& test) const {
    std::string attributes = makeAttribute("tcLoadFilename", file) + makeAttribute("test", test);
    for (const auto& [name, value] : parameters) attributes += makeAttribute(name, value);
    std::set<std::string> verdicts;
    for (const Device& device : devices) {
        if (!device.tests.count(test)) continue;
        std::cout << test << " on " << device.caption << std::endl;
        progress = Progress();
        const ptree reply =
            parse(component.execute("<runTest" + attributes + makeAttribute("device", device.name) + "/>"));
        const std::string verdict = reply.get("testResult.<xmlattr>.currentState", "failed");
        Progress::clearLine();
        std::cout << "  " << verdict << " in " << reply.get("testResult.<xmlattr>.testTime", "no time")
                  << "\n";
        printEvents(reply);
        verdicts.insert(verdict);
        if (verdict == "canceled") break;
    }
    for (const char* verdict : {"failed", "canceled", "passed"})
        if (verdicts.count(verdict)) return verdict;
    return "not offered";
}

std::string TestSession::listLongTests() const {
    std::set<std::string> names;
    for (const Device& device : devices)
        for (const auto& [test, parameters] : device.tests) names.insert(" " + test);
    for (const std::string& test : STANDARD_TESTS) names.erase(" " + test);
    return std::accumulate(names.begin(), names.end(), std::string());
}

void TestSession::show(const std::string& document) {
    const ptree update = parse(document);
    const std::string operation = update.get("diagUpdate.<xmlattr>.OperationCaption", "");
    if (!operation.empty()) progress.show(operation);
    if (const auto percent = update.get_optional<unsigned int>("diagUpdate.<xmlattr>.percentComplete"))
        progress.show(*percent);
}
