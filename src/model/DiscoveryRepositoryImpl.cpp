/*
 * Stores devices in the order they were added and finds them by identifier through a map of their
 * positions in the vector. Links between devices are held as identifiers, once as a set of pairs
 * that refuses repeats and once as a list for each direction. Devices must be added before they
 * can be linked. Queries by type and property scan the vector, and results are copies, so callers
 * change stored data only through the repository's own methods.
 */
#include "model/DiscoveryRepositoryImpl.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/Debugger.h"

namespace {

// An empty property list matches every device of the type, since std::all_of() is true for an
// empty range.
bool matches(const DiscoveredDevice& device, const DeviceType& type,
             const std::vector<Property>& properties) {
    return device.getDeviceType() == type &&
           std::all_of(properties.begin(), properties.end(), [&](const Property& property) {
               // Guards the next call, which throws for a name that the device lacks.
               return device.hasProperty(property.getName()) &&
                      device.getPropertyValue(property.getName()) == property.getValue();
           });
}

DeviceIdentifierList getAssociated(const std::map<std::string, DeviceIdentifierList>& associations,
                                   const std::string& identifier) {
    const auto found = associations.find(identifier);
    // An identifier without links, or one that isn't in the repository, gives an empty list and no
    // exception.
    return found == associations.end() ? DeviceIdentifierList() : found->second;
}

}  // namespace

void DiscoveryRepositoryImpl::addDiscoveredDevice(const DiscoveredDevice& device) {
    // Must come before the vector grows: otherwise a repeated identifier would leave a device
    // there that no position refers to.
    if (hasDiscoveredDevice(device.getDeviceIdentifier()))
        throw std::domain_error("DiscoveryRepositoryImpl::addDiscoveredDevice(): a device with identifier '" +
                                device.getDeviceIdentifier() + "' already exists.");
    devices.push_back(device);
    // The third device gets position 2. Positions stay valid because devices are only appended,
    // never removed or reordered.
    positions.emplace(device.getDeviceIdentifier(), devices.size() - 1);
}

bool DiscoveryRepositoryImpl::hasDiscoveredDevice(const std::string& identifier) const {
    return positions.count(identifier) != 0;
}

DiscoveredDevice DiscoveryRepositoryImpl::getDiscoveredDevice(const std::string& identifier) const {
    const auto position = positions.find(identifier);
    if (position == positions.end())
        throw std::domain_error("DiscoveryRepositoryImpl::getDiscoveredDevice(): device identifier '" +
                                identifier + "' not found.");
    return devices[position->second];
}

DeviceIdentifierList DiscoveryRepositoryImpl::getAllDevices() const {
    DeviceIdentifierList identifiers;
    for (const DiscoveredDevice& device : devices) identifiers.push_back(device.getDeviceIdentifier());
    return identifiers;
}

void DiscoveryRepositoryImpl::associate(const std::string& parentIdentifier,
                                        const std::string& childIdentifier) {
    const std::string parentLine = "\nparent = \"" + parentIdentifier + "\"";
    const std::string childLine = "\nchild = \"" + childIdentifier + "\"";
    // Tested before the lookups, so an unknown identifier given for both sides is reported as the
    // same device. These three checks throw std::invalid_argument, whereas a repeated link throws
    // std::domain_error.
    if (parentIdentifier == childIdentifier)
        throw std::invalid_argument("associate: The parent and child cannot be the same device." +
                                    parentLine + childLine);
    if (!hasDiscoveredDevice(parentIdentifier))
        throw std::invalid_argument("associate: The parent device is not in the repository." + parentLine);
    if (!hasDiscoveredDevice(childIdentifier))
        throw std::invalid_argument("associate: The child device is not in the repository." + childLine);

    // The set refuses a repeated pair before either list is touched, so the lists hold no
    // duplicates. Pairs are directed: ("a", "b") and ("b", "a") are different entries.
    if (!associations.emplace(parentIdentifier, childIdentifier).second)
        throw std::domain_error("DiscoveryRepositoryImpl::associate(): the device with identifier '" +
                                parentIdentifier + "' is already a parent of the device with identifier '" +
                                childIdentifier + "'.");
    // Both directions are recorded together. Linking parent "a" to child "b" appends "a" to
    // parents["b"] and "b" to children["a"].
    parents[childIdentifier].push_back(parentIdentifier);
    children[parentIdentifier].push_back(childIdentifier);
}

DeviceIdentifierList DiscoveryRepositoryImpl::getParents(const std::string& identifier) const {
    return getAssociated(parents, identifier);
}

DeviceIdentifierList DiscoveryRepositoryImpl::getChildren(const std::string& identifier) const {
    return getAssociated(children, identifier);
}

DeviceIdentifierList DiscoveryRepositoryImpl::getDevicesOf(const DeviceType& type,
                                                           std::vector<Property> matchProperties) const {
    DeviceIdentifierList identifiers;
    // Identifiers come out in the order in which the devices were added.
    for (const DiscoveredDevice& device : devices)
        if (matches(device, type, matchProperties)) identifiers.push_back(device.getDeviceIdentifier());
    return identifiers;
}

DeviceIdentifierList DiscoveryRepositoryImpl::getDevicePropertyValuesOf(const DeviceType& type,
                                                                        std::string propertyName) const {
    // Holds property values here, not identifiers, although the list type is the same. Equal
    // values from several devices are all kept.
    DeviceIdentifierList values;
    for (const DiscoveredDevice& device : devices) {
        dbg::info(0) << "virtual DeviceIdentifierList DiscoveryRepositoryImpl::getDevicePropertyValuesOf("
                        "const DeviceType&, std::__cxx11::string) const DeviceType "
                     << device.getDeviceType() << std::endl;
        if (!(device.getDeviceType() == type)) continue;
        dbg::info(0) << "Checking for property [" << propertyName << "]" << std::endl;
        // Asks only whether the property exists, so placeholders such as Property::NOT_AVAILABLE
        // are returned as well.
        if (!device.hasProperty(propertyName)) continue;
        values.push_back(device.getPropertyValue(propertyName));
        dbg::info(0) << "found property [" << values.back() << "]" << std::endl;
    }
    return values;
}

bool DiscoveryRepositoryImpl::mergeMatchingDevice(const DiscoveredDevice& newDevice,
                                                  const std::vector<Property>& matchProperties) {
    // Takes the first match in order of addition; later devices that match too stay unchanged.
    const auto stored = std::find_if(devices.begin(), devices.end(), [&](const DiscoveredDevice& device) {
        return matches(device, newDevice.getDeviceType(), matchProperties);
    });
    if (stored == devices.end()) return false;
    // Overwrites equal names and appends new ones: {a=1, b=2} merged with {b=3, c=4} becomes {a=1,
    // b=3, c=4}. The stored device keeps its identifier, so positions and links remain right. Only
    // names and values are carried over, not the new properties' events.
    for (const Property& property : newDevice.getProperties())
        stored->setProperty(property.getName(), property.getValue());
    return true;
}

void DiscoveryRepositoryImpl::swap(DiscoveryRepository& other) {
    // The cast to a reference throws before anything is exchanged, so both repositories are intact
    // if it fails.
    auto& repository = dynamic_cast<DiscoveryRepositoryImpl&>(other);
    // The containers have to change hands together: positions index into devices, and the links
    // name devices of the same repository.
    devices.swap(repository.devices);
    positions.swap(repository.positions);
    associations.swap(repository.associations);
    parents.swap(repository.parents);
    children.swap(repository.children);
}
