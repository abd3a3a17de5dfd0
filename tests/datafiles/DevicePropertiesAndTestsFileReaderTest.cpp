#include "datafiles/DevicePropertiesAndTestsFileReader.h"

#include <gtest/gtest.h>

#include "datafiles/DiagConfigFileReader.h"
#include "events/Errors.h"
#include "support/MessageOf.h"
#include "support/TextFileInMemory.h"

namespace {

const DeviceType PACKAGE = DeviceType::PROCESSOR_PACKAGE;

/// The device of a list with nothing else in it.
std::string makeList(const std::string& device) {
    return "<DevicePropertiesAndTestsList><TestComponent name='memory'><Odd/></TestComponent>"
           "<TestComponent name='cpu'><Device type='processorPackage'>" +
           device + "</Device></TestComponent><Odd/></DevicePropertiesAndTestsList>";
}

class DevicePropertiesAndTestsFileReaderTest : public testing::Test {
protected:
    DevicePropertiesAndTestsFileReader makeReader(const std::string& component = "cpu") const {
        return DevicePropertiesAndTestsFileReader(list, boost::make_shared<DiagConfigFileReader>(diagConfig),
                                                  component);
    }
    /// Names in the order of the result: a group ends in "/", a test begins with "!".
    std::string query(const std::string& product = "", const std::string& component = "cpu",
                      const DeviceType& type = PACKAGE) const {
        std::string names;
        const auto result = makeReader(component).getDevicePropertiesAndTests(type, product);
        for (const auto& property : result.properties)
            names += property.name + (property.isGroup ? "/ " : " ");
        for (const auto& test : result.tests) names += "!" + test.name + " ";
        return names;
    }

    boost::shared_ptr<TextFileInMemory> diagConfig = boost::make_shared<TextFileInMemory>("<c/>");
    boost::shared_ptr<TextFileInMemory> list = boost::make_shared<TextFileInMemory>("");
};

TEST_F(DevicePropertiesAndTestsFileReaderTest, AProductAddsToWhatAllShare) {
    list->contents = makeList(
        "<Property name='alpha' Survey='1'/><PropertyGroup name='Zeta'/><Property name='Zeta' Survey='1'/>"
        "<Property name='off' Survey='0'/><Property name='odd' Survey=''/><Test name='t'/>"
        "<Product name='X'><Property name='beta' Survey='1'/><Test name='s'/><Test name='t'/></Product>"
        "<Product name='X'><Property name='later' Survey='1'/></Product>");
    EXPECT_EQ(query(), "Zeta Zeta/ alpha !t ");
    EXPECT_EQ(query("Y"), "Zeta Zeta/ alpha !t ");
    EXPECT_EQ(query("X"), "Zeta Zeta/ alpha beta !s !t ");
    EXPECT_EQ(query("X", "cpu", DeviceType::PROCESSOR_SUBSYSTEM), "");
    list->contents =
        "<DevicePropertiesAndTestsList><TestComponent name='memory'/></DevicePropertiesAndTestsList>";
    EXPECT_EQ(query("X"), "");
}

TEST_F(DevicePropertiesAndTestsFileReaderTest, AProductNamedCommonReplacesTheDevicesOwnList) {
    list->contents = makeList(
        "<Property name='a' Survey='1'/><Product name='common'><Property name='c' Survey='1'/></Product>");
    EXPECT_EQ(query("common"), "c ");
}

TEST_F(DevicePropertiesAndTestsFileReaderTest, FactoryModeListsWhatIsVerified) {
    list->contents = makeList("<Property name='a' ConfigVerify='1'/><Property name='b' ConfigVerify='0'/>");
    diagConfig->contents = "<c><factory/></c>";
    EXPECT_EQ(query(), "a ");
}

TEST_F(DevicePropertiesAndTestsFileReaderTest, TellsWhatIsWrongWithTheFile) {
    const std::string formatInvalid = "DevicePropertiesAndTests.xml format invalid: ";
    const std::pair<std::string, std::string> cases[] = {
        {makeList("<Property name='a'/>"),
         "getRequiredAttribute: " + formatInvalid + "element ( Property ) missing attribute ( Survey )."},
        {makeList("<Test name='2ndRun'/>"),
         "readTests: property name must begin with an alpha character for 2ndRun"},
        {makeList("<Option/>"), "readDevicePropertiesTests: Couldn't find tag: ( Option ) "},
        {makeList("<Product name='X'><Product name='Y'/></Product>"),
         "readProductPropertiesTests: Couldn't find tag...Found: ( Product ) "},
        {"<List/>",
         "readFile: " + formatInvalid + "expected tag ( DevicePropertiesAndTestsList ) but found ( List )."},
        {"<DevicePropertiesAndTestsList><Device/></DevicePropertiesAndTestsList>",
         "readFile: " + formatInvalid + "expected tag ( TestComponent ) but found ( Device )."},
    };
    for (const auto& [contents, message] : cases) {
        list->contents = contents;
        EXPECT_EQ(messageOf<std::domain_error>([&] { query(); }),
                  "DevicePropertiesAndTestsFileReader::" + message);
    }
}

TEST_F(DevicePropertiesAndTestsFileReaderTest, NothingOfAFailedLoadStays) {
    const auto reader = makeReader();
    const std::string end = "</Device><Device type='processorSubsystem'>";
    list->contents = makeList("<Test name='old'/>" + end + "<Option/>");
    EXPECT_THROW(reader.getDevicePropertiesAndTests(PACKAGE, ""), std::domain_error);
    list->contents = makeList("<Test name='new'/>");
    EXPECT_EQ(reader.getDevicePropertiesAndTests(PACKAGE, "").tests.begin()->name, "new");
    reader.getDevicePropertiesAndTests(PACKAGE, "");
    EXPECT_EQ(list->reads, 2);
}

}  // namespace
