// Writes a device with its properties into a reply.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "model/DiscoveredDevice.h"
#include "xml/XML_Element.h"

class DeviceDescriptorManager;
class DeviceDiagnosabilityEvaluator;
class EventXMLifier;
class PropertyDescriptorManager;

class DeviceXMLifier : boost::noncopyable {
public:
    virtual ~DeviceXMLifier() {}
    /// Returns the new element, for what else belongs to the device.
    virtual XML_ElementPtr addDeviceToID_Result(const DiscoveredDevice& device,
                                                XML_ElementPtr idResultElement) const = 0;
};

/// The levels of a property's name ("pci/vendorID") become nested structures.
class CorvaneTC_DeviceXMLifier : public DeviceXMLifier {
public:
    CorvaneTC_DeviceXMLifier(const DeviceDescriptorManager& deviceDescriptors,
                             const PropertyDescriptorManager& propertyDescriptors,
                             const EventXMLifier& eventXMLifier,
                             const DeviceDiagnosabilityEvaluator& evaluator)
        : deviceDescriptors(deviceDescriptors),
          propertyDescriptors(propertyDescriptors),
          eventXMLifier(eventXMLifier),
          evaluator(evaluator) {}
    XML_ElementPtr addDeviceToID_Result(const DiscoveredDevice& device,
                                        XML_ElementPtr idResultElement) const override;

private:
    void addPropertyToXML(XML_ElementPtr parent, const Property& property,
                          const std::string& deviceCaption) const;
    /// The structure of that name below the parent, made when there is none.
    XML_ElementPtr getStructure(const XML_ElementPtr& parent, const std::string& name) const;
    void addCommonAttributesToXML(const XML_ElementPtr& element, const std::string& name,
                                  const std::string& caption) const;

    const DeviceDescriptorManager& deviceDescriptors;
    const PropertyDescriptorManager& propertyDescriptors;
    const EventXMLifier& eventXMLifier;
    const DeviceDiagnosabilityEvaluator& evaluator;
};
