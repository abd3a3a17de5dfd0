// The texts that replies show beside a device: its name, what it is, and for drives where it sits.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "model/DiscoveredDevice.h"

class DeviceDescriptorManager : boost::noncopyable {
public:
    virtual ~DeviceDescriptorManager() {}
    /// The device's identifier for types without a name of their own.
    virtual std::string getFriendlyName(const DiscoveredDevice& device) const = 0;
    virtual std::string getDescription(const DiscoveredDevice& device) const = 0;
    /// Empty for all but hard drives and their carriers.
    virtual std::string getLocation(const DiscoveredDevice& device) const = 0;
};
