// Finds devices in the sysfs tree, reads their attributes and maps them to their /dev nodes.
//
// Directories end in "/", those handed in too. Listings are in byte order; what can't be listed or read is
// logged and empty. One thread at a time.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <set>
#include <string>
#include <vector>

#include "datafiles/FileSystemOperations.h"
#include "os/IO_ConnectionOperations.h"
#include "os/sysfs/Linux_DeviceProperties.h"

class Linux_sysfsBrowser : boost::noncopyable {
public:
    typedef std::vector<std::string> Paths;

    /// The two services must outlive the browser.
    Linux_sysfsBrowser(const FileSystemOperations& fileSystem, const IO_ConnectionOperations& connections,
                       Linux_DevicePropertiesPtr deviceProperties);
    virtual ~Linux_sysfsBrowser() {}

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
    virtual std::set<std::string> getNVMeDevicePaths(Paths& sysfsPaths);
    /// cpu10 comes before cpu2; processors that are offline are there too.
    virtual Paths findCPU_Devices();

    Paths findSCSI_Hosts();
    Paths findTargetPath(std::string directory);
    Paths findTargetDevicePath(std::string directory);
    /// The unique identifier of the SCSI host that carries a block device, "" if none does.
    std::string findPortForDevice(const std::string& devicePath);

private:
    // `caller` begins the log line of a failure.
    Paths listOrNone(const std::string& directory, const std::string& caller) const;
    std::string readOrEmpty(const std::string& path, const std::string& caller) const;
    std::string findDeviceNumberFile(const std::string& sysfsDevicePath, const std::string& deviceType) const;
    std::string findNode(UINT32 major, UINT32 minor, bool isCharacterDevice) const;

    const FileSystemOperations& fileSystem;
    const IO_ConnectionOperations& connections;
    Linux_DevicePropertiesPtr deviceProperties;
};
