#include <gtest/gtest.h>

#include "descriptors/PropertyDescriptorManager.h"
#include "descriptors/TestDescriptorManager.h"
#include "descriptors/TestNames.h"
#include "events/Msg.h"
#include "model/DevicePropertyNames.h"
#include "model/TestParameterNames.h"
#include "support/KeyStringifier.h"

namespace {

namespace P = DevicePropertyNames;

class DescriptorManagersTest : public testing::Test {
protected:
    std::string text(const UserMessage& message) const { return stringifier.getString(message); }

    KeyStringifier stringifier;
};

TEST_F(DescriptorManagersTest, TheFirstRegistrationOfANameStays) {
    DescriptorManagerHelper helper(stringifier);
    EXPECT_EQ(helper.getFriendlyName("name"), "name");
    EXPECT_EQ(helper.getDescription("name"), "");
    helper.insert("name", Msg::ok);
    helper.insert("name", Msg::yes, Msg::no);
    EXPECT_EQ(helper.getFriendlyName("name"), text(Msg::ok));
    EXPECT_EQ(helper.getDescription("name"), text(Msg::no));
    EXPECT_EQ(helper.getFriendlyName("Name"), "Name");
}

TEST_F(DescriptorManagersTest, TestsAndTheirParametersShareTheirCaptions) {
    DescriptorManagerHelper helper(stringifier);
    const TestDescriptorManagerImpl tests(helper);
    const TestParameterDescriptorManagerImpl parameters(helper);
    EXPECT_EQ(tests.getFriendlyName(TestNames::L2_CACHE_COHERENCY), text(Msg::cacheCoherencyTest % "L2"));
    EXPECT_EQ(tests.getFriendlyName(TestNames::TAVO_SELF_TEST), TestNames::TAVO_SELF_TEST);
    EXPECT_EQ(parameters.getFriendlyName(TestParameterNames::TestAlgorithm::RETRIES),
              text(Msg::testParameter_retries));
    EXPECT_EQ(parameters.getFriendlyName(TestNames::THROTTLE_CHECK), text(Msg::throttleCheckTest));
    EXPECT_EQ(tests.getDescription(TestNames::THROTTLE_CHECK), "");
}

TEST_F(DescriptorManagersTest, PropertiesAreCaptionedByTheirTextAndIndex) {
    const PropertyDescriptorManagerImpl properties(stringifier);
    struct Case {
        const char* name;
        PropertyName property;
        std::string caption;
        bool technical;
        bool hexData;
    };
    const Case cases[] = {
        {"Plain", P::SOCKET_DESIGNATION, text(Msg::socketDesignation), false, false},
        {"Technical", P::L1_CACHE_SIZE, text(Msg::l1CacheSize), true, false},
        {"Dump", P::NVRAM_DUMP, text(Msg::nvramDump), true, true},
        {"FirstOfTwoRows", P::TPM_STATUS, text(Msg::statusProperty), false, false},
        {"SerialNumberNotPartNumber", P::CHASSIS_SERIAL_NUMBER, text(Msg::chassisSerialNumber), true, false},
        {"Index", P::FAN_N_FIRMWARE_REVISION % 3, text(Msg::fan_N_FirmwareRevision % 3u), false, false},
        {"NoRow", PropertyName("unheardOf"), "unheardOf", false, false},
        {"NoRowWithIndex", P::BIT_N % 2, "bit2", false, false},
        {"NoRowWithoutIndex", P::BIT_N, "bit%1%", false, false},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        EXPECT_EQ(properties.getFriendlyName(row.property), row.caption);
        EXPECT_EQ(properties.isTechnical(row.property), row.technical);
        EXPECT_EQ(properties.isHexData(row.property), row.hexData);
        EXPECT_EQ(properties.getDescription(row.property), "");
    }
}

}  // namespace
