#include "descriptors/DeviceDescriptorManagerImpl.h"
#include "events/Msg.h"
#include "model/DevicePropertyNames.h"
#include "model/DiscoveryRepository.h"

namespace P = DevicePropertyNames;

namespace {

/// Stands for the value of a property that was obtained and is empty.
const char UNAVAILABLE[] = "?";

std::string shownValueOf(const DiscoveredDevice& device, const std::string& property) {
    if (!device.hasValidProperty(property)) return "";
    const std::string value = device.getPropertyValue(property);
    return value.empty() ? UNAVAILABLE : value;
}

}  // namespace

std::string DeviceDescriptorManagerImpl::getLocation(const DiscoveredDevice& device) const {
    switch (device.getDeviceType().getID()) {
        case DeviceType::HARD_DRIVE:
        case DeviceType::OFFLINE_PHYSICAL_DRIVE:
        case DeviceType::QUENBY:
        case DeviceType::QUENBY_OTHER_PORT:
            break;
        default:
            return "";
    }

    // Controllers of one family report a connector, those of the other don't.
    const std::string connector = shownValueOf(device, GetPropertyGroup(P::DRIVE_POSITION, P::CONNECTOR));
    const std::string enclosure =
        shownValueOf(device, GetPropertyGroup(P::DRIVE_POSITION, P::ENCLOSURE_NUMBER));
    const std::string bay = shownValueOf(device, GetPropertyGroup(P::DRIVE_POSITION, P::ENCLOSURE_BAY));
    if (enclosure.empty() || bay.empty()) return "";
    const std::string location =
        render(connector.empty() ? Msg::adaptecHardDriveDeviceLocationInformation % enclosure % bay
                                 : Msg::cissHardDriveDeviceLocationInformation % connector % enclosure % bay);

    const std::string controller = getParentControllerIdentifier(device);
    if (location.empty() || controller.empty()) return location;
    return location + " " + getFriendlyConnectedToController(repository.getDiscoveredDevice(controller));
}

std::string DeviceDescriptorManagerImpl::getFriendlyConnectedToController(
    const DiscoveredDevice& controller) const {
    const std::string type = valueOf(controller, P::CONTROLLER_TYPE);
    const UserMessage& kind = type == "CISS"   ? Msg::ferroxController
                              : type == "CSMI" ? Msg::arrayController
                                               : Msg::storageController;
    return render(Msg::connectedTo) + " " + shownValueOf(controller, P::MODEL_NUMBER) + " " + render(kind) +
           ", " + render(Msg::pciSlotNumberX % shownValueOf(controller, P::PCI_SLOT_NUMBER)) + ".";
}
