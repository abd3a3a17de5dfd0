/*
 * Checks how a device is matched by its type and by named filters on its properties, and how
 * identifiers are numbered for each type. The first test narrows one associator step by step, so
 * its later expectations depend on the filter added before them. The second draws from one
 * generator whose counts carry over from call to call.
 */
#include "model/DeviceAssociator.h"

#include <gtest/gtest.h>

#include "model/DeviceIdentifierGenerator.h"

namespace {

const DeviceType PACKAGE = DeviceType::PROCESSOR_PACKAGE;

TEST(DeviceAssociatorTest, MatchesDevicesOfItsTypeThatPassAllFilters) {
    DeviceAssociator associator(PACKAGE);
    const DiscoveredDevice bare("p1", PACKAGE, {});
    EXPECT_TRUE(associator.matchesDevice(bare));
    associator.addFilterPredicate("cores", [](const std::string& value) { return value != "1"; });
    // Both calls throw and leave the first filter in force: "2" still passes below and "1" still
    // fails.
    EXPECT_THROW(associator.addFilterPredicate("cores", {}), std::invalid_argument);
    EXPECT_THROW(associator.addFilterPredicate("1", {}), std::invalid_argument);

    EXPECT_FALSE(associator.matchesDevice(bare));
    EXPECT_TRUE(associator.matchesDevice({"p1", PACKAGE, {Property("cores", "2")}}));
    EXPECT_FALSE(associator.matchesDevice({"p1", PACKAGE, {Property("cores", "1")}}));
    // The predicate refuses nothing but "1", so this refusal comes from the text that stands for a
    // missing value.
    EXPECT_FALSE(associator.matchesDevice({"p1", PACKAGE, {Property("cores", Property::NOT_AVAILABLE)}}));
    EXPECT_FALSE(associator.matchesDevice({"s1", DeviceType::PROCESSOR_SUBSYSTEM, {Property("cores", "2")}}));
}

TEST(DeviceIdentifierGeneratorTest, CountsEachTypeFromOne) {
    DeviceIdentifierGenerator generator;
    EXPECT_EQ(generator.generateIdentifier(PACKAGE), "processorPackage1");
    // An explicit index leaves the count alone: the next generated identifier ends in 2, not 256.
    EXPECT_EQ(generator.generateIdentifierFromIndex(PACKAGE, 255), "processorPackage255");
    EXPECT_EQ(generator.generateIdentifier(PACKAGE), "processorPackage2");
    EXPECT_EQ(generator.generateIdentifier(DeviceType::PROCESSOR_SUBSYSTEM), "processorSubsystem1");
    EXPECT_THROW(generator.generateIdentifier(DeviceType::UNSUPPORTED), std::invalid_argument);
    EXPECT_THROW(generator.generateIdentifierFromIndex(DeviceType::UNSUPPORTED, 1), std::invalid_argument);
}

}  // namespace
