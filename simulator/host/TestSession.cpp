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

typedef std::pair<std::string, ptree> Event;  // error, warning or info, and its element

const char SAVED_DEVICES[] = "discoveredDevices";
const char SOCKET[] = "socketDesignation";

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
std::vector<Event> findEvents(const ptree& element) {
    std::vector<Event> events;
    for (const auto& [tag, child] : element) {
        if (tag == "error" || tag == "warning" || tag == "info") {
            events.emplace_back(tag, child);
        } else {
            const std::vector<Event> below = findEvents(child);
            events.insert(events.end(), below.begin(), below.end());
        }
    }
    return events;
}

/// Each once: of many processors, several can have the same fault.
void printEvents(const std::vector<Event>& events) {
    for (auto event = events.begin(); event != events.end(); ++event) {
        if (std::find(events.begin(), event, *event) != event) continue;
        const auto count = std::count(event, events.end(), *event);
        const auto& [tag, element] = *event;
        std::cout << "    " << tag << ": " << attribute(element, "caption")
                  << (count > 1 ? " (" + std::to_string(count) + " times)" : "") << "\n";
        printIndented(element.data(), "      ");
        printIndented(element.get("repairAction", ""), "      Repair: ");
    }
}

/// Technicians know a processor by its socket. The caption only counts them.
std::string addSocket(const std::string& caption, const std::string& socket) {
    return socket.empty() ? caption : caption + " (" + socket + ")";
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
        TestSession::Device& device = devices.back();
        for (const auto& [childTag, child] : element) {
            const std::string name = attribute(child, "name");
            if (childTag == "property" && name == SOCKET)
                device.caption = addSocket(device.caption, attribute(child, "value"));
            if (childTag != "test") continue;
            std::set<std::string>& parameters = device.tests[name];
            for (const auto& [_, parameter] : child) parameters.insert(attribute(parameter, "name"));
        }
    }
    return devices;
}

/// What an earlier session has saved in the file, if it found any devices. Throws when there is something
/// else: without devices, the file is replaced.
ptree readFile(const std::string& file) {
    ptree contents;
    if (std::filesystem::exists(file)) read_xml(file, contents);
    const ptree saved = contents.get_child(SAVED_DEVICES, ptree());
    const bool isEmpty = saved.empty() && contents.size() == contents.count(SAVED_DEVICES);
    if (!isEmpty && !saved.count("device"))
        throw std::runtime_error(file +
                                 " holds something else than devices, which would be lost. Give "
                                 "--devices another name, or remove the file.");
    return saved;
}

/// What stands in the file, with the tests that the catalog knows for its types of devices.
std::vector<TestSession::Device> loadDevices(const LoadedComponent& component, const ptree& saved,
                                             const std::string& file) {
    const ptree catalog = parse(component.execute("<catalog/>"));
    const std::vector<TestSession::Device> types = readDevices(catalog.get_child("catResult"));
    std::vector<TestSession::Device> devices;
    for (const auto& [tag, element] : saved)
        for (const TestSession::Device& type : types)
            if (tag == "device" && attribute(element, "type") == type.type) {
                const std::string name = attribute(element, "id");
                devices.push_back({name, type.type, name, "saved in " + file, type.tests});
                for (const auto& [_, property] : element)
                    if (attribute(property, "name") == SOCKET)
                        devices.back().caption = addSocket(name, property.data());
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
    std::vector<Event> events;
    const ptree saved = readFile(file);
    if (saved.count("device")) {
        devices = loadDevices(component, saved, file);
    } else {
        const ptree reply = parse(component.execute("<id" + makeAttribute("tcSaveFilename", file) + "/>"));
        devices = readDevices(reply.get_child("idResult"));
        events = findEvents(reply);
    }
    for (const Device& device : devices) std::cout << device.caption << ": " << device.description << "\n";
    if (devices.empty()) std::cout << "No processors found\n";
    printEvents(events);
    for (const auto& [category, event] : events)
        if (category == "error") errors.push_back(attribute(event, "caption"));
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
        printEvents(findEvents(reply));
        verdicts.insert(verdict);
        if (verdict == "canceled") break;
    }
    for (const char* verdict : {"failed", "canceled", "passed"})
        if (verdicts.count(verdict)) return verdict;
    return "not offered";
}

std::string TestSession::listTests(const std::vector<std::string>& except) const {
    std::set<std::string> names;
    for (const Device& device : devices)
        for (const auto& [test, parameters] : device.tests) names.insert(" " + test);
    for (const std::string& test : except) names.erase(" " + test);
    return std::accumulate(names.begin(), names.end(), std::string());
}

void TestSession::show(const std::string& document) {
    const ptree update = parse(document);
    const std::string operation = update.get("diagUpdate.<xmlattr>.OperationCaption", "");
    if (!operation.empty()) progress.show(operation);
    if (const auto percent = update.get_optional<unsigned int>("diagUpdate.<xmlattr>.percentComplete"))
        progress.show(*percent);
}
