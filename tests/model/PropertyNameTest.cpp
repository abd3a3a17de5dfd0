/*
 * Checks the rules for property names, the families of names that take an index, the paths built
 * from names, and the translation of device types to and from text. A family holds the placeholder
 * %1%, which must be filled through operator % before the name can be formatted. Paths join names
 * with a slash and compare by their parts or as a whole. Most refusals are checked by their full
 * message, so a changed wording fails here.
 */
#include "model/PropertyName.h"

#include <gtest/gtest.h>

#include "model/DevicePropertyNames.h"
#include "model/DeviceType.h"
#include "support/MessageOf.h"

namespace {

TEST(PropertyNameTest, RefusesMalformedNames) {
    const std::string invalid =
        "PropertyName ctor: property name contains one or more invalid characters for ";
    EXPECT_EQ(messageOf<std::logic_error>([] { PropertyName(""); }),
              "PropertyName ctor: empty property name");
    EXPECT_EQ(messageOf<std::logic_error>([] { PropertyName("Cache-Size"); }), invalid + "Cache-Size");
    EXPECT_EQ(messageOf<std::logic_error>([] { PropertyName("2Cache"); }),
              "PropertyName ctor: property name must begin with an alpha character for 2Cache");
}

TEST(PropertyNameTest, AFamilyNeedsItsIndexOnce) {
    const PropertyName& port = DevicePropertyNames::PORT_NUMBER;
    // The 3 takes the place of %1%, and the lookup name gets a leading dollar sign. The operator
    // returns a new name, so the shared constant keeps its placeholder.
    EXPECT_EQ((port % 3).getLookupName(), "$port3_Number");
    EXPECT_EQ(port.getUnformattedName(), "port%1%_Number");
    EXPECT_NE(port % 3, port);
    EXPECT_EQ(messageOf<std::logic_error>([&] { port.getFormattedName(); }),
              "PropertyName::getFormattedName() called with format specifier in name, but no index number: "
              "port%1%_Number");
    // The first % has used up the placeholder; the message still quotes the name as it was before.
    EXPECT_EQ(messageOf<std::logic_error>([&] { port % 3 % 4; }),
              "PropertyName operator % used more than once with name: port%1%_Number");
    EXPECT_EQ(messageOf<std::logic_error>([] { PropertyName("port") % 3; }),
              "PropertyName operator % used without format specifier in name: port");
    // Since the operator works only once on a name, two placeholders could never both be filled.
    EXPECT_EQ(messageOf<std::logic_error>([] { PropertyName("a%1%%2%") % 3; }),
              "PropertyName operator % used with more than one format specifier in name: a%1%%2%");
    // The constructor lets a lone percent sign through, and formatting is what refuses it. A
    // doubled one stands for a single literal sign.
    EXPECT_EQ(messageOf<std::logic_error>([] { PropertyName("a%").getFormattedName(); }),
              "PropertyName::getFormattedName() called when format string is malformed: a%");
    EXPECT_EQ(PropertyName("a%%b").getFormattedName(), "a%b");
}

TEST(PropertyNameTest, FormsPaths) {
    const FullPropertyName cache = FullPropertyName(PropertyName("processor")) / PropertyName("cache");
    EXPECT_EQ((cache / cache).getFormattedName(), "processor/cache/processor/cache");
    // A slash inside one name counts as a path separator, so both ways of building the path are
    // equal.
    EXPECT_EQ(cache, FullPropertyName(PropertyName("processor/cache")));
    EXPECT_LT(cache, FullPropertyName(PropertyName("processors")));
    FullPropertyName twice = cache;
    // The argument is the very list that grows, so append() must take just the two names present
    // at the start: 2 + 2 = 4.
    twice.append(twice);
    EXPECT_EQ(twice.getListOfPropertyNames().size(), 4u);
}

TEST(DeviceTypeTest, TranslatesBothWays) {
    EXPECT_EQ(DeviceType::toString(DeviceType()), "UNSUPPORTED");
    EXPECT_TRUE(DeviceType::fromString("processorPackage") == DeviceType::PROCESSOR_PACKAGE);
    EXPECT_LT(DeviceType(DeviceType::TEMP_GROUP), DeviceType(DeviceType::TEMP));
    // The lookup is case-sensitive: the same word with a small "p" is found above.
    EXPECT_EQ(messageOf<std::logic_error>([] { DeviceType::fromString("ProcessorPackage"); }),
              "DeviceType::fromString(): typeName not found in list of known TypeNames");
    EXPECT_EQ(
        messageOf<std::logic_error>([] { DeviceType::toString(static_cast<DeviceType::DeviceTypeID>(74)); }),
        "DeviceType::toString(): deviceTypeID not found in map of known TypeNames");
}

}  // namespace
