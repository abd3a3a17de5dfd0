/*
 * Walks sysfs by listing directories and filtering the resulting paths by pattern, and ties SCSI
 * devices to their /dev nodes by device number. getDevicePath has findDeviceNumberFile pick the
 * file that holds "major:minor", then has findNode compare that pair with the candidate paths.
 * listOrNone and readOrEmpty turn a failure into a log line and an empty result, so their callers
 * can't tell a missing path from an empty one. findPortForDevice goes the other way round,
 * resolving unit after unit until one has the wanted node.
 */
#include "os/sysfs/Linux_sysfsBrowser.h"

#include <boost/lexical_cast.hpp>
#include <boost/regex.hpp>

#include <algorithm>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace {

const char BLOCK[] = "block";
const char SCSI_TAPE[] = "scsi_tape";
const char HOST_MANAGED_ZONED_BLOCK_DEVICE[] = "20";
const char GET_DEVICE_PATH[] = "Linux_sysfsBrowser::getDevicePath() : ";

bool contains(const std::vector<std::string>& names, const std::string& name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

}  // namespace

Linux_sysfsBrowser::Linux_sysfsBrowser(const FileSystemOperations& fileSystem,
                                       const IO_ConnectionOperations& connections,
                                       Linux_DevicePropertiesPtr deviceProperties)
    : fileSystem(fileSystem), connections(connections), deviceProperties(deviceProperties) {
    // Checked here because findNode uses the pointer without a test of its own.
    if (!deviceProperties)
        throw err::SoftwareAssertionError(
            "Linux_sysfsBrowser::Linux_sysfsBrowser(const FileSystemOperations&, const "
            "IO_ConnectionOperations&, Linux_DevicePropertiesPtr)",
            "Invalid Linux_DeviceProperties pointer in ctor.");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::listOrNone(const std::string& directory,
                                                         const std::string& caller) const {
    try {
        return fileSystem.getDirectoryEntries(directory);
    } catch (const std::exception&) {
        dbg::err(0) << caller << directory << " directory doesn't exist or could not be read" << std::endl;
        return {};
    }
}

std::string Linux_sysfsBrowser::readOrEmpty(const std::string& path, const std::string& caller) const {
    try {
        std::string text = fileSystem.createTextFileAccessor(path)->readContents();
        Utility::trimWhitespace(text);
        return text;
    } catch (const std::exception&) {
        dbg::err(0) << caller << path << " file doesn't exist or could not be read" << std::endl;
        return "";
    }
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findDevices(std::string directory) {
    Paths paths = listOrNone(directory, "Linux_sysfsBrowser::findDevices() : ");
    // Plain files get the slash too, so a path in the result needn't be a directory. The patterns
    // of the finders below count on that slash at the end.
    for (std::string& path : paths) path = directory + path + "/";
    return paths;
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findDevicesRegex(std::string directory,
                                                               const std::string& pattern) {
    // Compiled before the listing, so a malformed pattern throws even when the directory is
    // missing.
    const boost::regex expression(pattern);
    const Paths paths = Utility::filterContainer(findDevices(directory), [&](const std::string& path) {
        // The search covers the whole path, directory included: a pattern that occurs in the
        // directory's own name takes every entry.
        return boost::regex_search(path, expression);
    });
    if (paths.empty())
        dbg::info(0) << "Linux_sysfsBrowser::findDevicesRegex() : Did not find any matching NVMe devices at "
                     << directory << std::endl;
    return paths;
}

std::string Linux_sysfsBrowser::getDeviceFirstFile(const std::string& directory) const {
    // A directory that can't be read ends in the same exception, because its listing comes back
    // empty.
    return listOrNone(directory, "Linux_sysfsBrowser::getDeviceFirstFile() : ").at(0);
}

std::string Linux_sysfsBrowser::getDeviceAttribute(const std::string& devicePath,
                                                   std::string attribute) const {
    const std::string value =
        readOrEmpty(devicePath + attribute, "Linux_sysfsBrowser::getDeviceAttribute() : ");
    dbg::info(0) << "Linux_sysfsBrowser::getDeviceAttribute() attribute: " << attribute
                 << " attributeValue:" << value << std::endl;
    return value;
}

std::string Linux_sysfsBrowser::getDevicePath(const std::string& sysfsDevicePath,
                                              const std::string& deviceType) {
    dbg::info(0) << "Linux_sysfsBrowser::getDevicePath: " << sysfsDevicePath << std::endl;
    // Read for tapes too, though only the "block" branch uses it; a missing file gives "" and so
    // an ordinary block device.
    const std::string scsiType = readOrEmpty(sysfsDevicePath + "type", GET_DEVICE_PATH);
    bool isCharacterDevice = false;
    std::string numberFile;
    if (deviceType == BLOCK) {
        // These have no block node that takes commands.
        isCharacterDevice = scsiType == HOST_MANAGED_ZONED_BLOCK_DEVICE;
        // The number then comes from the device's generic node, a character device, and the search
        // for a number file below is skipped.
        if (isCharacterDevice) numberFile = sysfsDevicePath + "generic/dev";
    } else if (deviceType == SCSI_TAPE) {
        dbg::info(0) << "Device type requested: scsi_tape" << std::endl;
        isCharacterDevice = true;
    } else {
        // Any other type is a caller's error and throws, unlike a device without a node, which
        // gives "".
        throw std::exception();
    }
    if (numberFile.empty()) numberFile = findDeviceNumberFile(sysfsDevicePath, deviceType);
    dbg::info(0) << "sysfsDevFilePath: " << numberFile << std::endl;
    if (numberFile.empty()) return "";

    // "8:16" becomes major 8 and minor 16. An unreadable file leaves no numbers, so the casts
    // below throw boost::bad_lexical_cast to the caller instead of looking for a wrong node.
    std::vector<std::string> numbers = Utility::tokenize(readOrEmpty(numberFile, GET_DEVICE_PATH), ":");
    numbers.resize(std::max<std::size_t>(numbers.size(), 2));  // a missing number fails as a malformed one
    return findNode(boost::lexical_cast<int>(numbers[0]), boost::lexical_cast<int>(numbers[1]),
                    isCharacterDevice);
}

/// The file that holds the device number: block/sda/dev, block/dev or, in older kernels, block:sda/dev.
std::string Linux_sysfsBrowser::findDeviceNumberFile(const std::string& sysfsDevicePath,
                                                     const std::string& deviceType) const {
    const Paths names = listOrNone(sysfsDevicePath, GET_DEVICE_PATH);
    // The name has to be equal here, so an entry such as "block:sda" falls through to the loop at
    // the end.
    if (contains(names, deviceType)) {
        const std::string directory = sysfsDevicePath + deviceType + "/";
        // This listing isn't guarded: if the directory can't be read, the exception leaves
        // getDevicePath.
        const Paths nodes = fileSystem.getDirectoryEntries(directory);
        if (contains(nodes, "dev")) return directory + "dev";
        // The first name in byte order wins. A tape drive has several nodes, and "nst0" sorts
        // before "st0", so the node that doesn't rewind is taken.
        return nodes.empty() ? "" : directory + nodes[0] + "/dev";
    }
    for (const std::string& name : names)
        if (name.find(deviceType + ":") != std::string::npos) return sysfsDevicePath + name + "/dev";
    return "";
}

/// Block and character devices are numbered apart.
std::string Linux_sysfsBrowser::findNode(UINT32 major, UINT32 minor, bool isCharacterDevice) const {
    // The try block is the body of the loop, so a path that vanishes or can't be read is logged
    // and the search goes on. The first match is returned, in the order in which the connections
    // list their paths. The kind has to be compared as well as the numbers: 9:0 is md0 among block
    // devices and st0 among character devices. It also keeps out other files, whose numbers read
    // as 0:0.
    for (const std::string& path : connections.getAllPossibleDevicePaths()) try {
            if (deviceProperties->getDeviceMajorNumber(path) == major &&
                deviceProperties->getDeviceMinorNumber(path) == minor &&
                (isCharacterDevice ? deviceProperties->isCharacterDevice(path)
                                   : deviceProperties->isBlockDevice(path)))
                return path;
        } catch (const std::exception& error) {
            dbg::err(0) << GET_DEVICE_PATH << error.what() << std::endl;
        }
    return "";
}

std::set<std::string> Linux_sysfsBrowser::getNVMeDevicePaths(Paths& sysfsPaths) {
    // Only whole namespaces pass: "/sys/class/block/nvme0n1/" gives "/dev/nvme0n1", while the
    // partition nvme0n1p1 and the multipath name nvme0c0n1 are dropped. The set removes
    // duplicates.
    const boost::regex namespaceDirectory("/sys/class/block/(nvme[\\d]+n[\\d]+)/$");
    std::set<std::string> devicePaths;
    boost::smatch match;
    for (const std::string& path : sysfsPaths)
        if (boost::regex_match(path, match, namespaceDirectory)) devicePaths.insert("/dev/" + match[1]);
    return devicePaths;
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findCPU_Devices() {
    // The digits right before the slash keep out neighbours such as cpufreq and cpuidle.
    return Utility::filterContainer(findDevices("/sys/devices/system/cpu/"),
                                    boost::regex("/sys/devices/system/cpu/cpu([0-9]+)/"));
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findSCSI_Hosts() {
    return findDevices("/sys/class/scsi_host/");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findTargetPath(std::string directory) {
    return Utility::filterContainer(
        findDevices(directory),
        boost::regex("^" + directory + "target([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3})/$"));
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findTargetDevicePath(std::string directory) {
    return Utility::filterContainer(
        findDevices(directory),
        boost::regex("^" + directory +
                     "([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3})/$"));
}

// Descends from host to target to logical unit, for example host0, target0:0:0 and 0:0:0:0. The
// given path must be spelled as the connections list it, since the nodes are compared as text;
// another link to the same disk isn't recognised. Each unit costs a search through the device
// paths, and an exception from getDevicePath ends the whole search.
std::string Linux_sysfsBrowser::findPortForDevice(const std::string& devicePath) {
    for (const std::string& host : findSCSI_Hosts())
        for (const std::string& target : findTargetPath(host + "device/"))
            for (const std::string& logicalUnit : findTargetDevicePath(target))
                if (getDevicePath(logicalUnit, BLOCK) == devicePath)
                    return getDeviceAttribute(host, "unique_id");
    return "";
}
