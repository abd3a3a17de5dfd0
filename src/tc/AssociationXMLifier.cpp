#include "tc/AssociationXMLifier.h"

#include <stdexcept>

#include "descriptors/DeviceDescriptorManager.h"
#include "descriptors/PropertyDescriptorManager.h"
#include "tc/XML_Constants.h"

namespace X = XML_Constants;

namespace {

void requireElement(const XML_ElementPtr& element, const std::string& operation) {
    if (!element)
        throw std::invalid_argument("CorvaneTC_AssociationXMLifier::" + operation +
                                    " has a null deviceElementPtr parameter");
}

std::string getDeviceName(const XML_ElementPtr& element, const std::string& operation) {
    requireElement(element, operation);
    const std::string name = element->getAttributes()[X::NAME_ATTRIBUTE];
    if (name.empty())
        throw std::invalid_argument("CorvaneTC_AssociationXMLifier::" + operation +
                                    " has an unnamed deviceElementPtr parameter");
    return name;
}

XML_ElementPtr addInterface(const XML_ElementPtr& element, const std::string& parent,
                            const std::string& child, const std::string& role) {
    const XML_ElementPtr interface = element->addChildElement(X::INTERFACE_XML_TAG);
    interface->setAttribute(X::NAME_ATTRIBUTE, parent + child + "Association");
    interface->setAttribute(X::ROLE_ATTRIBUTE, role);
    return interface;
}

}  // namespace

XML_ElementPtr CorvaneTC_AssociationXMLifier::addChildAssociatorToDevice(const std::string& otherDeviceName,
                                                                         XML_ElementPtr deviceElement) const {
    const std::string deviceName = getDeviceName(deviceElement, "addInterfaceToChildDevice");
    return addInterface(deviceElement, otherDeviceName, deviceName, X::CHILD_ROLE_VALUE);
}

XML_ElementPtr CorvaneTC_AssociationXMLifier::addParentAssociatorToDevice(
    const std::string& otherDeviceName, XML_ElementPtr deviceElement) const {
    const std::string deviceName = getDeviceName(deviceElement, "addInterfaceToParentDevice");
    return addInterface(deviceElement, deviceName, otherDeviceName, X::PARENT_ROLE_VALUE);
}

XML_ElementPtr CorvaneTC_AssociationXMLifier::addParentPropertyToDevice(const DiscoveredDevice& parentDevice,
                                                                        XML_ElementPtr deviceElement) const {
    requireElement(deviceElement, "addParentPropertyToDevice");
    const std::string name = DeviceType::toString(parentDevice.getDeviceType()) + "Parent";
    const std::string caption = propertyDescriptors.getFriendlyName(PropertyName(name));
    const std::string description = deviceDescriptors.getDescription(parentDevice);
    const std::string value = deviceDescriptors.getFriendlyName(parentDevice) + " - " + description;

    const XML_ElementPtr property = deviceElement->addChildElement(X::PROPERTY_XML_TAG);
    property->setAttribute(X::NAME_ATTRIBUTE, name + std::to_string(nextIndices[name]++));
    property->setAttribute(X::CAPTION_ATTRIBUTE, caption);
    property->setAttribute(X::VALUE_ATTRIBUTE, value);
    return property;
}
