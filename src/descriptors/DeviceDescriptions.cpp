#include <map>

#include "datafiles/DiagConfigFileReader.h"
#include "datafiles/FileReaderFactory.h"
#include "datafiles/PCI_BoardsFileReader.h"
#include "descriptors/DeviceText.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "model/DevicePropertyNames.h"
#include "model/PCI_Header.h"

namespace P = DevicePropertyNames;

namespace {

/// The first of the properties that was obtained.
DeviceText firstOf(const std::vector<PropertyName>& properties, const std::string& fallback = "") {
    return [=](const Texts&, const DiscoveredDevice& device) {
        for (const PropertyName& property : properties)
            if (device.hasValidProperty(property)) return device.getPropertyValue(property);
        return fallback;
    };
}

/// All properties that have a value, each after its separator unless it is the first.
DeviceText joined(const std::vector<std::pair<std::string, PropertyName>>& properties) {
    return [=](const Texts&, const DiscoveredDevice& device) {
        std::string text;
        for (const auto& [separator, property] : properties) {
            const std::string value = Texts::valueOf(device, property);
            if (!value.empty()) text += (text.empty() ? "" : separator) + value;
        }
        return text;
    };
}

const std::map<DeviceType::DeviceTypeID, DeviceText>& getDescriptions() {
    static const auto& hardDrive = *lasting(joined(
        {{"", P::CAPACITY}, {", ", P::SPINDLE_SPEED}, {", ", P::DRIVE_TYPE}, {", ", P::MODEL_NUMBER}}));
    static const auto& descriptions = *lasting(std::map<DeviceType::DeviceTypeID, DeviceText>{
        {DeviceType::AUXILIARY_PLUNA_CARD, firstOf({P::PRODUCT_NAME})},
        {DeviceType::BATTERY_MODULE, firstOf({P::PRODUCT_NAME})},
        {DeviceType::BACKPLANE, firstOf({P::BP_NVRAM_NAME})},
        {DeviceType::BLADES_OPTIONS, fixed("Mezzanine Fru Data")},
        {DeviceType::BP_NV_ME, firstOf({P::BP_PLATFORM})},
        {DeviceType::CRYPTOKEY_USB, firstOf({P::PRODUCT_NAME})},
        {DeviceType::EEPROM, fixed("Eeprom Device")},
        {DeviceType::EXPRESS_BAY_SWITCH, firstOf({P::PRODUCT_NAME})},
        {DeviceType::HARD_DRIVE_OTHER_PORT, hardDrive},
        {DeviceType::HARD_DRIVE, hardDrive},
        {DeviceType::FAN_SLOT, firstOf({P::FAN_SENSOR_ID_STRING})},
        {DeviceType::FAN_GROUP, fixed("Device Grouping All Fans")},
        {DeviceType::FIBRE_CHANNEL, firstOf({P::MODEL_DESCRIPTION})},
        {DeviceType::FLASH_DRIVE, message(Msg::flashDrive)},
        {DeviceType::HOOD_INTRUSION_SENSOR, fixed("Hardware Intrusion Physical Security Sensor")},
        {DeviceType::TAVO_DEVICE, firstOf({P::TYPE}, "Integrated Sentrel V")},
        {DeviceType::OMBER, fixed("Omber Log")},
        {DeviceType::INTERNAL_HEALTH_LED_DEVICE, message(Msg::internalHealthLED_OnFrontOfServer)},
        {DeviceType::TESSALY, message(Msg::zorvikInternalUSB_Device)},
        {DeviceType::KEYBOARD, firstOf({P::MODEL})},
        {DeviceType::LOGICAL_DRIVE,
         joined({{"", P::CAPACITY}, {", ", P::FAULT_TOLERANCE_DESCRIPTION}, {" - ", P::STATUS_DESCRIPTION}})},
        {DeviceType::MOTHERBOARD, fixed("Motherboard")},
        {DeviceType::MOUSE, firstOf({P::MODEL})},
        {DeviceType::NETWORK_GROUP_DEVICE, fixed("Device Grouping All Ethernet Network Devices")},
        {DeviceType::NON_DISK_DEVICE, fixed("Nondisk Device")},
        {DeviceType::NVME_CARD, firstOf({P::MODEL_NUMBER})},
        {DeviceType::NVME_DRIVE, firstOf({P::MODEL_NUMBER})},
        {DeviceType::QUORV_STORAGE_EXPANDER, firstOf({P::PRODUCT_NAME})},
        {DeviceType::OFFLINE_PHYSICAL_DRIVE, fixed("Offline Physical Drive")},
        {DeviceType::OPTICAL_DRIVE, joined({{"", P::DRIVE_TYPE}, {", ", P::MODEL_NUMBER}})},
        {DeviceType::POWER_MANAGEMENT_PIC, message(Msg::powerManagementController)},
        {DeviceType::POWER_SLOT, firstOf({P::POWER_SUPPLY_ID_STRING})},
        {DeviceType::POWER_SUPPLY_GROUP, fixed("Device Grouping All Power Supplies")},
        {DeviceType::PROCESSOR_PACKAGE, firstOf({P::MODEL})},
        {DeviceType::PROCESSOR_SUBSYSTEM, fixed("Device Grouping All Processors")},
        {DeviceType::ZINQ_BOARD, message(Msg::zinqBoardDeviceDescription)},
        {DeviceType::RDX_REMOVABLE_DRIVE, joined({{"", P::CAPACITY}, {", ", P::MODEL_NUMBER}})},
        {DeviceType::REMOVABLE_DRIVE, joined({{"", P::CAPACITY}, {", ", P::MODEL_NUMBER}})},
        {DeviceType::RISER, firstOf({P::MODEL})},
        {DeviceType::VELMAR_HW_KEY, message(Msg::velmarKit)},
        {DeviceType::SAS_CABLE, fixed("Sas Cable")},
        {DeviceType::SD_CARD, message(Msg::sdCard)},
        {DeviceType::QUENBY, fixed("Carrier Attached To Hard Drive")},
        {DeviceType::QUENBY_OTHER_PORT, fixed("Carrier Attached To Hard Drive")},
        {DeviceType::QUENBYS, fixed("Device Grouping All Quenbys ")},
        {DeviceType::STORAGE_CONTROLLER, firstOf({P::MODEL_NUMBER, P::PRODUCT_NAME})},
        {DeviceType::STORAGE_CONTROLLER_CACHE, firstOf({P::TOTAL_MEMORY_SIZE, P::INSTALLED_MEMORY_SIZE})},
        {DeviceType::STORAGE_CONTROLLER_CACHE_BACKUP_POWER, firstOf({P::BACKUP_POWER_TYPE})},
        {DeviceType::STORAGE_ENCLOSURE_PROCESSOR, firstOf({P::PRODUCT_NAME})},
        {DeviceType::STORAGE_ENCLOSURE_TEMPERATURE_SENSOR, fixed("Storage Enclosure Temperature Sensor")},
        {DeviceType::STORAGE_EXPANDER, firstOf({P::PRODUCT_NAME})},
        {DeviceType::TAPE_DRIVE, firstOf({P::MODEL_NUMBER})},
        {DeviceType::TEMP_GROUP, fixed("Device Grouping All Temperature Devices")},
        {DeviceType::TRUSTED_PLATFORM_MODULE, firstOf({P::CHIP_IDENTIFIER})},
        {DeviceType::UID_DEVICE, message(Msg::unitID_Light)},
        {DeviceType::UNSUPPORTED, fixed("Unsupported")},
    });
    return descriptions;
}

}  // namespace

std::string DeviceDescriptorManagerImpl::getDescription(const DiscoveredDevice& device) const {
    const DeviceType type = device.getDeviceType();
    if (type == DeviceType::IO_ACCELERATOR) return getDescriptionForIO_ACCELERATOR(device);
    if (type == DeviceType::TEMP) return getDescriptionForTEMPERATURE_SENSOR(device);
    const auto description = getDescriptions().find(type.getID());
    return description == getDescriptions().end() ? "" : description->second(*this, device);
}

std::string DeviceDescriptorManagerImpl::getDescriptionForTEMPERATURE_SENSOR(
    const DiscoveredDevice& device) const {
    if (FileReaderFactory().createDiagConfigFileReader()->isFactoryMode())
        return render(Msg::temperatureSensingDevice);
    return valueOf(device, P::TEMPERATURE_SENSOR_SENSOR_ID_STRING);
}

std::string DeviceDescriptorManagerImpl::getDescriptionForIO_ACCELERATOR(
    const DiscoveredDevice& device) const {
    std::string boardName;
    if (getDescription_PCI_Boards(device, boardName)) return boardName;
    return firstOf({P::MODEL, P::MODEL_NUMBER})(*this, device);
}

bool DeviceDescriptorManagerImpl::getDescription_PCI_Boards(const DiscoveredDevice& device,
                                                            std::string& description) const {
    const char SIGNATURE[] =
        "bool DeviceDescriptorManagerImpl::getDescription_PCI_Boards(const DiscoveredDevice&, string&) const";
    try {
        boards.parseFile();
        std::vector<std::string> texts;
        for (const PropertyName& name :
             {P::PCI_VENDOR_ID, P::PCI_DEVICE_ID, P::PCI_SUBSYSTEM_VENDOR_ID, P::PCI_SUBSYSTEM_DEVICE_ID})
            texts.push_back(device.getPropertyValue(GetPropertyGroup(P::PCI, name)));
        UINT16 identifiers[4];
        for (std::size_t ii = texts.size(); ii-- > 0;)
            identifiers[ii] = Utility::our_lexical_cast<UINT16>(texts[ii]);
        const PCI::PCI_Header header(0, 0, 0, identifiers[0], identifiers[1], identifiers[2], identifiers[3],
                                     0, 0, 0, 0, 0);
        PCI_BoardsFileReader::Board board;
        if (!boards.getPCI_Board(header, board)) return false;
        description = board.name;
        return true;
    } catch (const std::exception& exception) {
        dbg::err(0) << describeException(SIGNATURE, exception) << "; returning false." << std::endl;
    } catch (...) {
        dbg::err(0) << SIGNATURE << " has caught an unknown exception; returning false." << std::endl;
    }
    return false;
}
