/*
 * Checks a repository that keeps devices in the order they arrive and links them as parents and
 * children. The test framework builds a new fixture for each test, so each starts with the same
 * two packages and one subsystem and no associations. The tests then look devices up, link them,
 * merge into them or swap the whole store with another.
 */
#include "model/DiscoveryRepositoryImpl.h"

#include <gtest/gtest.h>

namespace {

const DeviceType PACKAGE = DeviceType::PROCESSOR_PACKAGE;
const DeviceType SUBSYSTEM = DeviceType::PROCESSOR_SUBSYSTEM;

class DiscoveryRepositoryTest : public testing::Test {
protected:
    DiscoveryRepositoryTest() {
        // "p2" goes in before "p1", which tells the order of arrival from a sorted one. Only "p2"
        // has a speed, so a search by speed can tell the two packages apart.
        repository.addDiscoveredDevice({"p2", PACKAGE, {Property("socket", "1"), Property("speed", "9")}});
        repository.addDiscoveredDevice({"p1", PACKAGE, {Property("socket", "1")}});
        repository.addDiscoveredDevice({"s1", SUBSYSTEM, {Property("socket", "1")}});
    }
    // Gives the text of the exception, or an empty string when the association was made. A call
    // that succeeds changes the repository, so the order of calls within a test matters.
    std::string refusal(const std::string& parent, const std::string& child) {
        try {
            repository.associate(parent, child);
            return "";
        } catch (const std::logic_error& error) {
            return error.what();
        }
    }

    DiscoveryRepositoryImpl repository;
};

TEST_F(DiscoveryRepositoryTest, KeepsDevicesInTheirOrderAndTheirIdentifiersUnique) {
    // The type differs, but an identifier may occur only once across all types.
    EXPECT_THROW(repository.addDiscoveredDevice({"p1", SUBSYSTEM, {}}), std::domain_error);
    EXPECT_EQ(repository.getAllDevices(), (DeviceIdentifierList{"p2", "p1", "s1"}));
    EXPECT_EQ(repository.getDiscoveredDevice("p1").getDeviceType(), PACKAGE);
    EXPECT_THROW(repository.getDiscoveredDevice("P1"), std::domain_error);
}

TEST_F(DiscoveryRepositoryTest, AssociatesTwoStoredDevicesOnce) {
    // The order of the checks shows here: "x" is unknown too, but being its own child is reported
    // first. With "x" and "y" both unknown, only the parent is named.
    EXPECT_EQ(refusal("x", "x"),
              "associate: The parent and child cannot be the same device.\nparent = \"x\"\nchild = \"x\"");
    EXPECT_EQ(refusal("x", "y"), "associate: The parent device is not in the repository.\nparent = \"x\"");
    EXPECT_EQ(refusal("s1", "y"), "associate: The child device is not in the repository.\nchild = \"y\"");
    EXPECT_EQ(refusal("s1", "p1"), "");
    EXPECT_EQ(refusal("s1", "p2"), "");
    // The reverse of an existing association is a separate one, so two devices may be each other's
    // parent.
    EXPECT_EQ(refusal("p1", "s1"), "");
    EXPECT_EQ(refusal("s1", "p1"),
              "DiscoveryRepositoryImpl::associate(): the device with identifier 's1' is already a parent of "
              "the device with identifier 'p1'.");
    // Children come in the order they were associated, not in the stored order, where "p2" leads.
    EXPECT_EQ(repository.getChildren("s1"), (DeviceIdentifierList{"p1", "p2"}));
    EXPECT_EQ(repository.getParents("p1"), DeviceIdentifierList{"s1"});
    // An unknown identifier gives an empty list here, while getDiscoveredDevice() throws for one.
    EXPECT_EQ(repository.getParents("x"), DeviceIdentifierList());
}

TEST_F(DiscoveryRepositoryTest, FindsDevicesByTypeAndProperties) {
    // With no properties to match, the type alone decides. When several are given all must match,
    // so "p1", which has the socket but no speed, drops out below.
    EXPECT_EQ(repository.getDevicesOf(PACKAGE, {}), (DeviceIdentifierList{"p2", "p1"}));
    EXPECT_EQ(repository.getDevicesOf(PACKAGE, {Property("socket", "1"), Property("speed", "9")}),
              DeviceIdentifierList{"p2"});
    EXPECT_EQ(repository.getDevicesOf(PACKAGE, {Property("socket", "2")}), DeviceIdentifierList());
    // One value for each device that has the property, with duplicates kept.
    EXPECT_EQ(repository.getDevicePropertyValuesOf(PACKAGE, "socket"), (DeviceIdentifierList{"1", "1"}));
    EXPECT_EQ(repository.getDevicePropertyValuesOf(PACKAGE, "speed"), DeviceIdentifierList{"9"});
}

TEST_F(DiscoveryRepositoryTest, MergesIntoTheFirstMatch) {
    const DiscoveredDevice update("new", PACKAGE, {Property("speed", "7"), Property("cores", "4")});
    EXPECT_FALSE(repository.mergeMatchingDevice(update, {Property("socket", "3")}));
    // Both packages have socket 1, but only the first stored is changed. Speed 9 becomes 7, cores
    // is appended, and the device keeps its identifier "p2" rather than taking "new".
    EXPECT_TRUE(repository.mergeMatchingDevice(update, {Property("socket", "1")}));
    EXPECT_EQ(repository.getDiscoveredDevice("p2"),
              DiscoveredDevice("p2", PACKAGE,
                               {Property("socket", "1"), Property("speed", "7"), Property("cores", "4")}));
    EXPECT_EQ(repository.getDiscoveredDevice("p1"),
              DiscoveredDevice("p1", PACKAGE, {Property("socket", "1")}));
}

TEST_F(DiscoveryRepositoryTest, SwapsDevicesAndAssociations) {
    DiscoveryRepositoryImpl other;
    repository.associate("s1", "p1");
    repository.swap(other);
    EXPECT_EQ(repository.getAllDevices(), DeviceIdentifierList());
    EXPECT_EQ(repository.getChildren("s1"), DeviceIdentifierList());
    EXPECT_EQ(other.getAllDevices().size(), 3u);
    EXPECT_EQ(other.getParents("p1"), DeviceIdentifierList{"s1"});
    // The association counts as a duplicate in its new home, and "p1" can be added afresh to the
    // emptied repository below. Whatever guards against duplicates must therefore be swapped along
    // with the lists.
    EXPECT_THROW(other.associate("s1", "p1"), std::domain_error);
    repository.addDiscoveredDevice({"p1", PACKAGE, {}});
    EXPECT_EQ(repository.getAllDevices(), DeviceIdentifierList{"p1"});
}

TEST_F(DiscoveryRepositoryTest, HoldsAsManyDevicesAsAFileMayList) {
    const int COUNT = 40000;  // for ever, if each were compared with all before it
    for (int i = 0; i < COUNT; ++i) {
        repository.addDiscoveredDevice({std::to_string(i), PACKAGE, {}});
        // Every device becomes a parent of "s1", so its list grows along with the repository. A
        // linear search in either would cost about 40000 * 40000 / 2, or 800 million, comparisons.
        repository.associate(std::to_string(i), "s1");
    }
    EXPECT_EQ(repository.getParents("s1").size(), 40000u);
    EXPECT_TRUE(repository.hasDiscoveredDevice("39999"));
}

}  // namespace
