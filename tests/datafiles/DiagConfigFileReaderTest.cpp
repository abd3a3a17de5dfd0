#include "datafiles/DiagConfigFileReader.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include <stdexcept>

#include "support/TemporaryDirectory.h"
#include "support/TextFileInMemory.h"

namespace {

DiagConfigFileReader readerOf(const std::string& text) {
    return DiagConfigFileReader(boost::make_shared<TextFileInMemory>(text));
}

TEST(DiagConfigFileReaderTest, AComponentIsFoundByItsName) {
    const auto reader = readerOf(
        "<any>"
        "<tc name='cpu_test' debug='1'><x name='fan' disable='0'/><y name='fan' disable='1'/>"
        "<x name='disk' disable='true'/></tc>"
        "<tc name='cpu' debug='2'><x name='slot' disable='1'/></tc>"
        "</any>");
    EXPECT_FALSE(reader.isFactoryMode());
    EXPECT_EQ(reader.getTCDebugFlagLevel("cpu"), 2);
    EXPECT_EQ(reader.getTCDebugFlagLevel("disk"), 0);
    EXPECT_TRUE(reader.isDeviceDiscoveryDisabled("cpu", "fan"));
    EXPECT_FALSE(reader.isDeviceDiscoveryDisabled("cpu", "disk"));
    // Only the first entry that contains the name counts.
    EXPECT_FALSE(reader.isDeviceDiscoveryDisabled("cpu", "slot"));
}

TEST(DiagConfigFileReaderTest, ABadDebugLevelIsNone) {
    for (const char* level : {"4", "-1", "+1", " 2", "x", "", "65537"})
        EXPECT_EQ(
            readerOf("<d><tc name='cpu' debug='" + std::string(level) + "'/></d>").getTCDebugFlagLevel("cpu"),
            0)
            << level;
}

TEST(DiagConfigFileReaderTest, ReadsTheFileWhenItIsThere) {
    const TemporaryDirectory directory;
    const DiagConfigFileReader reader(boost::make_shared<TextFileAccessor>(directory / "diagconfig.xml"));
    EXPECT_THROW(reader.isFactoryMode(), std::invalid_argument);
    directory.write("diagconfig.xml", "<d><factory/></d>");
    EXPECT_TRUE(reader.isFactoryMode());
    directory.write("diagconfig.xml", "");
    EXPECT_TRUE(reader.isFactoryMode());  // read once
    EXPECT_FALSE(readerOf("").isFactoryMode());
}

}  // namespace
