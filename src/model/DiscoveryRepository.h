// The devices that discovery found, and which belongs to which.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>
#include <vector>

#include "model/DiscoveredDevice.h"

typedef std::vector<std::string> DeviceIdentifierList;

class DiscoveryRepository : boost::noncopyable {
public:
    virtual ~DiscoveryRepository() {}
    /// Throws std::domain_error for an identifier that exists already.
    virtual void addDiscoveredDevice(const DiscoveredDevice& device) = 0;
    virtual bool hasDiscoveredDevice(const std::string& identifier) const = 0;
    /// Throws std::domain_error.
    virtual DiscoveredDevice getDiscoveredDevice(const std::string& identifier) const = 0;
    virtual DeviceIdentifierList getAllDevices() const = 0;
    virtual void associate(const std::string& parentIdentifier, const std::string& childIdentifier) = 0;
    virtual DeviceIdentifierList getParents(const std::string& identifier) const = 0;
    virtual DeviceIdentifierList getChildren(const std::string& identifier) const = 0;
    /// The devices of a type that hold all the given properties with equal values.
    virtual DeviceIdentifierList getDevicesOf(const DeviceType& type,
                                              std::vector<Property> matchProperties) const = 0;
    virtual DeviceIdentifierList getDevicePropertyValuesOf(const DeviceType& type,
                                                           std::string propertyName) const = 0;
    /// Puts the new device's properties into the first stored one that matches; whether there was one.
    virtual bool mergeMatchingDevice(const DiscoveredDevice& newDevice,
                                     const std::vector<Property>& matchProperties) = 0;
    virtual void swap(DiscoveryRepository& other) = 0;
};

typedef boost::shared_ptr<DiscoveryRepository> DiscoveryRepositoryPtr;
