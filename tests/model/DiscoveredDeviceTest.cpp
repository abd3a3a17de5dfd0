/*
 * Checks the values that properties and devices hold: which characters are replaced, which of
 * several equal names a lookup finds, and when a value counts as present.
 */
#include "model/DiscoveredDevice.h"

#include <gtest/gtest.h>

#include "events/Evt.h"

namespace {

const DeviceType PACKAGE = DeviceType::PROCESSOR_PACKAGE;

TEST(DiscoveredDeviceTest, PropertiesHoldNoControlCharacters) {
    // Tab, line feed, carriage return, \x01 and \x1A each become a question mark, but the escape
    // character \x1B stays.
    Property property(PropertyName("speed"), "a\tb\x1B\r", Evt::badIndex, "cap\n", "\x01\x1A");
    EXPECT_EQ(property.getValue(), "a?b\x1B?");
    EXPECT_EQ(property.getCaption(), "cap?");
    EXPECT_EQ(property.getDescription(), "??");
    property.setValue("\n");
    // Equal, although only the left side was given an event, a caption and a description.
    EXPECT_EQ(property, Property("speed", "?"));
    EXPECT_THROW(Property("", "x"), std::invalid_argument);
    EXPECT_THROW(DiscoveredDevice("", PACKAGE, {}), std::invalid_argument);
}

TEST(DiscoveredDeviceTest, LookupsTakeTheFirstPropertyOfAName) {
    DiscoveredDevice device("p1", PACKAGE, {Property("a", "1", Evt::badIndex), Property("a", "2")});
    // Changes the first "a" in place and leaves the second; the unknown "b" is appended. The first
    // one's event outlives its old value.
    device.setProperty("a", "3");
    device.setProperty("b", "4");
    EXPECT_EQ(device,
              DiscoveredDevice("p1", PACKAGE, {Property("a", "3"), Property("a", "2"), Property("b", "4")}));
    EXPECT_EQ(device.getPropertyValue("a"), "3");
    EXPECT_THROW(device.getPropertyValue("A"), std::invalid_argument);
    EXPECT_EQ(device.getEventStatus().getAllEvents(), std::vector<Event>{Evt::badIndex});
}

TEST(DiscoveredDeviceTest, AValueThatStandsForNoneIsRecognisedInTheCurrentLanguage) {
    const std::string former = Property::NOT_AVAILABLE;
    const DiscoveredDevice device("p1", PACKAGE, {Property("a", former), Property("b", "(keine)")});
    EXPECT_FALSE(device.hasValidProperty("a"));
    // The text is compared at the time of the call, so the stored former text now counts as a real
    // value.
    Property::NOT_AVAILABLE = "(keine)";
    EXPECT_TRUE(device.hasValidProperty("a"));
    EXPECT_FALSE(device.hasValidProperty("b"));
    EXPECT_FALSE(device.hasValidProperty("c"));
    // The text is static, so without this the change would reach later tests in the process.
    Property::NOT_AVAILABLE = former;
}

}  // namespace
