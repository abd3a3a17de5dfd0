#include "smbios/SMBIOS_TableOperations.h"

#include <boost/make_shared.hpp>
#include <boost/regex.hpp>

#include <algorithm>
#include <iostream>

#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "smbios/BaseBoardInformation.h"
#include "smbios/Extension_Board_Inventory_Record_Information.h"
#include "smbios/HardDrive.h"
#include "smbios/I2CDeviceAdditionalInfo.h"
#include "smbios/I2CDeviceInfo.h"
#include "smbios/SMBIOS_Table.h"
#include "smbios/SystemInformation.h"
#include "smbios/SystemPowerSupply.h"
#include "smbios/SystemPowerSupplyAdditionalInformation.h"
#include "smbios/SystemSlot.h"

namespace {

const UINT16 NO_HANDLE = 0xFFFF;

/// Writes the value of a field that is there.
template <typename T>
bool take(const Optional<T>& field, T& value) {
    if (!field.valid()) return false;
    value = field.get();
    return true;
}

/// The field of the last structure of class T that has the handle and the field.
template <typename T, typename Value>
bool takeByHandle(const SMBIOS_Table& table, UINT16 handle, Optional<Value> (T::*getter)() const,
                  Value& value) {
    bool found = false;
    for (const T& structure : table.findStructuresOfType<T>())
        if (handle != NO_HANDLE && structure.getHandle() == handle)
            found = take((structure.*getter)(), value) || found;
    return found;
}

bool contains(const std::string& text, const char* part) {
    return text.find(part) != std::string::npos;
}

bool report(const char* label, bool finding) {
    std::cout << label << (finding ? "true" : "false") << std::endl;
    return finding;
}

}  // namespace

SMBIOS_TableOperations::SMBIOS_TableOperations()
    : SMBIOS_TableOperations(boost::make_shared<SMBIOS_OperationsFactory>()) {}

SMBIOS_TableOperations::SMBIOS_TableOperations(const boost::shared_ptr<SMBIOS_OperationsFactory>& factory)
    : operations(factory->create()) {}

SMBIOS_TablePtr SMBIOS_TableOperations::getSMBIOS_TablePtr() {
    return operations->createSMBIOS_Table();
}

std::string SMBIOS_TableOperations::getServerSystemId() {
    std::string id = getSMBIOS_TablePtr()->getServerSystemId();
    id.erase(0, id.size() - std::min<std::size_t>(id.size(), 4));
    return id.erase(0, std::min(id.find_first_not_of('0'), id.size()));
}

std::string SMBIOS_TableOperations::getProductName() {
    const Optional<SystemInformation> system =
        getSMBIOS_TablePtr()->findFirstStructureOfType<SystemInformation>();
    std::string name;
    if (system.valid()) take(system.get().getProductName(), name);
    return name;
}

std::string SMBIOS_TableOperations::getSysConfigKey() {
    const std::string id = getServerSystemId();
    return id.empty() ? getProductName() : id;
}

UINT16 SMBIOS_TableOperations::getPowerSupplyHandle(UINT8 bay) {
    const UINT16 handle =
        getSMBIOS_TablePtr()->findStructuresOfType<SystemPowerSupply>().at(bay).getHandle().getValue();
    return handle == NO_HANDLE ? 0 : handle;
}

bool SMBIOS_TableOperations::findPowerSupplyRecord(
    UINT16 handle, const boost::function<bool(const SystemPowerSupplyAdditionalInformation&)>& accept) {
    const auto records = getSMBIOS_TablePtr()->findStructuresOfType<SystemPowerSupplyAdditionalInformation>();
    return std::any_of(records.begin(), records.end(), [&](const auto& record) {
        const Optional<UINT16> supply = record.getType39Handle();
        const Optional<UINT8> accessMethod = record.getFRU_AccessMethod();
        return supply.valid() && supply.get() == handle && accessMethod.valid() && accessMethod.get() != 0 &&
               accept(record);
    });
}

bool SMBIOS_TableOperations::getPowerSupplyBusAndAddress(UINT16 handle, UINT8& bus, UINT8& address) {
    return findPowerSupplyRecord(handle, [&](const SystemPowerSupplyAdditionalInformation& record) {
        const Optional<UINT8> foundBus = record.getFRU_I2C_BusNumber();
        const Optional<UINT8> foundAddress = record.getFRU_I2C_Address();
        return foundBus.valid() && foundAddress.valid() && take(foundBus, bus) && take(foundAddress, address);
    });
}

bool SMBIOS_TableOperations::getPowerSupplyRevisionLevel(UINT16 handle, std::string& revision) {
    return findPowerSupplyRecord(handle, [&](const SystemPowerSupplyAdditionalInformation& record) {
        return take(record.getRevisionLevel(), revision);
    });
}

bool SMBIOS_TableOperations::getPowerSupplyManufacturerName(UINT16 handle, std::string& name) {
    return findPowerSupplyRecord(handle, [&](const SystemPowerSupplyAdditionalInformation& record) {
        return take(record.getManufacturer(), name);
    });
}

void SMBIOS_TableOperations::getTorvelHandles(std::vector<UINT16>& handles) {
    const SMBIOS_TablePtr smbios = getSMBIOS_TablePtr();
    if (smbios->findStructuresOfType<I2CDeviceInfo>().empty()) return;
    for (const I2CDeviceAdditionalInfo& device : smbios->findStructuresOfType<I2CDeviceAdditionalInfo>()) {
        const Optional<UINT8> deviceType = device.getDeviceType();
        const UINT16 handle = device.getHandle().getValue();
        if (deviceType.valid() && deviceType.get() == 0 && handle != NO_HANDLE) handles.push_back(handle);
    }
}

UINT8 SMBIOS_TableOperations::getBusNumber(UINT16 handle) {
    const SMBIOS_TablePtr smbios = getSMBIOS_TablePtr();
    UINT16 segment = 0;
    UINT8 bus = 0;
    if (takeByHandle(*smbios, handle, &I2CDeviceAdditionalInfo::getType228Handle, segment))
        takeByHandle(*smbios, segment, &I2CDeviceInfo::getI2CSegmentNumber, bus);
    return bus;
}

UINT8 SMBIOS_TableOperations::getuCAddress(UINT16 handle) {
    UINT8 address = 0;
    takeByHandle(*getSMBIOS_TablePtr(), handle, &I2CDeviceAdditionalInfo::getI2C_Address, address);
    return address;
}

UINT8 SMBIOS_TableOperations::getFRUAddress(UINT16 handle) {
    UINT8 address = 0;
    takeByHandle(*getSMBIOS_TablePtr(), handle, &I2CDeviceAdditionalInfo::getFRU_Address, address);
    return address;
}

std::map<std::string, UINT8> SMBIOS_TableOperations::getSystemSlots() {
    std::map<std::string, UINT8> slots;
    for (const SystemSlot& slot : getSMBIOS_TablePtr()->findStructuresOfType<SystemSlot>()) {
        const Optional<std::string> designation = slot.getSlotDesignation();
        const Optional<UINT8> usage = slot.getCurrentUsage();
        if (designation.valid() && usage.valid()) slots.emplace(designation.get(), usage.get());
    }
    return slots;
}

bool SMBIOS_TableOperations::isAnyVelk9PlatformViaSmbios() {
    return contains(getProductName(), "Velk9");
}

bool SMBIOS_TableOperations::isOnlyVelk10PlatformViaSmbios() {
    const std::string name = getProductName();
    return report("isOnlyVelk10 (thru SMBIOS): ", contains(name, "Velk10") && !contains(name, "Velk10 Plus"));
}

bool SMBIOS_TableOperations::isOnlyVelk10PlusPlatformViaSmbios() {
    return report("isOnlyVelk10Plus (thru SMBIOS): ", contains(getProductName(), "Velk10 Plus"));
}

bool SMBIOS_TableOperations::isAnyVelk10PlatformViaSmbios() {
    return report("isAnyVelk10 (thru SMBIOS): ", contains(getProductName(), "Velk10"));
}

bool SMBIOS_TableOperations::isAnyVelk11PlatformViaSmbios() {
    const std::string name = getProductName();
    const bool isVelk11 = report("isVelk11 (thru SMBIOS): ", contains(name, "Velk11"));
    const bool isStorageSystem = report("isOskana (thru SMBIOS): ", contains(name, "Oskana"));
    return report("isAnyVelk11 (thru SMBIOS): ", isVelk11 || isStorageSystem);
}

void SMBIOS_TableOperations::getDriveLocatorString(std::string serial, std::string& location,
                                                   std::string& enclosure, std::string& bay) {
    const std::string name = "SMBIOS_TableOperations::getDriveLocatorString";
    const auto log = [](const std::string& line) { dbg::info(3) << line << std::endl; };
    log(name);
    log(name + " ATA Serial Number: " + serial);
    const std::vector<HardDrive> drives = getSMBIOS_TablePtr()->findStructuresOfType<HardDrive>();
    log("Drive records: " + std::to_string(drives.size()));

    // The last record of a drive decides.
    for (const HardDrive& drive : drives) {
        const Optional<std::string> driveSerial = drive.getSerial();
        if (!driveSerial.valid()) {
            log("Drive Serial Number is not valid... ");
            continue;
        }
        log(name + " Type 242 Serial Number:... " + driveSerial.get());
        if (driveSerial.get() != serial) continue;
        const Optional<std::string> locator = drive.getHardDriveLocator();
        if (!locator.valid()) {
            log("Cannot match serial numbers with smbios record... ");
            continue;
        }
        location = locator.get();
        static const auto& boxAndBay = *lasting(boost::regex(R"(.*Box\s+([0-9]+)\s+Bay\s+([0-9]+).*)"));
        boost::smatch match;
        if (boost::regex_search(location, match, boxAndBay)) {
            log("Found a a drive record with matching serial number... ");
            enclosure = match[1];
            bay = match[2];
            log(name + "() Drive location = Drive location = " + location + ", Enclosure:" + enclosure +
                ", Bay:" + bay);
        } else {
            log(name + "() bad location format, ignoring record with serial=" + serial +
                "; location=" + location);
        }
    }
}

bool SMBIOS_TableOperations::getMotherBoardSerialNumber(std::string& serial) {
    dbg::info(0) << "SMBIOS_TableOperations::getMotherBoardSerialNumber" << std::endl;
    const Optional<BaseBoardInformation> board =
        getSMBIOS_TablePtr()->findFirstStructureOfType<BaseBoardInformation>();
    if (!board.valid()) return false;
    const Optional<std::string> found = board.get().getSerialNumber();
    dbg::info(0) << "Mother Board Serial Number : " << found << std::endl;
    return take(found, serial);
}

std::vector<Extension_Board_Inventory_Record_Information>
SMBIOS_TableOperations::getExtension_Board_Inventory_Record_Information() {
    return getSMBIOS_TablePtr()->findStructuresOfType<Extension_Board_Inventory_Record_Information>();
}
