// Builds the texts at each call from the device, its parents in the repository and the chosen language.
#pragma once

#include <optional>
#include <string>

#include "descriptors/DeviceDescriptorManager.h"
#include "events/UserMessage.h"
#include "model/PropertyName.h"

class DiscoveryRepository;
class PCI_BoardsFileReader;
class UserMessageStringifier;

class DeviceDescriptorManagerImpl : public DeviceDescriptorManager {
public:
    DeviceDescriptorManagerImpl(const UserMessageStringifier& stringifier,
                                const DiscoveryRepository& repository, PCI_BoardsFileReader& boards)
        : stringifier(stringifier), repository(repository), boards(boards) {}

    std::string getFriendlyName(const DiscoveredDevice& device) const override;
    std::string getDescription(const DiscoveredDevice& device) const override;
    std::string getLocation(const DiscoveredDevice& device) const override;

    // Pieces that the three share.
    std::string render(const UserMessage& message) const;
    /// The value of a property that was obtained, else the fallback.
    static std::string valueOf(const DiscoveredDevice& device, const std::string& property,
                               const std::string& fallback = "");
    /// The digits at the end of a text; none when there is nothing else in it.
    static std::string getTrailingDigits(const std::string& text);
    static std::string GetPropertyGroup(const PropertyName& group, const PropertyName& property);

    // Texts about a device's first parent of a kind, empty without one.
    std::string getParentControllerIdentifier(const DiscoveredDevice& device) const;
    std::string getSlotNumberForParentStorageController(const DiscoveredDevice& device) const;
    std::string getFriendlyNameForParentStorageController(const DiscoveredDevice& device) const;
    std::string getParentHardDrive(const DiscoveredDevice& device) const;

private:
    template <typename Predicate>
    std::optional<DiscoveredDevice> findParent(const DiscoveredDevice& device,
                                               const Predicate& predicate) const;

    std::string getDescriptionForIO_ACCELERATOR(const DiscoveredDevice& device) const;
    std::string getDescriptionForTEMPERATURE_SENSOR(const DiscoveredDevice& device) const;
    /// Whether the board list knows the device; only then the name is written.
    bool getDescription_PCI_Boards(const DiscoveredDevice& device, std::string& description) const;

    std::string getFriendlyConnectedToController(const DiscoveredDevice& controller) const;

    const UserMessageStringifier& stringifier;
    const DiscoveryRepository& repository;
    PCI_BoardsFileReader& boards;
};
