// Makes a device step by step. Open groups become the leading parts of the names added meanwhile.
#pragma once

#include <boost/noncopyable.hpp>

#include <deque>
#include <string>
#include <vector>

#include "model/DiscoveredDevice.h"

class DiscoveredDeviceBuilder : boost::noncopyable {
public:
    virtual ~DiscoveredDeviceBuilder() {}
    virtual void startGroup(const std::string& name) = 0;
    /// Stores Property::INVALID for a failed retrieval and Property::NOT_AVAILABLE for an empty one.
    virtual void addProperty(const std::string& name, const std::string& value,
                             const EventStatus& status) = 0;
    virtual void addProperty(const std::string& name, const std::string& value) = 0;
    virtual void endGroup() = 0;
    virtual void endAllGroups() = 0;
    /// Throws std::domain_error while a group is open.
    virtual DiscoveredDevice getDiscoveredDevice() const = 0;
};

class DiscoveredDeviceBuilderImpl : public DiscoveredDeviceBuilder {
public:
    DiscoveredDeviceBuilderImpl(const std::string& identifier, const DeviceType& type)
        : identifier(identifier), type(type) {}
    void startGroup(const std::string& name) override { groups.push_back(name); }
    void addProperty(const std::string& name, const std::string& value, const EventStatus& status) override;
    void addProperty(const std::string& name, const std::string& value) override;
    void endGroup() override;
    void endAllGroups() override { groups.clear(); }
    DiscoveredDevice getDiscoveredDevice() const override;

private:
    std::vector<Property> properties;
    std::string identifier;
    DeviceType type;
    std::deque<std::string> groups;
};
