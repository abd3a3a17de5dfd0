#include "tc/DeviceXMLifier.h"

#include <stdexcept>

#include "descriptors/DeviceDescriptorManager.h"
#include "descriptors/PropertyDescriptorManager.h"
#include "events/Msg.h"
#include "foundation/Utility.h"
#include "tc/DeviceDiagnosabilityEvaluator.h"
#include "tc/EventXMLifier.h"
#include "tc/XML_Constants.h"

namespace X = XML_Constants;

XML_ElementPtr CorvaneTC_DeviceXMLifier::addDeviceToID_Result(const DiscoveredDevice& device,
                                                              XML_ElementPtr idResultElement) const {
    if (!idResultElement)
        throw std::invalid_argument(
            "CorvaneTC_DeviceXMLifier::addDeviceToID_Result has a null idResultElementPtr parameter");
    const XML_ElementPtr element = idResultElement->addChildElement(X::DEVICE_XML_TAG);
    const std::string caption = deviceDescriptors.getFriendlyName(device);
    element->setAttribute(X::CLASS_ATTRIBUTE, DeviceType::toString(device.getDeviceType()));
    element->setAttribute(X::NAME_ATTRIBUTE, device.getDeviceIdentifier());
    element->setAttribute(X::CAPTION_ATTRIBUTE, caption);
    element->setAttribute(X::DESCRIPTION_ATTRIBUTE, deviceDescriptors.getDescription(device));
    element->setAttribute(X::DIAGNOSABLE_ATTRIBUTE,
                          evaluator.isDeviceDiagnosable(device) ? X::TRUE_VALUE : X::FALSE_VALUE);
    for (const Property& property : device.getProperties()) addPropertyToXML(element, property, caption);
    return element;
}

void CorvaneTC_DeviceXMLifier::addPropertyToXML(XML_ElementPtr parent, const Property& property,
                                                const std::string& deviceCaption) const {
    std::vector<std::string> levels = Utility::tokenize(property.getName(), "/");
    if (levels.empty()) return;
    const std::string name = levels.back();
    levels.pop_back();
    for (const std::string& level : levels) parent = getStructure(parent, level);

    const XML_ElementPtr element = parent->addChildElement(X::PROPERTY_XML_TAG);
    const std::string caption = property.getCaption().empty()
                                    ? propertyDescriptors.getFriendlyName(PropertyName(name))
                                    : property.getCaption();
    // These values are read together: their structure is shown under the caption of what it holds.
    if (name.find("scanChainByteValue") != std::string::npos ||
        name.find("xRegisterByteValue") != std::string::npos)
        parent->setAttribute(X::CAPTION_ATTRIBUTE, property.getCaption());
    addCommonAttributesToXML(element, name, caption);
    if (!property.getDescription().empty())
        element->setAttribute(X::DESCRIPTION_ATTRIBUTE, property.getDescription());
    element->setAttribute(X::VALUE_ATTRIBUTE, property.getValue());

    for (const Event& event : property.getEventStatus())
        eventXMLifier.appendEvent(event + Msg::deviceX % deviceCaption + Msg::propertyName % caption, parent);
}

XML_ElementPtr CorvaneTC_DeviceXMLifier::getStructure(const XML_ElementPtr& parent,
                                                      const std::string& name) const {
    for (const XML_ElementPtr& child : parent->getChildElements())
        if (child->getTagName() == X::PROPERTY_GROUP_XML_TAG &&
            child->getAttributes()[X::NAME_ATTRIBUTE] == name)
            return child;
    const XML_ElementPtr structure = parent->addChildElement(X::PROPERTY_GROUP_XML_TAG);
    addCommonAttributesToXML(structure, name, propertyDescriptors.getFriendlyName(PropertyName(name)));
    return structure;
}

void CorvaneTC_DeviceXMLifier::addCommonAttributesToXML(const XML_ElementPtr& element,
                                                        const std::string& name,
                                                        const std::string& caption) const {
    element->setAttribute(X::NAME_ATTRIBUTE, name);
    element->setAttribute(X::CAPTION_ATTRIBUTE, caption);
    if (propertyDescriptors.isTechnical(PropertyName(name)))
        element->setAttribute(X::TECH_DETAIL_ATTRIBUTE, X::TRUE_VALUE);
    if (propertyDescriptors.isHexData(PropertyName(name)))
        element->setAttribute(X::HEX_DATA_ATTRIBUTE, X::TRUE_VALUE);
}
