// Tells the devices that a test applies to: those of one type whose properties pass all filters.
#pragma once

#include <boost/function.hpp>

#include <map>
#include <string>

#include "model/DiscoveredDevice.h"

class DeviceAssociator {
public:
    typedef boost::function<bool(const std::string&)> Predicate;

    explicit DeviceAssociator(const DeviceType& type) : type(type) {}
    virtual ~DeviceAssociator() {}
    virtual DeviceType getDeviceType() const { return type; }
    /// One predicate for each property; throws std::invalid_argument for a second one.
    virtual void addFilterPredicate(const std::string& propertyName, const Predicate& predicate);
    /// A device without a valid value for a filtered property doesn't match.
    virtual bool matchesDevice(const DiscoveredDevice& device) const;

private:
    DeviceType type;
    std::map<std::string, Predicate> filters;
};
