/*
 * Checks on real device nodes that kind and numbers are read from the given path itself, without
 * following a symbolic link.
 */
#include "os/sysfs/Linux_DeviceProperties.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "support/TemporaryDirectory.h"

namespace {

TEST(Linux_DevicePropertiesTest, LooksAtTheNodeItselfAndNotThroughLinks) {
    const TemporaryDirectory directory;
    const std::string link = directory / "link";
    std::filesystem::create_symlink("/dev/null", link);
    Linux_DeviceProperties properties;

    EXPECT_TRUE(properties.isCharacterDevice("/dev/null"));
    EXPECT_FALSE(properties.isBlockDevice("/dev/null"));
    EXPECT_EQ(properties.getDeviceMajorNumber("/dev/null"), 1u);
    EXPECT_EQ(properties.getDeviceMinorNumber("/dev/null"), 3u);
    // The link leads to a character device but is none itself, and its own device numbers read as
    // 0.
    EXPECT_FALSE(properties.isCharacterDevice(link));
    EXPECT_EQ(properties.getDeviceMajorNumber(link), 0u);
    // A missing path throws instead of answering false.
    EXPECT_THROW(properties.isBlockDevice(directory / "missing"), std::exception);
}

}  // namespace
