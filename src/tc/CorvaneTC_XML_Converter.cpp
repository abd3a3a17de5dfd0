#include "tc/CorvaneTC_XML_Converter.h"

#include <boost/make_shared.hpp>

#include <set>
#include <stdexcept>

#include "descriptors/TestNames.h"
#include "foundation/Debugger.h"
#include "model/TestParameterNames.h"
#include "xml/XML_ParserStub.h"

namespace {

constexpr char ID_TAG_NAME[] = "id";
constexpr char RUN_TEST_TAG_NAME[] = "runTest";
constexpr char DIAG_RUN_TAG_NAME[] = "diagRun";
constexpr char RUN_DIAGNOSIS_TAG_NAME[] = "runDiagnosis";
constexpr char DEVICE_ACTION_TAG_NAME[] = "deviceAction";
constexpr char TC_SAVE_FILENAME_ATTRIBUTE_NAME[] = "tcSaveFilename";
constexpr char TC_LOAD_FILENAME_ATTRIBUTE_NAME[] = "tcLoadFilename";
constexpr char COMPONENT_ATTRIBUTE_NAME[] = "component";
constexpr char TEST_ATTRIBUTE_NAME[] = "test";
constexpr char DEVICE_ATTRIBUTE_NAME[] = "device";
constexpr char SUB_DEVICE_ATTRIBUTE_NAME[] = "subDevice";

XML_ElementPtr parse(const std::string& text) {
    return XML_ParserStub().parseString(text);
}

void checkTagName(const XML_Element& element, const std::string& expected, const std::string& where) {
    const std::string actual = element.getTagName();
    if (actual != expected)
        throw std::invalid_argument(where + ": I got an '" + actual +
                                    "' element, but I only know how to parse a '" + expected + "' element");
}

/// Takes the attribute out of the list.
std::string extractRequiredAttribute(XML_Attributes& attributes, const std::string& name,
                                     const std::string& where) {
    const XML_Attributes::iterator position = attributes.find(name);
    if (position == attributes.end())
        throw std::invalid_argument(where + ": Required attribute '" + name + "' is missing");
    const std::string value = position->getValue();
    if (value.empty()) throw std::invalid_argument(where + ": Required attribute '" + name + "' is empty");
    attributes.erase(position);
    return value;
}

struct RequiredAttribute {
    const char* name;
    std::string& value;
};

/// Fills the values in their order; gives the attributes that remain.
XML_Attributes readCommand(const XML_Element& command, const std::string& tagName, const std::string& where,
                           const std::vector<RequiredAttribute>& required) {
    checkTagName(command, tagName, where);
    XML_Attributes attributes = command.getAttributes();
    for (const RequiredAttribute& attribute : required)
        attribute.value = extractRequiredAttribute(attributes, attribute.name, where);
    return attributes;
}

void findSelfTest(const XML_Element& test, std::set<std::string>& devices, std::string& loadFilename) {
    const std::string where =
        "void {anonymous}::findSelfTest(XML_ElementPtr, std::set<std::__cxx11::basic_string<char> >&, "
        "std::__cxx11::string&)";
    XML_Attributes attributes = test.getAttributes();
    const std::string testName = extractRequiredAttribute(attributes, TEST_ATTRIBUTE_NAME, where);
    if (testName != TestNames::QUENBYS_ACTIVITY_SIGNAL_TEST &&
        testName != TestNames::QUENBYS_ACTIVITY_RING_TEST &&
        testName != TestNames::QUENBYS_RESET_SIGNAL_TEST &&
        testName != TestNames::QUENBYS_RESET_SIGNAL_TEST_PART_1)
        return;

    dbg::info(0) << "findSelfTest: found drive-carrier test " << testName << std::endl;
    devices.insert(extractRequiredAttribute(attributes, DEVICE_ATTRIBUTE_NAME, where));
    loadFilename = extractRequiredAttribute(attributes, TC_LOAD_FILENAME_ATTRIBUTE_NAME, where);
}

}  // namespace

std::string CorvaneTC_XML_Converter::extractCommandName(const std::string& xmlCommand) {
    return parse(xmlCommand)->getTagName();
}

void CorvaneTC_XML_Converter::parseID_Command(const std::string& xmlCommand, std::string& saveFilename) {
    const XML_ElementPtr command = parse(xmlCommand);
    checkTagName(
        *command, ID_TAG_NAME,
        "virtual void CorvaneTC_XML_Converter::parseID_Command(const string&, std::__cxx11::string&)");
    saveFilename = command->getAttributes()[TC_SAVE_FILENAME_ATTRIBUTE_NAME];
}

void CorvaneTC_XML_Converter::parseRunTestCommand(const std::string& xmlCommand, std::string& loadFilename,
                                                  std::string& testName, std::string& deviceIdentifier,
                                                  TestParameters& parameters) {
    const std::string where =
        "virtual void CorvaneTC_XML_Converter::parseRunTestCommand(const string&, std::__cxx11::string&, "
        "std::__cxx11::string&, std::__cxx11::string&, TestParameters&)";
    const XML_Attributes further = readCommand(*parse(xmlCommand), RUN_TEST_TAG_NAME, where,
                                               {{TC_LOAD_FILENAME_ATTRIBUTE_NAME, loadFilename},
                                                {TEST_ATTRIBUTE_NAME, testName},
                                                {DEVICE_ATTRIBUTE_NAME, deviceIdentifier}});

    for (const XML_Attribute& attribute : further)
        parameters.addParameter(TestParameterNames::TEST_ALGORITHM, attribute.getName(),
                                boost::make_shared<TestParameterValue>(attribute.getValue()));
}

void CorvaneTC_XML_Converter::parseRunDiagnosisCommand(const std::string& xmlCommand,
                                                       std::string& loadFilename,
                                                       std::string& deviceIdentifier,
                                                       std::string& componentName) {
    const std::string where =
        "virtual void CorvaneTC_XML_Converter::parseRunDiagnosisCommand(const string&, "
        "std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&)";
    readCommand(*parse(xmlCommand), RUN_DIAGNOSIS_TAG_NAME, where,
                {{TC_LOAD_FILENAME_ATTRIBUTE_NAME, loadFilename},
                 {DEVICE_ATTRIBUTE_NAME, deviceIdentifier},
                 {COMPONENT_ATTRIBUTE_NAME, componentName}});
}

void CorvaneTC_XML_Converter::parseDeviceActionCommand(const std::string& xmlCommand,
                                                       std::string& loadFilename,
                                                       std::string& deviceIdentifier,
                                                       std::string& subDeviceIdentifier,
                                                       std::string& action) {
    const std::string where =
        "virtual void CorvaneTC_XML_Converter::parseDeviceActionCommand(const string&, "
        "std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&, std::__cxx11::string&)";
    const XML_ElementPtr command = parse(xmlCommand);
    readCommand(*command, DEVICE_ACTION_TAG_NAME, where,
                {{TC_LOAD_FILENAME_ATTRIBUTE_NAME, loadFilename},
                 {DEVICE_ATTRIBUTE_NAME, deviceIdentifier},
                 {SUB_DEVICE_ATTRIBUTE_NAME, subDeviceIdentifier}});

    const std::vector<XML_ElementPtr> children = command->getChildElements();
    if (children.size() != 1)
        throw std::invalid_argument(where + ": " + DEVICE_ACTION_TAG_NAME +
                                    " tag should have one child tag, but instead has " +
                                    std::to_string(children.size()));
    action = children.front()->getTagName();
}

void CorvaneTC_XML_Converter::parseDiagRunBeginCommand(const std::string& tagName,
                                                       const std::string& xmlCommand,
                                                       std::string& loadFilename,
                                                       StringVector& deviceIdentifiers) {
    const std::string where =
        "virtual void CorvaneTC_XML_Converter::parseDiagRunBeginCommand(const string&, const string&, "
        "std::__cxx11::string&, StringVector&)";
    const XML_ElementPtr command = parse(xmlCommand);
    checkTagName(*command, tagName, where);
    const XML_ElementPtr run = command->getChildElements().at(0);
    checkTagName(*run, DIAG_RUN_TAG_NAME, where);
    const std::vector<XML_ElementPtr> tests = run->getChildElements();
    (void)tests.at(0);  // a run without tests is refused

    std::set<std::string> devices;
    for (const XML_ElementPtr& test : tests) findSelfTest(*test, devices, loadFilename);
    deviceIdentifiers.assign(devices.begin(), devices.end());
}

std::string CorvaneTC_XML_Converter::getComponentAttributeValue(const std::string& configurationXML) {
    return parse(configurationXML)->getAttributes()[COMPONENT_ATTRIBUTE_NAME];
}
