// A device that discovery found, with its properties in the order of their report.
#pragma once

#include <string>
#include <vector>

#include "model/DeviceType.h"
#include "model/Property.h"

/// Lookups take the first property of a name.
class DiscoveredDevice {
public:
    DiscoveredDevice(const std::string& identifier, const DeviceType& type,
                     const std::vector<Property>& properties);

    std::string getDeviceIdentifier() const { return identifier; }
    DeviceType getDeviceType() const { return type; }
    std::vector<Property> getProperties() const { return properties; }
    bool hasProperty(const std::string& name) const;
    /// Whether the property is there and its value was obtained.
    bool hasValidProperty(const std::string& name) const;
    /// Throws std::invalid_argument for a name that the device lacks.
    std::string getPropertyValue(const std::string& name) const;
    void setProperty(const std::string& name, const std::string& value);
    /// The events of all properties.
    EventStatus getEventStatus() const;
    bool operator==(const DiscoveredDevice& other) const = default;

private:
    std::string identifier;
    DeviceType type;
    std::vector<Property> properties;
};
