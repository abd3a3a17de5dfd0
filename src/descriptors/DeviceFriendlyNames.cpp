#include "descriptors/DeviceText.h"

#include <map>

#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "model/DevicePropertyNames.h"

namespace {

std::string digitsOf(const DiscoveredDevice& device) {
    return Texts::getTrailingDigits(device.getDeviceIdentifier());
}

/// The message with the number at the end of the device's identifier.
DeviceText numbered(const UserMessage& name) {
    return [name](const Texts& texts, const DiscoveredDevice& device) {
        return texts.render(name % digitsOf(device));
    };
}

DeviceText withProperty(const UserMessage& name, const PropertyName& property) {
    return [name, property](const Texts& texts, const DiscoveredDevice& device) {
        return texts.render(name % Texts::valueOf(device, property));
    };
}

std::string logicalDrive(const Texts& texts, const DiscoveredDevice& device) {
    return texts.render(Msg::logicalDriveN %
                        Texts::valueOf(device, DevicePropertyNames::LOGICAL_INDEX, digitsOf(device)));
}

std::string powerSlot(const Texts& texts, const DiscoveredDevice& device) {
    const std::string label = Texts::valueOf(device, DevicePropertyNames::POWER_SUPPLY_LABEL);
    return texts.render(Msg::powerSupplyN % Texts::getTrailingDigits(label));
}

std::string networkDevice(const Texts& texts, const DiscoveredDevice& device) {
    const std::string slot = Texts::valueOf(device, DevicePropertyNames::PCI_SLOT_NUMBER);
    return texts.render(Msg::networkN % digitsOf(device) % slot % slot);
}

std::string quenbyOtherPort(const Texts& texts, const DiscoveredDevice& device) {
    const std::string name = texts.render(Msg::quenbyOtherPortN % digitsOf(device));
    const std::string parent = texts.getParentHardDrive(device);
    dbg::info(0) << ": getFriendlyNameForQUENBY_OTHER_PORT = " << parent << std::endl;
    return name;
}

std::string storageController(const Texts& texts, const DiscoveredDevice& device) {
    const std::string type = Texts::valueOf(device, DevicePropertyNames::CONTROLLER_TYPE);
    const std::string slot = DevicePropertyNames::PCI_SLOT_NUMBER;
    const std::string name =
        texts.render(type == "CISS"                                      ? Msg::ferroxController
                     : type == "SATA" || type == "SAS" || type == "SCSI" ? Msg::xStorageController % type
                     : type == "CSMI"                                    ? Msg::arrayController
                                                                         : Msg::storageController);
    return device.hasValidProperty(slot)
               ? name + ", " + texts.render(Msg::pciSlotNumberX % device.getPropertyValue(slot))
               : name;
}

/// Adds ", " and a text about a parent, where there is one.
DeviceText withParent(const DeviceText& name,
                      std::string (Texts::*describeParent)(const DiscoveredDevice&) const) {
    return [name, describeParent](const Texts& texts, const DiscoveredDevice& device) {
        const std::string parent = (texts.*describeParent)(device);
        return name(texts, device) + (parent.empty() ? "" : ", " + parent);
    };
}

DeviceText inSlot(const DeviceText& name) {
    return withParent(name, &Texts::getSlotNumberForParentStorageController);
}
DeviceText onHardDrive(const DeviceText& name) {
    return withParent(name, &Texts::getParentHardDrive);
}

std::string tapeDrive(const Texts& texts, const DiscoveredDevice& device) {
    const DeviceText name = numbered(Msg::tapeDriveN);
    const std::string type = Texts::valueOf(device, DevicePropertyNames::DRIVE_TYPE);
    return type == "USB" ? name(texts, device) + " (" + type + ")" : inSlot(name)(texts, device);
}

const std::map<DeviceType::DeviceTypeID, DeviceText>& getNames() {
    namespace P = DevicePropertyNames;
    static const auto& names = *lasting(std::map<DeviceType::DeviceTypeID, DeviceText>{
        {DeviceType::AUXILIARY_PLUNA_CARD, message(Msg::auxiliaryPLUNA_Card)},
        {DeviceType::BATTERY_MODULE, numbered(Msg::batteryModuleN)},
        {DeviceType::BACKPLANE, inSlot(numbered(Msg::backplaneN))},
        {DeviceType::BP_NV_ME, numbered(Msg::bpNVMeN)},
        {DeviceType::CRYPTOKEY_USB, message(Msg::crypTokenDevice)},
        {DeviceType::EEPROM, numbered(Msg::eepromN)},
        {DeviceType::EXPRESS_BAY_SWITCH, numbered(Msg::expressBaySwitchN)},
        {DeviceType::HARD_DRIVE_OTHER_PORT, inSlot(numbered(Msg::hardDriveOtherPortN))},
        {DeviceType::FAN_SLOT, withProperty(Msg::fanSlotN, P::FAN_DEVICE_INDEX)},
        {DeviceType::FAN_GROUP, withProperty(Msg::fanGroupN, P::FAN_DEVICE_INDEX)},
        {DeviceType::FLASH_DRIVE, numbered(Msg::flashDriveN)},
        {DeviceType::HARD_DRIVE, inSlot(numbered(Msg::hardDriveN))},
        {DeviceType::HOOD_INTRUSION_SENSOR, numbered(Msg::hoodIntrutionSensorN)},
        {DeviceType::TAVO_DEVICE, fixed("TAVO Device")},
        {DeviceType::OMBER, fixed("OMBER Verify")},
        {DeviceType::INTERNAL_HEALTH_LED_DEVICE, message(Msg::internalHealthLED)},
        {DeviceType::TESSALY, numbered(Msg::tessalyN)},
        {DeviceType::KEYBOARD, numbered(Msg::keyboardN)},
        {DeviceType::LOGICAL_DRIVE, inSlot(logicalDrive)},
        {DeviceType::MOTHERBOARD, numbered(Msg::motherboardN)},
        {DeviceType::MOUSE, numbered(Msg::mouseN)},
        {DeviceType::NETWORK_DEVICE, networkDevice},
        {DeviceType::NETWORK_GROUP_DEVICE, numbered(Msg::networkGroupN)},
        {DeviceType::NON_DISK_DEVICE, inSlot(numbered(Msg::nonDiskDeviceN))},
        {DeviceType::NVME_CARD, numbered(Msg::nvmeCardN)},
        {DeviceType::NVME_DRIVE, numbered(Msg::nvmeDriveN)},
        {DeviceType::OFFLINE_PHYSICAL_DRIVE, inSlot(numbered(Msg::offlineHardDriveN))},
        {DeviceType::OPTICAL_DRIVE, numbered(Msg::opticalDriveN)},
        {DeviceType::POWER_MANAGEMENT_PIC, message(Msg::powerMonitoring)},
        {DeviceType::POWER_SLOT, powerSlot},
        {DeviceType::POWER_SUPPLY_GROUP, numbered(Msg::powerSupplyGroupN)},
        {DeviceType::PROCESSOR_PACKAGE, numbered(Msg::processorPackageN)},
        {DeviceType::PROCESSOR_SUBSYSTEM, message(Msg::processorSubsystem)},
        {DeviceType::ZINQ_BOARD, fixed("ZINQ Board")},
        {DeviceType::RDX_REMOVABLE_DRIVE, numbered(Msg::rdxRemovableDriveN)},
        {DeviceType::REMOVABLE_DRIVE, numbered(Msg::removableDriveN)},
        {DeviceType::RISER, message(Msg::riser)},
        {DeviceType::VELMAR_HW_KEY, numbered(Msg::velmarHwKeyN)},
        {DeviceType::SAS_CABLE, numbered(Msg::sasCableN)},
        {DeviceType::SD_CARD, numbered(Msg::sdCardN)},
        {DeviceType::QUENBY, onHardDrive(numbered(Msg::quenbyN))},
        {DeviceType::QUENBY_OTHER_PORT, onHardDrive(quenbyOtherPort)},
        {DeviceType::QUENBYS, inSlot(numbered(Msg::quenbysN))},
        {DeviceType::STORAGE_CONTROLLER_CACHE, inSlot(message(Msg::controllerCache))},
        {DeviceType::STORAGE_CONTROLLER_CACHE_BACKUP_POWER, inSlot(message(Msg::cacheBackupPowerSource))},
        {DeviceType::STORAGE_ENCLOSURE_COOLING_FAN, numbered(Msg::storageEnclosureCoolingFanN)},
        {DeviceType::STORAGE_ENCLOSURE_PORT_A1_SAS_CONNECTOR,
         numbered(Msg::storageEnclosurePortA1_SAS_ConnectorN)},
        {DeviceType::STORAGE_ENCLOSURE_PORT_A2_SAS_CONNECTOR,
         numbered(Msg::storageEnclosurePortA2_SAS_ConnectorN)},
        {DeviceType::STORAGE_ENCLOSURE_PORT_B1_SAS_CONNECTOR,
         numbered(Msg::storageEnclosurePortB1_SAS_ConnectorN)},
        {DeviceType::STORAGE_ENCLOSURE_PORT_B2_SAS_CONNECTOR,
         numbered(Msg::storageEnclosurePortB2_SAS_ConnectorN)},
        {DeviceType::STORAGE_ENCLOSURE_POWER_SUPPLY, numbered(Msg::storageEnclosurePowerSupplyN)},
        {DeviceType::STORAGE_ENCLOSURE_PROCESSOR, numbered(Msg::storageEnclosureProcessorN)},
        {DeviceType::STORAGE_ENCLOSURE_TEMPERATURE_SENSOR, numbered(Msg::storageEnclosureTemperatureSensorN)},
        {DeviceType::STORAGE_EXPANDER, numbered(Msg::storageExpanderN)},
        {DeviceType::TEMP_GROUP, numbered(Msg::temperatureSensorGroupN)},
        {DeviceType::TEMP, numbered(Msg::temperatureSensorN)},
        {DeviceType::TRUSTED_PLATFORM_MODULE, numbered(Msg::trustedPlatformModuleN)},
        {DeviceType::UID_DEVICE, message(Msg::uid)},
        {DeviceType::STORAGE_CONTROLLER, storageController},
        {DeviceType::TAPE_DRIVE, tapeDrive},
    });
    return names;
}

}  // namespace

std::string DeviceDescriptorManagerImpl::getFriendlyName(const DiscoveredDevice& device) const {
    const auto name = getNames().find(device.getDeviceType().getID());
    return name == getNames().end() ? device.getDeviceIdentifier() : name->second(*this, device);
}
