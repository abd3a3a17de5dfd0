/*
 * Keeps a device's properties in a vector and finds them by exact name with a linear search that
 * the lookups and the setter share. Setting a property overwrites it in place or appends it, so
 * the order of the report survives changes.
 */
#include "model/DiscoveredDevice.h"

#include <algorithm>
#include <stdexcept>

namespace {

// A template, so that const methods get a const iterator while setProperty() gets one it can write
// through.
template <typename Properties>
auto find(Properties& properties, const std::string& name) {
    return std::find_if(properties.begin(), properties.end(),
                        [&](const Property& property) { return property.getName() == name; });
}

}  // namespace

DiscoveredDevice::DiscoveredDevice(const std::string& identifier, const DeviceType& type,
                                   const std::vector<Property>& properties)
    : identifier(identifier), type(type), properties(properties) {
    if (identifier.empty())
        throw std::invalid_argument("Empty device identifier passed to DiscoveredDevice constructor");
}

bool DiscoveredDevice::hasProperty(const std::string& name) const {
    return find(properties, name) != properties.end();
}

bool DiscoveredDevice::hasValidProperty(const std::string& name) const {
    const auto property = find(properties, name);
    // A property holding a placeholder is there for hasProperty() but doesn't count here. The
    // check is on text, so it relies on the placeholders still reading as they did when the value
    // was stored.
    return property != properties.end() && property->getValue() != Property::NOT_AVAILABLE &&
           property->getValue() != Property::INVALID;
}

std::string DiscoveredDevice::getPropertyValue(const std::string& name) const {
    const auto property = find(properties, name);
    if (property == properties.end())
        throw std::invalid_argument("DiscoveredDevice::getPropertyValue(): propertyName '" + name +
                                    "' not found for device " + identifier);
    return property->getValue();
}

void DiscoveredDevice::setProperty(const std::string& name, const std::string& value) {
    const auto property = find(properties, name);
    // An existing property keeps its place, events, caption and description; only its value
    // changes. A new one goes to the end.
    if (property == properties.end())
        properties.push_back(Property(name, value));
    else
        property->setValue(value);
}

EventStatus DiscoveredDevice::getEventStatus() const {
    EventStatus status;
    for (const Property& property : properties) status.append(property.getEventStatus());
    return status;
}
