#include "TestSession.h"

#include <boost/property_tree/ptree.hpp>
#include <boost/property_tree/xml_parser.hpp>

#include <algorithm>
#include <iostream>
#include <set>
#include <sstream>

namespace {

using boost::property_tree::ptree;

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

}  // namespace

const std::vector<std::string> TestSession::STANDARD_TESTS = {"FloatingPointOperation", "Integer64Operation",
                                                              "TemperatureCheck",       "L1_CacheCoherency",
                                                              "L2_CacheCoherency",      "L3_CacheCoherency"};

TestSession::TestSession(const LoadedComponent& component, const std::string& saveFilename)
    : component(component), saveFilename(saveFilename) {
    const ptree reply = parse(component.execute("<id tcSaveFilename=\"" + saveFilename + "\"/>"));
    for (const auto& [tag, element] : reply.get_child("idResult")) {
        if (tag != "device") continue;
        Device device = {attribute(element, "name"), attribute(element, "caption"), {}};
        for (const auto& [childTag, child] : element)
            if (childTag == "test") device.tests.push_back(attribute(child, "name"));
        std::cout << device.caption << ": " << attribute(element, "description") << "\n";
        devices.push_back(device);
    }
    if (devices.empty()) std::cout << "No processors found\n";
    printEvents(reply);
    std::cout << std::endl;
}

std::string TestSession::run(const std::string& test) const {
    std::set<std::string> verdicts;
    for (const Device& device : devices) {
        if (std::find(device.tests.begin(), device.tests.end(), test) == device.tests.end()) continue;
        std::cout << test << " on " << device.caption << std::endl;
        const ptree reply =
            parse(component.execute("<runTest tcLoadFilename=\"" + saveFilename + "\" test=\"" + test +
                                    "\" device=\"" + device.name + "\"/>"));
        const std::string verdict = reply.get("testResult.<xmlattr>.currentState", "failed");
        std::cout << "\r  " << verdict << " in " << reply.get("testResult.<xmlattr>.testTime", "no time")
                  << "\n";
        printEvents(reply);
        verdicts.insert(verdict);
    }
    for (const char* verdict : {"failed", "canceled", "passed"})
        if (verdicts.count(verdict)) return verdict;
    return "not offered";
}

void TestSession::show(const std::string& document) {
    const ptree update = parse(document);
    const std::string percent = update.get("diagUpdate.<xmlattr>.percentComplete", "");
    const std::string operation = update.get("diagUpdate.<xmlattr>.OperationCaption", "");
    if (!percent.empty()) std::cout << "\r  " << percent << " %  " << std::flush;
    if (!operation.empty()) std::cout << "\r  " << operation << std::endl;
}
