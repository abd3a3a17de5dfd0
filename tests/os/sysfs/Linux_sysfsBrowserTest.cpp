/*
 * Checks the browser's basic listing and reading of sysfs, and its way from a device's directory
 * to a node under /dev. For the latter, the browser reads "major:minor" from a dev attribute and
 * searches the known nodes for one with the same numbers and kind. Missing entries mostly give
 * empty results, while malformed numbers and wrong arguments throw. The parameterised cases share
 * one set of nodes and differ only in the attributes below one SCSI device.
 */
#include "os/sysfs/Linux_sysfsBrowser.h"

#include "events/Errors.h"
#include "os/sysfs/SysfsBrowserFixture.h"

namespace {

class Linux_sysfsBrowserTest : public SysfsBrowserFixture {};

TEST_F(Linux_sysfsBrowserTest, ListsAndReadsWhatIsThere) {
    // The blanks and the newline around the value have to be gone when it is read.
    fileSystem.write("/sys/class/block/sda/size", " 8 \n");
    fileSystem.write("/sys/class/block/nvme0n1/");
    fileSystem.write("/sys/class/block/nvme0n1p1/");
    // Names that begin with a dot aren't listed.
    fileSystem.write("/sys/class/block/.hidden/");
    EXPECT_EQ(browser.findDevices("/sys/class/block/"),
              (Paths{"/sys/class/block/nvme0n1/", "/sys/class/block/nvme0n1p1/", "/sys/class/block/sda/"}));
    // The pattern is applied to the path with its closing slash; "/$" after the digits keeps the
    // partition nvme0n1p1 out.
    Paths namespaces = browser.findDevicesRegex("/sys/class/block/", "/nvme[\\d]+n[\\d]+/$");
    EXPECT_EQ(namespaces, Paths{"/sys/class/block/nvme0n1/"});
    EXPECT_EQ(browser.getNVMeDevicePaths(namespaces), std::set<std::string>{"/dev/nvme0n1"});
    EXPECT_EQ(browser.getDeviceFirstFile("/sys/class/block/sda/"), "size");
    EXPECT_EQ(browser.getDeviceAttribute("/sys/class/block/sda/", "size"), "8");
}

TEST_F(Linux_sysfsBrowserTest, MissingThingsAreEmpty) {
    EXPECT_EQ(browser.findDevices("/sys/missing/"), Paths());
    EXPECT_EQ(browser.getDeviceAttribute("/sys/missing/", "size"), "");
    // Unlike the two calls above, this one has no empty answer: without a first entry it throws.
    EXPECT_THROW(browser.getDeviceFirstFile("/sys/missing/"), std::out_of_range);
    EXPECT_THROW(Linux_sysfsBrowser(fileSystem, connections, Linux_DevicePropertiesPtr()),
                 err::SoftwareAssertionError);
}

const std::string DISK = "/sys/bus/scsi/devices/2:0:0:0/";

// The attributes are written below DISK, and a name that ends in a slash makes an empty directory.
// An empty devicePath means that no node is found.
struct NodeCase {
    const char* name;
    const char* deviceType;
    std::map<std::string, std::string> attributes;
    const char* devicePath;
};

// The numbers 9:9 belong to no node, so a row that reads the wrong attribute ends with an empty
// path. They show that block/dev goes before block/aaa/dev, and that type 20 leads to the generic
// character node although "block" is asked for. In the last row the kind fits, but minor 17 has no
// node.
const NodeCase NODE_CASES[] = {
    {"NamedBlockDirectory", "block", {{"type", "0"}, {"block/sda/dev", "8:16\n"}}, "/dev/disk8"},
    {"BareBlockDirectory", "block", {{"block/dev", "8:16"}, {"block/aaa/dev", "9:9"}}, "/dev/disk8"},
    {"OlderLayout", "block", {{"block:sda/dev", "8:16"}}, "/dev/disk8"},
    {"EmptyBlockDirectory", "block", {{"block/", ""}}, ""},
    {"ZonedDevice",
     "block",
     {{"type", "20"}, {"generic/dev", "8:16"}, {"block/sda/dev", "9:9"}},
     "/dev/char8"},
    {"Tape", "scsi_tape", {{"scsi_tape/st0/dev", "8:16"}, {"block/sda/dev", "9:9"}}, "/dev/char8"},
    {"NoTape", "scsi_tape", {{"block/sda/dev", "8:16"}}, ""},
    {"NoNode", "block", {{"block/sda/dev", "8:17"}}, ""},
};

class DevicePathTest : public Linux_sysfsBrowserTest, public testing::WithParamInterface<NodeCase> {};

TEST_P(DevicePathTest, IsTheFirstNodeWithNumbersAndKind) {
    // The first path has no node behind it, and both kinds have a device 8:16.
    connections.device("/dev/broken");
    addNode("/dev/char8", {'c', 8, 16});
    addNode("/dev/disk8", {'b', 8, 16});
    // Kind and numbers equal those of the node before, so only the order decides.
    addNode("/dev/disk8-again", {'b', 8, 16});
    for (const auto& [name, text] : GetParam().attributes) fileSystem.write(DISK + name, text);
    EXPECT_EQ(browser.getDevicePath(DISK, GetParam().deviceType), GetParam().devicePath);
}

INSTANTIATE_TEST_SUITE_P(, DevicePathTest, testing::ValuesIn(NODE_CASES),
                         [](const auto& info) { return info.param.name; });

TEST_F(Linux_sysfsBrowserTest, DevicePathRefusesOtherTypesAndMalformedNumbers) {
    EXPECT_THROW(browser.getDevicePath(DISK, "char"), std::exception);
    // An attribute that exists but lacks a number throws, whereas a missing attribute gives an
    // empty path.
    for (const char* text : {"8", "8:x", ""}) {
        fileSystem.write(DISK + "block/sda/dev", text);
        EXPECT_THROW(browser.getDevicePath(DISK, "block"), std::exception) << text;
    }
}

TEST_F(Linux_sysfsBrowserTest, PortIsTheHostThatCarriesTheDevice) {
    addNode("/dev/sdb", {'b', 8, 16});
    fileSystem.write("/sys/class/scsi_host/host1/unique_id", "5\n");
    // The disk of the first host has minor 0, so the search has to go on to the second.
    fileSystem.write("/sys/class/scsi_host/host1/device/target1:0:0/1:0:0:0/block/sda/dev", "8:0");
    fileSystem.write("/sys/class/scsi_host/host2/unique_id", "7\n");
    fileSystem.write("/sys/class/scsi_host/host2/device/target2:0:0/2:0:0:0/block/sdb/dev", "8:16");
    // The answer is the host's unique_id, 7, and not its number, 2.
    EXPECT_EQ(browser.findPortForDevice("/dev/sdb"), "7");
    // The fake properties throw for this unknown node, yet the caller gets an empty text.
    EXPECT_EQ(browser.findPortForDevice("/dev/sdc"), "");
}

}  // namespace
