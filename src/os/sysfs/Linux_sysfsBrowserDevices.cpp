// NVMe drives and USB devices.
#include <boost/make_shared.hpp>
#include <boost/numeric/conversion/cast.hpp>
#include <boost/regex.hpp>

#include <algorithm>

#include "datafiles/InternalRemovableDrive_MapFileReader.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "os/sysfs/Linux_sysfsBrowser.h"

namespace {

const char NVME_IO_ACCELERATOR[] = "NVMe IO Accelerator";
const char NVME_BOOT_CONTROLLER[] = "NVMe Boot Controller";
const char INTERNAL_REMOVABLE_DRIVE_MAP_FILENAME[] = "internalremovabledrivelist.xml";

bool hasEmpty(const std::vector<std::string>& texts) {
    return std::find(texts.begin(), texts.end(), "") != texts.end();
}

}  // namespace

/// The name of the controller below a namespace's device directory, "" if there is none.
std::string Linux_sysfsBrowser::findNVMeController(const std::string& directory) const {
    dbg::info(0) << "NVME sysfs path: " << directory << std::endl;
    // With several controllers the first in byte order is taken, so nvme10 would come before
    // nvme2.
    const Paths controllers =
        Utility::filterContainer(listOrNone(directory, FIND_DEVICES), boost::regex("nvme[0-9]+"));
    return controllers.empty() ? "" : controllers[0];
}

bool Linux_sysfsBrowser::isNVMeIO_Accelerator(const std::string& blockDirectory,
                                              std::string& boardType) const {
    // Where the identifiers are depends on the kernel and on multipathing.
    Paths texts = readPCI_Identifiers(blockDirectory + "device/");
    // Each further place replaces the whole set, so identifiers of two places are never mixed. For
    // nvme0n1 the places are device/, device/device/ and, with the controller's name,
    // device/nvme0/device/, all below the block directory. One empty text is enough to move on.
    if (hasEmpty(texts)) texts = readPCI_Identifiers(blockDirectory + "device/device/");
    if (hasEmpty(texts)) {
        const std::string controller = findNVMeController(blockDirectory + "device/");
        if (!controller.empty()) {
            const std::string path = blockDirectory + "device/" + controller;
            dbg::info(0) << "NVMe Sysfs PCI Path: " << path << std::endl;
            texts = readPCI_Identifiers(path + "/device/");
        }
    }
    // The four numbers stay 0 unless the set is complete; the log line and the lookup below then
    // run with zeros.
    std::vector<UINT16> ids(4);
    if (!hasEmpty(texts))
        std::transform(texts.begin(), texts.end(), ids.begin(), Utility::our_lexical_cast<UINT16>);
    dbg::info(0) << Utility::formatText(
                        "NVMe IO Accelerator vendorId:%xh  deviceId:%xh  subvendorId:%xh  "
                        "subsystemId:%x",
                        ids[0], ids[1], ids[2], ids[3])
                 << std::endl;

    // The lookup fills a local string, so the caller's text is replaced only once the lookup has
    // returned, and an exception from it leaves that text alone.
    std::string type;
    if (findBoardType(ids, type)) dbg::info(0) << "  boardType:" << type << std::endl;
    boardType = type;
    return type == NVME_IO_ACCELERATOR;
}

bool Linux_sysfsBrowser::isNVMeIO_Accelerator(const std::string& blockDirectory) const {
    std::string boardType;
    return isNVMeIO_Accelerator(blockDirectory, boardType);
}

bool Linux_sysfsBrowser::isNonNVMeIO_Accelerator(const std::string& blockDirectory) const {
    std::string boardType;
    // This isn't the plain opposite of the check above: a boot controller is false in both. The
    // order matters, because the call on the left fills boardType before the right side reads it.
    // A board of any other type gives true.
    return !isNVMeIO_Accelerator(blockDirectory, boardType) && boardType != NVME_BOOT_CONTROLLER;
}

bool Linux_sysfsBrowser::getNvmePciAccessInfo(const std::string& blockDeviceName, UINT16& domain, UINT8& bus,
                                              UINT8& device, UINT8& function) {
    const std::string directory = "/sys/class/block/" + blockDeviceName + "/device/";
    std::string link = fileSystem.readLink(directory + "device");
    // An empty link means that the PCI function isn't directly behind the namespace's device. The
    // link of the controller below it is tried instead, such as device/nvme0/device.
    if (link.empty()) {
        const std::string controller = findNVMeController(directory);
        if (!controller.empty()) link = fileSystem.readLink(directory + controller + "/device");
    }
    dbg::info(0) << "pciDevPath: " << link << std::endl;

    // A link that ends in "0000:5e:00.1" gives domain 0, bus 0x5E, device 0 and function 1. In
    // "10000:01:00.0" the five digits can't match from a word boundary, so the result is false. A
    // bus of three digits such as "100" is 256, for which numeric_cast throws while the outputs
    // are still untouched.
    boost::smatch match;
    // Whole: controllers make up longer domains for the drives behind them.
    if (!boost::regex_search(link, match, boost::regex(std::string("\\b") + PCI_FUNCTION))) return false;
    // The one number whose digits may not fit: nothing is written before it is known.
    bus = boost::numeric_cast<UINT8>(Utility::hexStringToInt(match[2]));
    // At most four, two and one hexadecimal digits always fit these types, so none of these casts
    // can throw and leave the outputs half written.
    domain = boost::numeric_cast<UINT16>(Utility::hexStringToInt(match[1]));
    device = boost::numeric_cast<UINT8>(Utility::hexStringToInt(match[3]));
    function = boost::numeric_cast<UINT8>(Utility::hexStringToInt(match[4]));
    return true;
}

// Goes from each bound interface to its SCSI host, the host's targets and their logical units. A
// device with several units, such as a card reader, appears once for each of them with the same
// usbDevice.
std::vector<Linux_sysfsBrowser::USB_LogicalUnit> Linux_sysfsBrowser::findUSB_LogicalUnits() {
    static const auto& interfaceExpression = *lasting(boost::regex(
        "/sys/bus/usb/drivers/.{1,}/([-.A-Fa-f0-9]{1,}):([A-Fa-f0-9]{1,3}).([A-Fa-f0-9]{1,3})/$"));
    std::vector<USB_LogicalUnit> units;
    for (const char* driver : {"/sys/bus/usb/drivers/usb-storage/", "/sys/bus/usb/drivers/ums-realtek/"})
        for (const std::string& interface : findDevices(driver)) {
            boost::smatch match;
            // Drops the driver's control files, such as "bind", which have no colon in their
            // names.
            if (!boost::regex_match(interface, match, interfaceExpression)) continue;
            // The part of the interface's name before the colon is its device: "1-1.2:1.0" belongs
            // to "/sys/bus/usb/drivers/usb/1-1.2/".
            const std::string usbDevice = "/sys/bus/usb/drivers/usb/" + match[1] + "/";
            const boost::regex hostExpression(interface + "host([0-9]{1,3})/$");
            for (const std::string& host : Utility::filterContainer(findDevices(interface), hostExpression))
                for (const std::string& target : findTargetPath(host))
                    for (const std::string& unit : findTargetDevicePath(target))
                        units.push_back({usbDevice, unit});
        }
    return units;
}

std::string Linux_sysfsBrowser::getUSBDevicePath(const std::string& devicePath) {
    // Repeated questions about one disk are answered without walking sysfs again. Before the first
    // hit both members are empty, so an empty path gives "" here.
    if (devicePath == cachedDevicePath) return cachedUSB_Device;
    static const auto& expression = *lasting(boost::regex("/dev/([A-Za-z0-9]{1,})"));
    boost::smatch match;
    // No further slash is allowed after "/dev/", so a path such as "/dev/disk/by-id/x" gives "".
    if (!boost::regex_match(devicePath, match, expression)) return "";
    for (const USB_LogicalUnit& unit : findUSB_LogicalUnits()) {
        const std::string directory = unit.directory + "block/";
        const Paths disks = findDevices(directory);
        // The whole entry is compared: "/dev/sdb" needs "block/sdb/" below the unit. A partition
        // such as sdb1 lies one level deeper and so isn't found.
        if (std::find(disks.begin(), disks.end(), directory + match[1] + "/") == disks.end()) continue;
        dbg::info(0) << "DevicePathReturned is " << unit.usbDevice << std::endl;
        // The two members change together, and only on a hit. A disk that wasn't found is searched
        // for again at the next call, so one that is plugged in later can still be found.
        cachedDevicePath = devicePath;
        cachedUSB_Device = unit.usbDevice;
        return unit.usbDevice;
    }
    return "";
}

InternalRemovableDrive_MapFileReader& Linux_sysfsBrowser::getRemovableDrives() {
    // The list is opened at the first question and kept for the life of the browser, which owns
    // it. If opening it throws, the pointer stays empty and the next call tries again.
    if (!removableDrives)
        removableDrives = boost::make_shared<InternalRemovableDrive_MapFileReader>(
            fileSystem.createTextFileAccessor(INTERNAL_REMOVABLE_DRIVE_MAP_FILENAME));
    return *removableDrives;
}

std::string Linux_sysfsBrowser::readRemovableDriveIdentifier(const std::string& devicePath,
                                                             const std::string& kind) {
    const std::string usbDevice = getUSBDevicePath(devicePath);
    const std::string vendor = getDeviceAttribute(usbDevice, "idVendor");
    const std::string product = getDeviceAttribute(usbDevice, "idProduct");
    dbg::info(0) << kind << " vendorId: " << vendor << " productId:" << product << std::endl;
    // The list is asked with both numbers joined, vendor first: "1234" and "abcd" make "1234abcd".
    return vendor + product;
}

bool Linux_sysfsBrowser::isSD_Card(const std::string& devicePath) {
    const std::string identifier = readRemovableDriveIdentifier(devicePath, "SD Card");
    std::string name;
    // The lookup also hands back a name, which isn't needed here.
    return getRemovableDrives().isSD_Card(identifier, name);
}

bool Linux_sysfsBrowser::isFlashDrive(const std::string& devicePath) {
    const std::string identifier = readRemovableDriveIdentifier(devicePath, "Flash Drive");
    std::string name;
    return getRemovableDrives().isFlashDrive(identifier, name);
}

bool Linux_sysfsBrowser::isNonInternalRemovableDrive(const std::string& devicePath) {
    // True when the list knows the disk as neither kind. The second question is asked only if the
    // first fails, and for a USB disk it reuses the remembered device.
    return !isSD_Card(devicePath) && !isFlashDrive(devicePath);
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::getUSB_InputDevicesByInterface(
    const std::string& interfaceClass, const std::string& interfaceSubClass,
    const std::string& interfaceProtocol) {
    for (const std::string driver : {"/sys/bus/usb/drivers/usbhid/", "/sys/bus/usb/drivers/hid/"}) {
        const Paths entries = findDevices(driver);
        // The first driver directory with any entry decides. Even if none of its interfaces fits,
        // the other directory isn't looked at.
        if (entries.empty()) continue;
        // Interfaces have a colon in their names, as in "1-2:1.0"; the driver's control files
        // don't.
        const Paths interfaces = Utility::filterContainer(entries, boost::regex(driver + ".*:.*/"));
        return Utility::filterContainer(interfaces, [&](const std::string& interface) {
            const std::string ownClass = getDeviceAttribute(interface, "bInterfaceClass");
            const std::string ownSubClass = getDeviceAttribute(interface, "bInterfaceSubClass");
            const std::string ownProtocol = getDeviceAttribute(interface, "bInterfaceProtocol");
            // The values are compared as text, so the arguments need the two digits that sysfs
            // prints: "3" would never equal "03".
            return ownClass == interfaceClass && ownSubClass == interfaceSubClass &&
                   ownProtocol == interfaceProtocol;
        });
    }
    return {};
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::getUSB_Keyboards() {
    // In the USB HID class these stand for the boot interface of a keyboard; a keyboard that
    // offers no boot interface isn't listed.
    return getUSB_InputDevicesByInterface("03", "01", "01");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findUSB_Mice() {
    // Differs from keyboards only in the protocol, which is 02 for a boot mouse.
    return getUSB_InputDevicesByInterface("03", "01", "02");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::getCryptoUSBPaths() {
    return Utility::filterContainer(findDevices("/sys/bus/usb/devices/"), [this](const std::string& path) {
        dbg::info(0) << "Found a directory under /sys/bus/usb/devices. " << std::endl;
        // The directory also lists interfaces, which have no product text: they read as "", leave
        // a line in the error log and are dropped. The name may stand anywhere in the text, but
        // its case has to agree.
        const bool isToken = getDeviceAttribute(path, "product").find("CrypToken") != std::string::npos;
        if (isToken) dbg::info(0) << "Found a cryptoken device! " << std::endl;
        return isToken;
    });
}
