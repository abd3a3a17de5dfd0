/*
 * Builds sysfs trees in a fake file system and checks how the browser recognises NVMe drives and
 * accelerators, USB disks, input devices and crypto tokens. The helpers write the directories and
 * attribute files a driver would show, then each test asks the browser and compares paths or
 * flags. The fake also records which directories were listed, which lets a test prove that an
 * answer was remembered. Files must be written before the query that needs them, since some
 * answers are kept.
 */
#include "os/sysfs/SysfsBrowserFixture.h"

namespace {

const std::string NAMESPACE = "/sys/class/block/nvme0n1/";
const std::string USB_STORAGE = "/sys/bus/usb/drivers/usb-storage/";

class Linux_sysfsBrowserDevicesTest : public SysfsBrowserFixture {
protected:
    /// A disk behind a USB port, as the driver shows it.
    std::string addUSB_Disk(const std::string& port, const std::string& host, const std::string& name,
                            const std::string& vendor, const std::string& product) {
        // Port "1-2" with host "6" gives "1-2:1.0/host6/target6:0:0/6:0:0:0/" below the driver's
        // directory.
        const std::string unit =
            USB_STORAGE + port + ":1.0/host" + host + "/target" + host + ":0:0/" + host + ":0:0:0/";
        fileSystem.write(unit + "block/" + name + "/");
        // The identifiers belong to the port, not to its interface ":1.0", so the browser has to
        // get from the storage path back to the port name to read them.
        fileSystem.write("/sys/bus/usb/drivers/usb/" + port + "/idVendor", vendor + "\n");
        fileSystem.write("/sys/bus/usb/drivers/usb/" + port + "/idProduct", product + "\n");
        return unit;
    }
    // Class 03 with subclass 01 marks a boot input device; protocol 01 is a keyboard and 02 a
    // mouse.
    void addInput(const std::string& directory, const std::string& protocol) {
        fileSystem.write(directory + "bInterfaceClass", "03\n");
        fileSystem.write(directory + "bInterfaceSubClass", "01\n");
        fileSystem.write(directory + "bInterfaceProtocol", protocol + "\n");
    }
};

// The identifiers are written to identifiersBelow, relative to the namespace's directory. The two
// flags aren't opposites: a boot controller is neither accelerator nor drive.
struct AcceleratorCase {
    const char* name;
    const char* identifiersBelow;
    const char* deviceID;
    bool isAccelerator;
    bool isDrive;
};

// The first three rows differ only in how deep the controller's identifiers lie. An unlisted board
// counts as a drive, and so does a namespace whose identifiers stand in its own directory, where
// they aren't looked for.
const AcceleratorCase ACCELERATOR_CASES[] = {
    {"Accelerator", "device/", "0x0010", true, false},
    {"OlderTree", "device/device/", "0x0010", true, false},
    {"MultipathTree", "device/nvme0/device/", "0x0010", true, false},
    {"BootController", "device/", "0x0011", false, false},
    {"UnknownBoard", "device/", "0x0012", false, true},
    {"NoIdentifiers", "", "0x0010", false, true},
};

class AcceleratorTest : public Linux_sysfsBrowserDevicesTest,
                        public testing::WithParamInterface<AcceleratorCase> {};

TEST_P(AcceleratorTest, IsTakenFromTheBoardList) {
    writeBoardList({{"80860010", "NVMe IO Accelerator"}, {"80860011", "NVMe Boot Controller"}});
    addIdentifiers(NAMESPACE + GetParam().identifiersBelow, "0x8086", GetParam().deviceID);
    EXPECT_EQ(browser.isNVMeIO_Accelerator(NAMESPACE), GetParam().isAccelerator);
    EXPECT_EQ(browser.isNonNVMeIO_Accelerator(NAMESPACE), GetParam().isDrive);
}

INSTANTIATE_TEST_SUITE_P(, AcceleratorTest, testing::ValuesIn(ACCELERATOR_CASES),
                         [](const auto& info) { return info.param.name; });

TEST_F(Linux_sysfsBrowserDevicesTest, NVMeDrivesHaveThePCI_AddressOfTheirController) {
    // The address is taken from the link's target: "0001:3b:02.1" means domain 1, bus 0x3B, device
    // 2, function 1.
    fileSystem.link(NAMESPACE + "device/device", "../../../0001:3b:02.1");
    fileSystem.link("/sys/class/block/nvme1n1/device/nvme1/device", "../../../0000:3c:00.0");
    // Bus 0x13C doesn't fit into a byte, which makes the lookup throw.
    fileSystem.link("/sys/class/block/nvme2n1/device/device", "../../../0000:13c:00.0");
    // Domain 0x10001 doesn't fit into 16 bits; unlike the bad bus, this is answered with false.
    fileSystem.link("/sys/class/block/nvme3n1/device/device", "../../../10001:84:00.0");
    UINT16 domain = 9;
    // No address below contains a 9, so the values show whether a failed call wrote to its
    // outputs. The failing calls therefore come before the successful ones.
    UINT8 bus = 9, device = 9, function = 9;
    const auto getAddress = [&] { return std::vector<int>{domain, bus, device, function}; };

    for (const char* const name : {"sda", "nvme3n1"})
        EXPECT_FALSE(browser.getNvmePciAccessInfo(name, domain, bus, device, function)) << name;
    EXPECT_THROW(browser.getNvmePciAccessInfo("nvme2n1", domain, bus, device, function), std::exception);
    EXPECT_EQ(getAddress(), std::vector<int>({9, 9, 9, 9}));
    EXPECT_TRUE(browser.getNvmePciAccessInfo("nvme0n1", domain, bus, device, function));
    EXPECT_EQ(getAddress(), std::vector<int>({1, 0x3B, 2, 1}));
    EXPECT_TRUE(browser.getNvmePciAccessInfo("nvme1n1", domain, bus, device, function));
    EXPECT_EQ(getAddress(), std::vector<int>({0, 0x3C, 0, 0}));
}

TEST_F(Linux_sysfsBrowserDevicesTest, USB_DisksLeadToTheirDevice) {
    // "sdaa" begins with "sda" and is listed first, so comparing only the beginning of names would
    // lead to port 1-2 instead of 2-1.4.
    const std::string first = addUSB_Disk("1-2", "6", "sdaa", "0001", "0002");
    const std::string second = addUSB_Disk("2-1.4", "7", "sda", "0001", "0002");
    EXPECT_EQ(browser.findUSB_Devices(), (Paths{first, second}));

    EXPECT_EQ(browser.getUSBDevicePath("/dev/sda"), "/sys/bus/usb/drivers/usb/2-1.4/");
    EXPECT_EQ(browser.getUSBDevicePath("/dev/sdb"), "");
    EXPECT_EQ(browser.getUSBDevicePath("/dev/sda/1"), "");
    // With the record of listings emptied, the repeated query has to be answered from what the
    // browser remembers, without listing a directory.
    fileSystem.listed.clear();
    EXPECT_EQ(browser.getUSBDevicePath("/dev/sda"), "/sys/bus/usb/drivers/usb/2-1.4/");
    EXPECT_EQ(fileSystem.listed, Paths());
}

TEST_F(Linux_sysfsBrowserDevicesTest, InternalRemovableDrivesAreListed) {
    fileSystem.write("internalremovabledrivelist.xml",
                     "<internalRemovableDriveList><sdcard id=\"04245fba\" name=\"SD\"/>"
                     "<flashdrive id=\"0781a7c1\" name=\"Flash\"/></internalRemovableDriveList>");
    // Vendor and product together form the id of the list: "0424" and "5fba" give "04245fba".
    addUSB_Disk("1-1", "1", "sda", "0424", "5fba");
    addUSB_Disk("1-2", "2", "sdb", "0781", "a7c1");
    // The vendor is that of the listed flash drive, but the product differs, so the disk isn't
    // internal.
    addUSB_Disk("1-3", "3", "sdc", "0781", "ffff");
    std::string kinds;
    for (const char* disk : {"/dev/sda", "/dev/sdb", "/dev/sdc"})
        kinds += std::to_string(browser.isSD_Card(disk)) + std::to_string(browser.isFlashDrive(disk)) +
                 std::to_string(browser.isNonInternalRemovableDrive(disk)) + " ";
    // Each group holds the flags for SD card, flash drive and non-internal drive, in that order;
    // exactly one is set per disk.
    EXPECT_EQ(kinds, "100 010 001 ");
}

TEST_F(Linux_sysfsBrowserDevicesTest, InputDevicesComeFromTheFirstDriverThatHasAny) {
    const std::string oldDriver = "/sys/bus/usb/drivers/hid/";
    const std::string newDriver = "/sys/bus/usb/drivers/usbhid/";
    addInput(oldDriver + "1-1:1.0/", "01");
    EXPECT_EQ(browser.getUSB_Keyboards(), Paths{oldDriver + "1-1:1.0/"});
    // Once usbhid has an input device, hid is no longer searched. The driver is chosen before the
    // protocol is looked at, so the keyboard under hid disappears although usbhid has only a
    // mouse.
    addInput(newDriver + "1-2:1.0/", "02");
    // The attributes are those of a mouse, but the name isn't that of a USB interface, so the
    // entry must be left out.
    addInput(newDriver + "module/", "02");
    EXPECT_EQ(browser.getUSB_Keyboards(), Paths());
    EXPECT_EQ(browser.findUSB_Mice(), Paths{newDriver + "1-2:1.0/"});
}

TEST_F(Linux_sysfsBrowserDevicesTest, CryptoTokensAreKnownByTheirProductText) {
    fileSystem.write("/sys/bus/usb/devices/1-1/product", "The CrypToken 2\n");
    // Only the case of one letter differs, and that is enough for no match.
    fileSystem.write("/sys/bus/usb/devices/1-2/product", "The Cryptoken 2\n");
    EXPECT_EQ(browser.getCryptoUSBPaths(), Paths{"/sys/bus/usb/devices/1-1/"});
}

}  // namespace
