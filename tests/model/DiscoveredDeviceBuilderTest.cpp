/*
 * Checks how a run of property and group calls becomes one device whose property names are paths.
 * Groups nest like a stack, and the device can be fetched only once they are all closed.
 */
#include "model/DiscoveredDeviceBuilder.h"

#include <gtest/gtest.h>

#include "events/Evt.h"

namespace {

TEST(DiscoveredDeviceBuilderTest, GroupsLeadTheNamesAddedInThem) {
    DiscoveredDeviceBuilderImpl builder("p1", DeviceType::PROCESSOR_PACKAGE);
    // Dropped here, outside any group, yet the same name is kept inside group "a" as
    // "a/UNSUPPORTED".
    builder.addProperty("UNSUPPORTED", "1");
    builder.addProperty("x", "1");
    builder.startGroup("a");
    builder.startGroup("b");
    builder.addProperty("x", "2");
    builder.endGroup();
    builder.addProperty("UNSUPPORTED", "3");
    EXPECT_THROW(builder.getDiscoveredDevice(), std::domain_error);
    builder.endAllGroups();
    EXPECT_THROW(builder.endGroup(), std::domain_error);
    // Clashes with the "x" added first; "a/b/x" did not, since its groups are part of the name.
    EXPECT_THROW(builder.addProperty("x", "4"), std::invalid_argument);
    EXPECT_THROW(builder.addProperty("", "5"), std::invalid_argument);
    EXPECT_EQ(builder.getDiscoveredDevice(),
              DiscoveredDevice("p1", DeviceType::PROCESSOR_PACKAGE,
                               {Property("x", "1"), Property("a/b/x", "2"), Property("a/UNSUPPORTED", "3")}));
}

TEST(DiscoveredDeviceBuilderTest, AMissingValueIsReplacedByTheTextThatTellsWhy) {
    DiscoveredDeviceBuilderImpl builder("p1", DeviceType::PROCESSOR_PACKAGE);
    // The event displaces the value "7" and is kept in the device's status, whereas the empty
    // value below adds no event.
    builder.addProperty("failed", "7", Evt::operationException);
    builder.addProperty("empty", "");
    const DiscoveredDevice device = builder.getDiscoveredDevice();
    EXPECT_EQ(device.getPropertyValue("failed"), Property::INVALID);
    EXPECT_EQ(device.getPropertyValue("empty"), Property::NOT_AVAILABLE);
    EXPECT_EQ(device.getEventStatus().getAllEvents(), std::vector<Event>{Evt::operationException});
}

}  // namespace
