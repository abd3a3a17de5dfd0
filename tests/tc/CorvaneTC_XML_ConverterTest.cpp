#include "tc/CorvaneTC_XML_Converter.h"

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

#include "events/Errors.h"
#include "model/TestParameterNames.h"
#include "support/MessageOf.h"

namespace {

/// Takes every kind of command and gives what was read, joined by blanks.
std::string parse(const std::string& kind, const std::string& xml) {
    CorvaneTC_XML_Converter converter;
    std::string file = "-", a = "-", b = "-", c = "-";
    TestParameters parameters;
    if (kind == "name") return converter.extractCommandName(xml);
    if (kind == "config") return converter.getComponentAttributeValue(xml);
    if (kind == "id") converter.parseID_Command(xml, file);
    if (kind == "runTest") converter.parseRunTestCommand(xml, file, a, b, parameters);
    if (kind == "runDiagnosis") converter.parseRunDiagnosisCommand(xml, file, a, b);
    if (kind == "deviceAction") converter.parseDeviceActionCommand(xml, file, a, b, c);
    if (kind == "diagRunBegin") {
        StringVector devices = {"old"};
        converter.parseDiagRunBeginCommand(kind, xml, file, devices);
        for (const std::string& device : devices) file += " " + device;
        return file;
    }
    return file + " " + a + " " + b + " " + c;
}

struct Reading {
    const char* name;
    const char* kind;
    const char* xml;
    const char* result;
};

const Reading READINGS[] = {
    {"Name", "name", "<runTest a='1'><b/></runTest>", "runTest"},
    {"NoElement", "name", " ", ""},
    {"Component", "config", "<anything component='a/cpu'/>", "a/cpu"},
    {"NoComponent", "config", "<anything/>", ""},
    {"Id", "id", "<id x='1' tcSaveFilename='f.xml'><y/></id>", "f.xml - - -"},
    {"IdWithoutFile", "id", "<id/>", " - - -"},
    {"RunTest", "runTest", "<runTest device='d' test='t&amp;' tcLoadFilename='f'/>", "f t& d -"},
    {"RunDiagnosis", "runDiagnosis", "<runDiagnosis tcLoadFilename='f' device='d' component='c'/>",
     "f d c -"},
    {"DeviceAction", "deviceAction",
     "<deviceAction tcLoadFilename='f' device='d' subDevice='s'><reset/></deviceAction>", "f d s reset"},
    {"DiagRunBegin", "diagRunBegin",
     "<diagRunBegin><diagRun>"
     "<x test='QuenbysResetSignalTest' device='d2' tcLoadFilename='f1'/>"
     "<x test='quenbysActivityRingTest' device='d1' tcLoadFilename='f2'/>"
     "<x test='QuenbysActivitySignalTest' device='d2' tcLoadFilename='f3'/>"
     "<x test='Other'/></diagRun></diagRunBegin>",
     "f3 d1 d2"},
    {"DiagRunBeginOfOtherTests", "diagRunBegin",
     "<diagRunBegin><diagRun><x test='Other'/></diagRun></diagRunBegin>", "-"},
};

TEST(CorvaneTC_XML_ConverterTest, ReadsCommands) {
    for (const Reading& reading : READINGS) {
        SCOPED_TRACE(reading.name);
        EXPECT_EQ(parse(reading.kind, reading.xml), reading.result);
    }
}

TEST(CorvaneTC_XML_ConverterTest, FurtherAttributesOfRunTestBecomeParameters) {
    std::string ignored;
    TestParameters parameters;
    CorvaneTC_XML_Converter().parseRunTestCommand(
        "<runTest retries='2' tcLoadFilename='f' test='t' device='d' empty=''/>", ignored, ignored, ignored,
        parameters);
    const std::string group = TestParameterNames::TEST_ALGORITHM;
    EXPECT_EQ(parameters.getParameterValue(group, "retries"), "2");
    EXPECT_EQ(parameters.getParameterValue(group, "empty"), "");
    for (const char* name : {"tcLoadFilename", "test", "device"})
        EXPECT_EQ(parameters.getParameterState(group, name), TestParameters::DOES_NOT_EXIST) << name;
}

const Reading FAULTS[] = {
    {"OtherCase", "runTest", "<RunTest/>",
     "I got an 'RunTest' element, but I only know how to parse a 'runTest' element"},
    {"FirstMissing", "runTest", "<runTest test='t' device='d'/>",
     "Required attribute 'tcLoadFilename' is missing"},
    {"Empty", "runTest", "<runTest tcLoadFilename='f' test='' device='d'/>",
     "Required attribute 'test' is empty"},
    {"NoAction", "deviceAction", "<deviceAction tcLoadFilename='f' device='d' subDevice='s'/>",
     "deviceAction tag should have one child tag, but instead has 0"},
    {"TwoActions", "deviceAction",
     "<deviceAction tcLoadFilename='f' device='d' subDevice='s'><a/><b/></deviceAction>",
     "deviceAction tag should have one child tag, but instead has 2"},
    {"NoTestName", "diagRunBegin", "<diagRunBegin><diagRun><x test='Other'/><x/></diagRun></diagRunBegin>",
     "Required attribute 'test' is missing"},
};

TEST(CorvaneTC_XML_ConverterTest, RefusesFaultyCommands) {
    for (const Reading& fault : FAULTS) {
        SCOPED_TRACE(fault.name);
        const std::string text = messageOf<std::invalid_argument>([&] { parse(fault.kind, fault.xml); });
        EXPECT_EQ(text.substr(text.rfind("): ") + 3), fault.result);
    }
    EXPECT_THROW(parse("diagRunBegin", "<diagRunBegin/>"), std::out_of_range);
    EXPECT_THROW(parse("diagRunBegin", "<diagRunBegin><diagRun/></diagRunBegin>"), std::out_of_range);
    EXPECT_THROW(parse("name", "runTest"), err::XML_ParsingError);
}

}  // namespace
