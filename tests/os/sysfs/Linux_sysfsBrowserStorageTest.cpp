/*
 * Checks how the browser sorts SCSI devices by the driver of their host, and how it finds the type
 * and address of storage controllers. Hosts, devices and PCI functions are linked only by the host
 * number in their directory names, so the helpers take that number as text and build matching
 * paths from it. Controller types come from the board list, which has to be written before the
 * first lookup because the result is kept. A lookup that fails isn't kept.
 */
#include "os/sysfs/SysfsBrowserFixture.h"

namespace {

const std::string HOSTS = "/sys/class/scsi_host/";
const std::string SCSI_DEVICES = "/sys/bus/scsi/devices/";
const std::string PCI_DRIVERS = "/sys/bus/pci/drivers/";

class Linux_sysfsBrowserStorageTest : public SysfsBrowserFixture {
protected:
    /// A host with one disk.
    void addHost(const std::string& number, const std::string& driver) {
        fileSystem.write(HOSTS + "host" + number + "/proc_name", driver + "\n");
        // Type 0 is a disk in the SCSI standard.
        fileSystem.write(SCSI_DEVICES + number + ":0:0:0/type", "0\n");
    }
    static std::string getDisk(const std::string& hostNumber) {
        return SCSI_DEVICES + hostNumber + ":0:0:0/";
    }

    /// A controller function that serves hosts.
    void addController(const std::string& driver, const std::string& address, const std::string& deviceID,
                       const Paths& hosts) {
        const std::string function = PCI_DRIVERS + driver + "/" + address + "/";
        addIdentifiers(function, "0x1000", deviceID);
        // Without hosts the function has its identifiers but no host directory, a case the
        // MegaRAID test needs.
        for (const std::string& host : hosts) fileSystem.write(function + "host" + host + "/");
        // A driver's directory also holds entries that aren't PCI functions; the browser has to
        // pass over them.
        fileSystem.write(PCI_DRIVERS + driver + "/bind");
    }
};

TEST_F(Linux_sysfsBrowserStorageTest, DevicesAreSortedByTheDriverOfTheirHost) {
    addHost("1", "ahci");
    addHost("10", "megaraid_sas");
    addHost("2", "mpt2sas");
    addHost("3", "smartpqi");
    addHost("4", "mptspi");
    // Paths are in text order: "10:" stands before "1:" because '0' sorts before ':'. The ahci
    // disk is missing here, and the mpt2sas disk is missing from both lists.
    EXPECT_EQ(browser.findLSI_SCSI_Devices(), (Paths{getDisk("10"), getDisk("3"), getDisk("4")}));
    EXPECT_EQ(browser.findOtherSCSI_Devices(),
              (Paths{getDisk("10"), getDisk("1"), getDisk("3"), getDisk("4")}));
}

TEST_F(Linux_sysfsBrowserStorageTest, DevicesArentListedForNoHost) {
    addHost("1", "mptsas");
    EXPECT_EQ(browser.findOtherSCSI_Devices(), Paths());
    // The only host is ruled out by its driver, so the directory of SCSI devices isn't even
    // listed.
    EXPECT_EQ(fileSystem.listed, Paths{HOSTS});
}

TEST_F(Linux_sysfsBrowserStorageTest, FindsNVMeAndIonicDevices) {
    // A partition and a disk of another kind stand beside the namespace and must not be found.
    for (const char* name : {"nvme0n1", "nvme0n1p1", "sda"})
        fileSystem.write("/sys/class/block/" + std::string(name) + "/");
    for (const char* name : {"0000:3b:00.0", "bind"})
        fileSystem.write(PCI_DRIVERS + "ionic/" + std::string(name) + "/");
    EXPECT_EQ(browser.findNVMe_Devices(), Paths{"/sys/class/block/nvme0n1/"});
    EXPECT_EQ(browser.findIonic_Devices(), Paths{PCI_DRIVERS + "ionic/0000:3b:00.0/"});
}

TEST_F(Linux_sysfsBrowserStorageTest, VirtualMediaIsNoOpticalDrive) {
    fileSystem.write("/a/type", "5\n");
    fileSystem.write("/a/model", "DVD\n");
    fileSystem.write("/b/type", "5\n");
    // Both devices have type 5, the optical one, so only the model text separates them.
    fileSystem.write("/b/model", "vmDisk-CD\n");
    EXPECT_TRUE(browser.isSCSI_OpticalDevice("/a/"));
    EXPECT_FALSE(browser.isSCSI_OpticalDevice("/b/"));
}

TEST_F(Linux_sysfsBrowserStorageTest, BoardListTellsTheTypeOfAController) {
    writeBoardList({{"10000030", "LSI SCSI Controller"}, {"10000072", "CSMI Controller"}});
    addController("mpt2sas", "0000:01:00.0", "0x0030", {"1", "2"});
    // Host 2 is under two functions; the type found under mpt2sas stays, so it reads "LSI SCSI
    // Controller" and not "CSMI Controller".
    addController("mpt3sas", "0000:01:00.0", "0x0072", {"2", "3"});
    // Device 0x0099 isn't in the board list, so host 4 gets "NOT_LSI".
    addController("mpt3sas", "0000:02:00.0", "0x0099", {"4"});

    EXPECT_EQ(browser.getLSI_ControllerType("1"), "LSI SCSI Controller");
    EXPECT_EQ(browser.getLSI_ControllerType("2"), "LSI SCSI Controller");
    EXPECT_EQ(browser.getLSI_ControllerType("3"), "CSMI Controller");
    // The first query has already gathered the types of all hosts, so even host 4, not asked for
    // until now, needs no listing.
    fileSystem.listed.clear();
    EXPECT_EQ(browser.getLSI_ControllerType("4"), "NOT_LSI");
    EXPECT_EQ(fileSystem.listed, Paths());

    struct {
        std::string directory;
        bool isLSI;
        // Host 9 has no controller at all and counts as non-CSMI. The last path names no SCSI
        // device, so it is neither LSI nor non-CSMI, though isNON_LSI_SCSI_Controller is still the
        // plain opposite of the LSI answer.
        bool isNonCSMI;
    } const CASES[] = {{getDisk("1"), true, true},
                       {getDisk("3"), false, false},
                       {getDisk("9"), false, true},
                       {"/sys/class/block/sda/", false, false}};
    for (const auto& expected : CASES) {
        EXPECT_EQ(browser.isLSI_SCSI_Controller(expected.directory), expected.isLSI) << expected.directory;
        EXPECT_EQ(browser.isNON_LSI_SCSI_Controller(expected.directory), !expected.isLSI);
        EXPECT_EQ(browser.isNonCSMI_Device(expected.directory), expected.isNonCSMI) << expected.directory;
    }
}

TEST_F(Linux_sysfsBrowserStorageTest, FailedLookupOfControllersIsRepeated) {
    // An empty device identifier can't be read as a number.
    addController("mptsas", "0000:01:00.0", "", {"1"});
    EXPECT_THROW(browser.getLSI_ControllerType("1"), std::invalid_argument);
    // The second call must throw as well; had the failure left an empty result behind, it would
    // answer with a type.
    EXPECT_THROW(browser.getLSI_ControllerType("1"), std::invalid_argument);
}

TEST_F(Linux_sysfsBrowserStorageTest, MegaRaidControllersGiveTheirFirstHost) {
    // Of hosts 4 and 5, the first one is reported.
    addController("megaraid_sas", "0000:5e:00.1", "0x0014", {"4", "5"});
    // A function without a host is left out of the list.
    addController("megaraid_sas", "0001:06:1f.0", "0x0014", {});
    // The list starts with one element to show that results are appended: it ends with two, and
    // the new one is at index 1.
    std::vector<storage::MegaRaidAccessInfo> controllers(1);
    browser.getMegaRaid_ControllerList(PCI_DRIVERS + "megaraid_sas/", controllers);
    ASSERT_EQ(controllers.size(), 2u);
    const storage::MegaRaidAccessInfo& found = controllers[1];
    EXPECT_EQ(
        std::vector<unsigned int>({found.domain, found.bus, found.device, found.function, found.hostNumber}),
        std::vector<unsigned int>({0, 0x5E, 0, 1, 4}));
}

TEST_F(Linux_sysfsBrowserStorageTest, RecognisesLogicalUnitAndGenericNode) {
    fileSystem.write(getDisk("1") + "scsi_generic/sg2/");
    EXPECT_TRUE(browser.isSpecificSCSI_GenericDevice(getDisk("1"), "sg2"));
    EXPECT_FALSE(browser.isSpecificSCSI_GenericDevice(getDisk("1"), "sg1"));

    // Without a lunid file there is no text to read a number from, which is an error and not a
    // mismatch.
    EXPECT_THROW(browser.isSpecificSCSI_LUN_Host(getDisk("1"), "1", 0), std::invalid_argument);
    // The text is hexadecimal, so 0x10 matches unit 16 and not 10.
    fileSystem.write(getDisk("1") + "lunid", "0x10\n");
    EXPECT_TRUE(browser.isSpecificSCSI_LUN_Host(getDisk("1"), "1", 16));
    EXPECT_FALSE(browser.isSpecificSCSI_LUN_Host(getDisk("1"), "1", 10));
    // The unit is right, but the device belongs to host 1.
    EXPECT_FALSE(browser.isSpecificSCSI_LUN_Host(getDisk("1"), "2", 16));
}

}  // namespace
