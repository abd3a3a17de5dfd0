// Storage devices, the SCSI hosts that carry them and the controllers behind the hosts.
#include <boost/numeric/conversion/cast.hpp>
#include <boost/regex.hpp>

#include "datafiles/PCI_BoardsFileReader.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "model/PCI_Header.h"
#include "os/pci/PCI_BoardTypesConsts.h"
#include "os/sysfs/Linux_sysfsBrowser.h"

namespace {

const char HOST[] = "/host([A-Fa-f0-9]{1,3})";

/// "" for what isn't a SCSI device directory.
std::string getHostNumber(const std::string& deviceDirectory) {
    static const auto& expression = *lasting(
        boost::regex("/sys/bus/scsi/devices/"
                     "([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3}):([A-Fa-f0-9]{1,3})/$"));
    boost::smatch match;
    return boost::regex_match(deviceDirectory, match, expression) ? match[1].str() : "";
}

}  // namespace

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findSCSI_Devices() {
    return findDevices("/sys/bus/scsi/devices/");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findATA_Devices() {
    return findDevices("/sys/bus/ide/devices/");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findNVMe_Devices() {
    return findDevicesRegex("/sys/class/block/", "/nvme[\\d]+n[\\d]+/$");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findIonic_Devices() {
    return findDevicesRegex("/sys/bus/pci/drivers/ionic/", std::string("/") + PCI_FUNCTION + "/$");
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findUSB_Devices() {
    Paths directories;
    for (const USB_LogicalUnit& unit : findUSB_LogicalUnits()) {
        dbg::info(0) << " USB Devices :  " << unit.directory << std::endl;
        directories.push_back(unit.directory);
    }
    return directories;
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findSCSI_DevicesOfHosts(
    const std::set<std::string>& hostNumbers) {
    if (hostNumbers.empty()) return {};
    return Utility::filterContainer(findSCSI_Devices(), [&](const std::string& directory) {
        return hostNumbers.count(getHostNumber(directory)) != 0;
    });
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findLSI_SCSI_Devices() {
    return findSCSI_DevicesOfHosts(findSCSI_HostNumbers([this](const std::string& host) {
        return isLSI_SCSI_Host(host) || isSmartRaid_SCSI_Host(host) || isMegaRaid_SCSI_Host(host);
    }));
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::findOtherSCSI_Devices() {
    return findSCSI_DevicesOfHosts(
        findSCSI_HostNumbers([this](const std::string& host) { return notLSI_Host(host); }));
}

bool Linux_sysfsBrowser::isSATA_Device(const std::string& deviceDirectory) const {
    const std::string vendor = getDeviceAttribute(deviceDirectory, "vendor");
    return vendor == "ATA" || vendor == "NVMe";
}

bool Linux_sysfsBrowser::isIDE_OpticalDevice(const std::string& deviceDirectory) const {
    return getDeviceAttribute(deviceDirectory, "media") == "cdrom";
}

bool Linux_sysfsBrowser::isSCSI_OpticalDevice(const std::string& deviceDirectory) const {
    const std::string model = getDeviceAttribute(deviceDirectory, "model");
    return getDeviceAttribute(deviceDirectory, "type") == "5" && model != "vmDisk-CD";
}

bool Linux_sysfsBrowser::isSCSI_DirectAccess(const std::string& deviceDirectory) const {
    return getDeviceAttribute(deviceDirectory, "type") == "0";
}

bool Linux_sysfsBrowser::isSCSI_SequentialAccess(const std::string& deviceDirectory) const {
    return getDeviceAttribute(deviceDirectory, "type") == "1";
}

bool Linux_sysfsBrowser::isSpecificSCSI_GenericDevice(const std::string& deviceDirectory,
                                                      const std::string& genericName) const {
    dbg::info(0) << "isSpecificSCSI_GenericDevice:" << deviceDirectory << std::endl;
    return getDeviceFirstFile(deviceDirectory + "scsi_generic") == genericName;
}

bool Linux_sysfsBrowser::isSpecificSCSI_LUN_Host(const std::string& deviceDirectory,
                                                 const std::string& hostNumber,
                                                 const UINT64& logicalUnit) const {
    const std::string ownHostNumber = getHostNumber(deviceDirectory);
    dbg::info(0) << "isSpecificSCSI_LUN_Host:" << ownHostNumber << std::endl;
    if (ownHostNumber != hostNumber) return false;

    dbg::info(0) << "sysfs location:" << deviceDirectory << "lunid" << std::endl;
    const std::string text = getDeviceAttribute(deviceDirectory, "lunid");
    dbg::info(0) << "currentLogicalLUNstring:" << text << ":" << std::endl;
    dbg::info(0) << Utility::formatText("logicalLUN:%x:", logicalUnit) << std::endl;
    if (Utility::our_lexical_cast<UINT64>(text) != logicalUnit) return false;
    dbg::info(0) << "we found it :) " << std::endl;
    return true;
}

std::set<std::string> Linux_sysfsBrowser::findSCSI_HostNumbers(
    const boost::function<bool(const std::string&)>& predicate) {
    static const auto& expression = *lasting(boost::regex("^/sys/class/scsi_host/host([A-Fa-f0-9]{1,3})/$"));
    std::set<std::string> hostNumbers;
    boost::smatch match;
    for (const std::string& host : findSCSI_Hosts())
        if (predicate(host) && boost::regex_match(host, match, expression)) hostNumbers.insert(match[1]);
    return hostNumbers;
}

std::string Linux_sysfsBrowser::getHostDriver(const std::string& hostDirectory) const {
    return getDeviceAttribute(hostDirectory, "proc_name");
}

bool Linux_sysfsBrowser::isMegaRaid_Host(const std::string& hostDirectory) const {
    return getHostDriver(hostDirectory) == "megaraid_sas";
}

bool Linux_sysfsBrowser::isMegaRaid_SCSI_Host(const std::string& hostDirectory) const {
    return isMegaRaid_Host(hostDirectory);
}

bool Linux_sysfsBrowser::isLSI_CSMI_Host(const std::string& hostDirectory) const {
    const std::string driver = getHostDriver(hostDirectory);
    return driver == "mptsas" || driver == "mpt2sas";
}

bool Linux_sysfsBrowser::notLSI_Host(const std::string& hostDirectory) const {
    return !isLSI_CSMI_Host(hostDirectory);
}

bool Linux_sysfsBrowser::isLSI_SCSI_Host(const std::string& hostDirectory) const {
    return getHostDriver(hostDirectory) == "mptspi";
}

bool Linux_sysfsBrowser::isSmartRaid_SCSI_Host(const std::string& hostDirectory) const {
    return getHostDriver(hostDirectory) == "smartpqi";
}

bool Linux_sysfsBrowser::isUSB_Host(const std::string& hostDirectory) const {
    return getHostDriver(hostDirectory) == "usb-storage";
}

bool Linux_sysfsBrowser::isSCSI_Debug(const std::string& hostDirectory) const {
    return getHostDriver(hostDirectory) == "scsi_debug";
}

std::string Linux_sysfsBrowser::getLSI_ControllerType(std::string hostNumber) {
    if (!lsiControllerTypesKnown) {
        // The first driver that has a host decides its type.
        for (const char* driver : {"mpt2sas", "mptctl", "mptsas", "mpt2ctl", "mpt3sas"})
            fillLSI_DeviceMap(std::string("/sys/bus/pci/drivers/") + driver + "/");
        lsiControllerTypesKnown = true;
    }
    const auto found = lsiControllerTypes.find(hostNumber);
    return found == lsiControllerTypes.end() ? TYPE_NOT_LSI_SCSI_CONTROLLER : found->second;
}

Linux_sysfsBrowser::Paths Linux_sysfsBrowser::readPCI_Identifiers(const std::string& directory) const {
    Paths identifiers;
    for (const char* attribute : {"vendor", "device", "subsystem_vendor", "subsystem_device"})
        identifiers.push_back(getDeviceAttribute(directory, attribute));
    return identifiers;
}

bool Linux_sysfsBrowser::findBoardType(const std::vector<UINT16>& ids, std::string& boardType) const {
    const PCI::PCI_Header header(0, 0, 0, ids[0], ids[1], ids[2], ids[3], 0, 0, 0, 0, 0);
    PCI_BoardsFileReader boards(fileSystem.createTextFileAccessor("allboards.xml"));
    boards.parseFile();
    PCI_BoardsFileReader::Board board;
    if (!boards.getPCI_Board(header, board)) return false;
    boardType = board.type;
    return true;
}

bool Linux_sysfsBrowser::fillLSI_DeviceMap(std::string driverDirectory) {
    const std::string pattern = driverDirectory + PCI_FUNCTION;
    const boost::regex functionExpression(pattern);
    bool found = false;
    for (const std::string& name : listOrNone(driverDirectory, FIND_DEVICES)) {
        const std::string function = driverDirectory + name;
        dbg::info(0) << "fillLSI_DeviceMap syspcihostfsPath:" << function << std::endl;
        dbg::info(0) << "fillLSI_DeviceMap syspcihostfsPath:" << function << " regExString:" << pattern
                     << std::endl;
        if (!boost::regex_match(function, functionExpression)) continue;

        std::vector<UINT16> ids;
        for (const std::string& text : readPCI_Identifiers(function + "/"))
            ids.push_back(Utility::our_lexical_cast<UINT16>(text));
        dbg::info(0) << Utility::formatText(
                            "fillLSI_DeviceMap vendor:%xh  device:%xh  subSystemVendor:%xh  "
                            "subSystemDevice:%x",
                            ids[0], ids[1], ids[2], ids[3])
                     << std::endl;

        const boost::regex hostExpression(function + HOST);
        boost::smatch match;
        for (const std::string& entry : listOrNone(function + "/", FIND_DEVICES)) {
            const std::string host = function + "/" + entry;
            std::string boardType;
            if (!boost::regex_match(host, match, hostExpression)) continue;
            dbg::info(0) << "regex_match match" << std::endl;
            if (!findBoardType(ids, boardType)) continue;
            dbg::info(0) << "fillLSI_DeviceMap insert:" << match[1] << "  boardType:" << boardType
                         << std::endl;
            lsiControllerTypes.emplace(match[1], boardType);
            found = true;
        }
    }
    return found;
}

bool Linux_sysfsBrowser::isLSI_SCSI_Controller(const std::string& deviceDirectory) {
    const std::string hostNumber = getHostNumber(deviceDirectory);
    return !hostNumber.empty() &&
           getLSI_ControllerType(hostNumber) == PCI_BoardTypesConsts::BOARD_TYPE_LSI_SCSI_CONTROLLER;
}

bool Linux_sysfsBrowser::isNON_LSI_SCSI_Controller(const std::string& deviceDirectory) {
    return !isLSI_SCSI_Controller(deviceDirectory);
}

bool Linux_sysfsBrowser::isNonCSMI_Device(const std::string& deviceDirectory) {
    dbg::info(0) << "sysfsDeviceIn=" << deviceDirectory << std::endl;
    const std::string hostNumber = getHostNumber(deviceDirectory);
    if (hostNumber.empty()) return false;
    dbg::info(0) << "HostNumberMatch=" << hostNumber << std::endl;
    const std::string controllerType = getLSI_ControllerType(hostNumber);
    dbg::info(0) << "controllerType=" << controllerType << std::endl;
    return controllerType == PCI_BoardTypesConsts::BOARD_TYPE_LSI_SCSI_CONTROLLER ||
           controllerType == TYPE_NOT_LSI_SCSI_CONTROLLER;
}

void Linux_sysfsBrowser::getMegaRaid_ControllerList(std::string driverDirectory,
                                                    std::vector<storage::MegaRaidAccessInfo>& controllers) {
    const boost::regex functionExpression(driverDirectory + PCI_FUNCTION);
    for (const std::string& name : listOrNone(driverDirectory, FIND_DEVICES)) {
        const std::string function = driverDirectory + name;
        boost::smatch address;
        if (!boost::regex_match(function, address, functionExpression)) continue;
        const boost::regex hostExpression(function + HOST);
        for (const std::string& entry : listOrNone(function + "/", FIND_DEVICES)) {
            const std::string host = function + "/" + entry;
            boost::smatch hostNumber;
            if (!boost::regex_match(host, hostNumber, hostExpression)) continue;
            storage::MegaRaidAccessInfo controller;
            controller.domain = boost::numeric_cast<UINT16>(Utility::hexStringToInt(address[1]));
            controller.bus = boost::numeric_cast<UINT8>(Utility::hexStringToInt(address[2]));
            controller.device = boost::numeric_cast<UINT8>(Utility::hexStringToInt(address[3]));
            controller.function = boost::numeric_cast<UINT8>(Utility::hexStringToInt(address[4]));
            controller.hostNumber = Utility::our_lexical_cast<UINT32>(hostNumber[1]);
            dbg::info(0) << Utility::formatText("PCI bus: %x Dev: %x Fun: %x Host: %x", controller.bus,
                                                controller.device, controller.function, controller.hostNumber)
                         << std::endl;
            controllers.push_back(controller);
            break;
        }
    }
}
