/*
 * Checks that a repository of discovered devices survives being saved as XML and loaded again, and
 * that damaged or senseless files are refused as a whole. Saving replaces the contents of a text
 * file, with the devices first and the associations after them; loading builds a new repository
 * from such a file and throws when something is wrong. The files lie in memory, so the tests can
 * cut or overwrite them.
 */
#include "datafiles/XML_DiscoveryRepositoryDataSource.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "events/Errors.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "support/MessageOf.h"
#include "support/TextFileInMemory.h"

namespace {

const DeviceType PACKAGE = DeviceType::fromString("processorPackage");
// A type name that fromString() accepts, unlike the "nonsense" further down.
const DeviceType UNSUPPORTED = DeviceType::fromString("UNSUPPORTED");

TEST(XML_DiscoveryRepositoryDataSourceTest, ASavedRepositoryLoadsBackEqual) {
    DiscoveryRepositoryImpl saved;
    // The values are chosen to be hard to store: markup characters, an empty string, control
    // characters and a lone byte E9 beside a valid UTF-8 character. They have to come back byte
    // for byte.
    saved.addDiscoveredDevice(DiscoveredDevice("child", PACKAGE, {Property("a", "<\"1\" & 2>")}));
    saved.addDiscoveredDevice(
        DiscoveredDevice("parent", UNSUPPORTED, {Property("b", ""), Property("c", "\x1B\x1F\xE9 \xC3\xA9")}));
    saved.associate("parent", "child");

    const XML_DiscoveryRepositoryDataSource source;
    TextFileInMemory file("old");
    source.saveRepository(saved, file);
    // Fixes the beginning and the end of the file. The written form of the property "c" lies
    // between them and is left open; the comparison after loading covers it.
    EXPECT_TRUE(
        file.contents.starts_with("<discoveredDevices>\n"
                                  "  <device id=\"child\" type=\"processorPackage\">\n"
                                  "    <property name=\"a\">&lt;\"1\" &amp; 2&gt;</property>\n"
                                  "  </device>\n"
                                  "  <device id=\"parent\" type=\"UNSUPPORTED\">\n"
                                  "    <property name=\"b\"/>\n"))
        << file.contents;
    EXPECT_TRUE(
        file.contents.ends_with("  </device>\n"
                                "  <association parent=\"parent\" child=\"child\"/>\n"
                                "</discoveredDevices>\n"))
        << file.contents;

    const DiscoveryRepositoryPtr loaded = source.loadRepository(file);
    // Stops the test when the identifiers differ, since the loop below looks each of them up in
    // the loaded repository.
    ASSERT_EQ(loaded->getAllDevices(), saved.getAllDevices());
    for (const std::string& identifier : saved.getAllDevices()) {
        EXPECT_EQ(loaded->getDiscoveredDevice(identifier), saved.getDiscoveredDevice(identifier));
        EXPECT_EQ(loaded->getChildren(identifier), saved.getChildren(identifier));
    }

    // Cut off anywhere, even behind the last digit of a value, the file is refused.
    const std::string whole = file.contents;
    // The last character is a line break, and without it the XML is still complete. The loop
    // therefore ends one step earlier, with the final ">" missing.
    for (std::size_t length = 0; length < whole.length() - 1; ++length) {
        file.contents = whole.substr(0, length);
        EXPECT_THROW(source.loadRepository(file), err::XML_ParsingError) << length;
    }
    // A power loss can leave the length without the contents.
    file.contents.assign(whole.length(), '\0');
    EXPECT_THROW(source.loadRepository(file), err::XML_ParsingError);
}

TEST(XML_DiscoveryRepositoryDataSourceTest, AssociationsMayComeFirst) {
    // The association names devices that follow later in the file, so the order must not matter.
    // The unknown element is skipped.
    const TextFileInMemory file(
        "<discoveredDevices><association parent='p' child='c'/><other/>"
        "<device id='c' type='processorPackage'/><device id='p' "
        "type='processorPackage'/></discoveredDevices>");
    EXPECT_EQ(XML_DiscoveryRepositoryDataSource().loadRepository(file)->getParents("c"),
              DeviceIdentifierList{"p"});
}

TEST(XML_DiscoveryRepositoryDataSourceTest, AFaultLoadsNothing) {
    const auto load = [](const std::string& text) {
        XML_DiscoveryRepositoryDataSource().loadRepository(TextFileInMemory(text, "some.xml"));
    };
    const auto loadDevices = [&](const std::string& devices) {
        load("<discoveredDevices>" + devices + "</discoveredDevices>");
    };
    EXPECT_THROW(loadDevices("<device id='a' type='nonsense'/>"), std::invalid_argument);
    // A device without an id and a property without a name are refused in the same way as an
    // unknown type.
    EXPECT_THROW(loadDevices("<device type='processorPackage'/>"), std::invalid_argument);
    EXPECT_THROW(loadDevices("<device id='a' type='processorPackage'><property>1</property></device>"),
                 std::invalid_argument);
    const std::string device = "<device id='a' type='processorPackage'/>";
    // The same device twice is an error and does not replace the first one.
    EXPECT_THROW(loadDevices(device + device), std::domain_error);
    // No device b exists. The test asks for an exception but leaves its type open.
    EXPECT_ANY_THROW(loadDevices(device + "<association parent='a' child='b'/>"));
    EXPECT_EQ(messageOf<std::domain_error>([&] { load("<other/>"); }),
              "XML_DiscoveryRepositoryDataSource::loadRepository(), reading file 'some.xml': file contains "
              "XML with incorrect root element");
}

}  // namespace
