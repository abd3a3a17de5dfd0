// Finds devices in the sysfs tree, reads their attributes and maps them to their /dev nodes.
//
// Directories end in "/", those handed in too. Listings are in byte order; what can't be listed or read is
// logged and empty. One thread at a time.
#pragma once

#include <boost/function.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <map>
#include <set>
#include <string>
#include <vector>

#include "files/FileSystemOperations.h"
#include "os/IO_ConnectionOperations.h"
#include "os/sysfs/Linux_DeviceProperties.h"
#include "os/sysfs/MegaRaidAccessInfo.h"

class InternalRemovableDrive_MapFileReader;

class Linux_sysfsBrowser : boost::noncopyable {
public:
    typedef std::vector<std::string> Paths;

    /// The type of a SCSI host that no LSI driver claims.
    static constexpr char TYPE_NOT_LSI_SCSI_CONTROLLER[] = "NOT_LSI";

    /// The two services must outlive the browser.
    Linux_sysfsBrowser(const FileSystemOperations& fileSystem, const IO_ConnectionOperations& connections,
                       Linux_DevicePropertiesPtr deviceProperties);
    virtual ~Linux_sysfsBrowser() {}

    // --- Any device ---
    /// One path for each entry of the directory.
    virtual Paths findDevices(std::string directory);
    /// Those in which the pattern is found.
    virtual Paths findDevicesRegex(std::string directory, const std::string& pattern);
    /// Throws std::out_of_range for an empty directory.
    virtual std::string getDeviceFirstFile(const std::string& directory) const;
    /// Without white space at its ends.
    virtual std::string getDeviceAttribute(const std::string& devicePath, std::string attribute) const;
    /// The /dev node of a SCSI device, "" if it has none. The type is "block" or "scsi_tape".
    virtual std::string getDevicePath(const std::string& sysfsDevicePath, const std::string& deviceType);
    /// cpu10 comes before cpu2; processors that are offline are there too.
    virtual Paths findCPU_Devices();

    // --- Storage devices ---
    virtual Paths findSCSI_Devices();
    virtual Paths findATA_Devices();
    virtual Paths findNVMe_Devices();
    virtual Paths findIonic_Devices();
    /// The logical units of USB mass storage.
    virtual Paths findUSB_Devices();
    /// Behind hosts that drive LSI, SmartRAID or MegaRAID controllers.
    virtual Paths findLSI_SCSI_Devices();
    virtual Paths findOtherSCSI_Devices();
    virtual bool isSATA_Device(const std::string& deviceDirectory) const;
    virtual bool isIDE_OpticalDevice(const std::string& deviceDirectory) const;
    virtual bool isSCSI_OpticalDevice(const std::string& deviceDirectory) const;
    virtual bool isSCSI_DirectAccess(const std::string& deviceDirectory) const;
    virtual bool isSCSI_SequentialAccess(const std::string& deviceDirectory) const;
    /// The name is that of the device's generic node, such as "sg2".
    virtual bool isSpecificSCSI_GenericDevice(const std::string& deviceDirectory,
                                              const std::string& genericName) const;
    virtual bool isSpecificSCSI_LUN_Host(const std::string& deviceDirectory, const std::string& hostNumber,
                                         const UINT64& logicalUnit) const;

    // --- SCSI hosts, by their drivers ---
    Paths findSCSI_Hosts();
    std::set<std::string> findSCSI_HostNumbers(const boost::function<bool(const std::string&)>& predicate);
    Paths findTargetPath(std::string directory);
    Paths findTargetDevicePath(std::string directory);
    /// The unique identifier of the SCSI host that carries a block device, "" if none does.
    std::string findPortForDevice(const std::string& devicePath);
    bool isMegaRaid_Host(const std::string& hostDirectory) const;
    bool isMegaRaid_SCSI_Host(const std::string& hostDirectory) const;
    bool isLSI_CSMI_Host(const std::string& hostDirectory) const;
    bool notLSI_Host(const std::string& hostDirectory) const;
    bool isLSI_SCSI_Host(const std::string& hostDirectory) const;
    bool isSmartRaid_SCSI_Host(const std::string& hostDirectory) const;
    bool isUSB_Host(const std::string& hostDirectory) const;
    bool isSCSI_Debug(const std::string& hostDirectory) const;

    // --- SCSI controllers, by the list of PCI boards, whose errors reach the caller ---
    /// The board type of the host's controller. The hosts are looked up once.
    virtual std::string getLSI_ControllerType(std::string hostNumber);
    /// Whether the list knows a board of this driver.
    bool fillLSI_DeviceMap(std::string driverDirectory);
    bool isLSI_SCSI_Controller(const std::string& deviceDirectory);
    bool isNON_LSI_SCSI_Controller(const std::string& deviceDirectory);
    bool isNonCSMI_Device(const std::string& deviceDirectory);
    /// Appends one entry for each controller that has a host.
    void getMegaRaid_ControllerList(std::string driverDirectory,
                                    std::vector<storage::MegaRaidAccessInfo>& controllers);

    // --- NVMe ---
    virtual std::set<std::string> getNVMeDevicePaths(Paths& sysfsPaths);
    /// False, and the outputs untouched, when the device has no PCI address, or one whose domain is too long.
    virtual bool getNvmePciAccessInfo(const std::string& blockDeviceName, UINT16& domain, UINT8& bus,
                                      UINT8& device, UINT8& function);
    virtual bool isNVMeIO_Accelerator(const std::string& blockDirectory) const;
    virtual bool isNVMeIO_Accelerator(const std::string& blockDirectory, std::string& boardType) const;
    virtual bool isNonNVMeIO_Accelerator(const std::string& blockDirectory) const;

    // --- USB ---
    /// The USB device of a disk such as "/dev/sdb", "" for other disks.
    virtual std::string getUSBDevicePath(const std::string& devicePath);
    virtual bool isSD_Card(const std::string& devicePath);
    virtual bool isFlashDrive(const std::string& devicePath);
    virtual bool isNonInternalRemovableDrive(const std::string& devicePath);
    virtual Paths getUSB_Keyboards();
    virtual Paths findUSB_Mice();
    virtual Paths getCryptoUSBPaths();
    Paths getUSB_InputDevicesByInterface(const std::string& interfaceClass,
                                         const std::string& interfaceSubClass,
                                         const std::string& interfaceProtocol);

private:
    /// Domain, bus, device and function of a PCI function.
    static constexpr char PCI_FUNCTION[] =
        "([A-Fa-f0-9]{1,4}):([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,2}).([A-Fa-f0-9]{1})";
    static constexpr char FIND_DEVICES[] = "findDevices() : ";

    struct USB_LogicalUnit {
        std::string usbDevice;
        std::string directory;
    };

    // `caller` begins the log line of a failure.
    Paths listOrNone(const std::string& directory, const std::string& caller) const;
    std::string readOrEmpty(const std::string& path, const std::string& caller) const;

    std::string findDeviceNumberFile(const std::string& sysfsDevicePath, const std::string& deviceType) const;
    std::string findNode(UINT32 major, UINT32 minor, bool isCharacterDevice) const;
    std::string getHostDriver(const std::string& hostDirectory) const;
    Paths findSCSI_DevicesOfHosts(const std::set<std::string>& hostNumbers);
    std::vector<USB_LogicalUnit> findUSB_LogicalUnits();
    Paths readPCI_Identifiers(const std::string& directory) const;
    /// The type of a board that the list knows, by the numbers of its four identifiers.
    bool findBoardType(const std::vector<UINT16>& ids, std::string& boardType) const;
    std::string findNVMeController(const std::string& directory) const;
    std::string readRemovableDriveIdentifier(const std::string& devicePath, const std::string& kind);
    InternalRemovableDrive_MapFileReader& getRemovableDrives();

    const FileSystemOperations& fileSystem;
    const IO_ConnectionOperations& connections;
    Linux_DevicePropertiesPtr deviceProperties;
    boost::shared_ptr<InternalRemovableDrive_MapFileReader> removableDrives;
    std::map<std::string, std::string> lsiControllerTypes;
    bool lsiControllerTypesKnown = false;
    // The last disk that was found on USB.
    std::string cachedDevicePath;
    std::string cachedUSB_Device;
};
