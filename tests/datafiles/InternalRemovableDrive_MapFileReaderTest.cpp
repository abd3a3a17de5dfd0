/*
 * Checks the look-up of SD cards and flash drives by identifier, with the XML given in memory. The
 * list is read when the reader is constructed, so a bad file shows as an exception there, while a
 * missing one gives a reader that knows no drives.
 */
#include "datafiles/InternalRemovableDrive_MapFileReader.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include <stdexcept>

#include "support/TextFileInMemory.h"

namespace {

void load(const std::string& text) {
    InternalRemovableDrive_MapFileReader reader(boost::make_shared<TextFileInMemory>(text));
}

TEST(InternalRemovableDrive_MapFileReaderTest, KnowsDrivesByTheirIdentifier) {
    const InternalRemovableDrive_MapFileReader reader(boost::make_shared<TextFileInMemory>(
        "<internalRemovableDriveList><sdcard id='1a2b3c4d' name='Internal SD'/>"
        "<flashdrive id='2' name='first'/><flashdrive id='2' name='second'/><flashdrive id='3'/>"
        "</internalRemovableDriveList>"));
    std::string name = "unchanged";
    // The identifier belongs to an SD card, so it is no flash drive. Both failed look-ups must
    // leave the caller's name as it was; the second fails because letter case counts.
    EXPECT_FALSE(reader.isFlashDrive("1a2b3c4d", name));
    EXPECT_FALSE(reader.isSD_Card("1A2B3C4D", name));
    EXPECT_EQ(name, "unchanged");
    EXPECT_TRUE(reader.isSD_Card("1a2b3c4d", name));
    EXPECT_EQ(name, "Internal SD");
    EXPECT_TRUE(reader.isFlashDrive("2", name));
    // Of two entries with the same identifier, the first one counts.
    EXPECT_EQ(name, "first");
    EXPECT_TRUE(reader.isFlashDrive("3", name));
    // An entry without a name is still found, and the former "first" is overwritten.
    EXPECT_EQ(name, "");
}

TEST(InternalRemovableDrive_MapFileReaderTest, OnlyAMissingFileIsNoError) {
    const InternalRemovableDrive_MapFileReader reader(
        boost::make_shared<TextFileAccessor>("no/such/file.xml"));
    std::string name;
    EXPECT_FALSE(reader.isSD_Card("", name));
    EXPECT_THROW(load(""), std::runtime_error);
    EXPECT_THROW(load("<internalRemovableDriveList><sdcard id='1'/><disk/></internalRemovableDriveList>"),
                 std::runtime_error);
}

}  // namespace
