#include "descriptors/DeviceDescriptorManagerImpl.h"

#include "events/Msg.h"
#include "events/UserMessageStringifier.h"
#include "model/DevicePropertyNames.h"
#include "model/DiscoveryRepository.h"

namespace {

bool isStorageController(const DiscoveredDevice& device) {
    return device.getDeviceType() == DeviceType::STORAGE_CONTROLLER;
}

}  // namespace

std::string DeviceDescriptorManagerImpl::render(const UserMessage& message) const {
    return stringifier.getString(message);
}

std::string DeviceDescriptorManagerImpl::valueOf(const DiscoveredDevice& device, const std::string& property,
                                                 const std::string& fallback) {
    return device.hasValidProperty(property) ? device.getPropertyValue(property) : fallback;
}

std::string DeviceDescriptorManagerImpl::getTrailingDigits(const std::string& text) {
    const std::size_t last = text.find_last_not_of("0123456789");
    return last == std::string::npos ? "" : text.substr(last + 1);
}

std::string DeviceDescriptorManagerImpl::GetPropertyGroup(const PropertyName& group,
                                                          const PropertyName& property) {
    return (FullPropertyName(group) / property).getFormattedName();
}

template <typename Predicate>
std::optional<DiscoveredDevice> DeviceDescriptorManagerImpl::findParent(const DiscoveredDevice& device,
                                                                        const Predicate& predicate) const {
    for (const std::string& identifier : repository.getParents(device.getDeviceIdentifier())) {
        const DiscoveredDevice parent = repository.getDiscoveredDevice(identifier);
        if (predicate(parent)) return parent;
    }
    return std::nullopt;
}

std::string DeviceDescriptorManagerImpl::getParentControllerIdentifier(const DiscoveredDevice& device) const {
    const auto parent = findParent(device, isStorageController);
    return parent ? parent->getDeviceIdentifier() : "";
}

std::string DeviceDescriptorManagerImpl::getSlotNumberForParentStorageController(
    const DiscoveredDevice& device) const {
    const std::string slot = DevicePropertyNames::PCI_SLOT_NUMBER;
    const auto parent = findParent(device, [&](const DiscoveredDevice& candidate) {
        return isStorageController(candidate) && candidate.hasValidProperty(slot);
    });
    return parent ? render(Msg::storageControllerInSlotN % parent->getPropertyValue(slot)) : "";
}

std::string DeviceDescriptorManagerImpl::getFriendlyNameForParentStorageController(
    const DiscoveredDevice& device) const {
    const auto parent = findParent(device, isStorageController);
    return parent ? getFriendlyName(*parent) : "";
}

std::string DeviceDescriptorManagerImpl::getParentHardDrive(const DiscoveredDevice& device) const {
    const auto parent = findParent(device, [](const DiscoveredDevice& candidate) {
        return candidate.getDeviceType() == DeviceType::HARD_DRIVE ||
               candidate.getDeviceType() == DeviceType::HARD_DRIVE_OTHER_PORT;
    });
    return parent ? render(Msg::hardDriveN % getTrailingDigits(parent->getDeviceIdentifier())) : "";
}
