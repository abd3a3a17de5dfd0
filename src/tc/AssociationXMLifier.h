// Writes into a device's element how it belongs to other devices.
#pragma once

#include <boost/noncopyable.hpp>

#include <map>
#include <string>

#include "model/DiscoveredDevice.h"
#include "xml/XML_Element.h"

class DeviceDescriptorManager;
class PropertyDescriptorManager;

/// Both ends of an association carry the same name. Each operation returns the element it added.
class AssociationXMLifier : boost::noncopyable {
public:
    virtual ~AssociationXMLifier() {}
    /// The other device is a parent of this one.
    virtual XML_ElementPtr addChildAssociatorToDevice(const std::string& otherDeviceName,
                                                      XML_ElementPtr deviceElement) const = 0;
    /// The other device is a child of this one.
    virtual XML_ElementPtr addParentAssociatorToDevice(const std::string& otherDeviceName,
                                                       XML_ElementPtr deviceElement) const = 0;
    /// A property that names a parent in words.
    virtual XML_ElementPtr addParentPropertyToDevice(const DiscoveredDevice& parentDevice,
                                                     XML_ElementPtr deviceElement) const = 0;
};

class CorvaneTC_AssociationXMLifier : public AssociationXMLifier {
public:
    CorvaneTC_AssociationXMLifier(const DeviceDescriptorManager& deviceDescriptors,
                                  const PropertyDescriptorManager& propertyDescriptors)
        : deviceDescriptors(deviceDescriptors), propertyDescriptors(propertyDescriptors) {}
    XML_ElementPtr addChildAssociatorToDevice(const std::string& otherDeviceName,
                                              XML_ElementPtr deviceElement) const override;
    XML_ElementPtr addParentAssociatorToDevice(const std::string& otherDeviceName,
                                               XML_ElementPtr deviceElement) const override;
    XML_ElementPtr addParentPropertyToDevice(const DiscoveredDevice& parentDevice,
                                             XML_ElementPtr deviceElement) const override;

private:
    const DeviceDescriptorManager& deviceDescriptors;
    const PropertyDescriptorManager& propertyDescriptors;
    mutable std::map<std::string, unsigned long> nextIndices;  // by name; they go on from reply to reply
};
