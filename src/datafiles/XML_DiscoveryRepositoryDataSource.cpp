#include "datafiles/XML_DiscoveryRepositoryDataSource.h"

#include <boost/make_shared.hpp>

#include <stdexcept>

#include "foundation/Utility.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "xml/XML_ElementStub.h"
#include "xml/XML_ParserStub.h"
#include "xml/XPath.h"

namespace {

const char ROOT_TAG[] = "discoveredDevices";
const char DEVICE_TAG[] = "device";
const char DEVICE_ATTRIBUTE_ID[] = "id";
const char DEVICE_ATTRIBUTE_TYPE[] = "type";
const char PROPERTY_TAG[] = "property";
const char PROPERTY_NAME_ATTRIBUTE[] = "name";
const char ASSOCIATION_TAG[] = "association";
const char ASSOCIATION_ATTRIBUTE_PARENT_ID[] = "parent";
const char ASSOCIATION_ATTRIBUTE_CHILD_ID[] = "child";

std::vector<XML_ElementPtr> getChildren(const XML_Element& element, const char* tagName) {
    return Utility::filterContainer(element.getChildElements(), Utility::XML::MatchesTagName(tagName));
}

DiscoveredDevice readDevice(const XML_Element& element) {
    const XML_Attributes attributes = element.getAttributes();
    const DeviceType type = DeviceType::fromString(attributes[DEVICE_ATTRIBUTE_TYPE]);
    std::vector<Property> properties;
    for (const XML_ElementPtr& property : getChildren(element, PROPERTY_TAG))
        properties.emplace_back(property->getAttributes()[PROPERTY_NAME_ATTRIBUTE],
                                property->getTextContent());
    return DiscoveredDevice(attributes[DEVICE_ATTRIBUTE_ID], type, properties);
}

void writeDevice(const DiscoveredDevice& device, XML_Element& root) {
    const XML_ElementPtr element = root.addChildElement(DEVICE_TAG);
    element->setAttribute(DEVICE_ATTRIBUTE_ID, device.getDeviceIdentifier());
    element->setAttribute(DEVICE_ATTRIBUTE_TYPE, DeviceType::toString(device.getDeviceType()));
    for (const Property& property : device.getProperties()) {
        const XML_ElementPtr propertyElement = element->addChildElement(PROPERTY_TAG);
        propertyElement->setAttribute(PROPERTY_NAME_ATTRIBUTE, property.getName());
        propertyElement->addTextContent(property.getValue());
    }
}

}  // namespace

DiscoveryRepositoryPtr XML_DiscoveryRepositoryDataSource::loadRepository(const TextFileAccessor& file) const {
    // A cut file looks whole but for its end: a value may have lost its last digits.
    const XML_ElementPtr root = XML_ParserStub().parseFile(file, XML_Parser::REJECT_CUT_FILE, false);
    if (root->getTagName() != ROOT_TAG)
        throw std::domain_error("XML_DiscoveryRepositoryDataSource::loadRepository(), reading file '" +
                                file.getFilename() + "': file contains XML with incorrect root element");

    const auto repository = boost::make_shared<DiscoveryRepositoryImpl>();
    for (const XML_ElementPtr& device : getChildren(*root, DEVICE_TAG))
        repository->addDiscoveredDevice(readDevice(*device));
    for (const XML_ElementPtr& association : getChildren(*root, ASSOCIATION_TAG)) {
        const XML_Attributes attributes = association->getAttributes();
        repository->associate(attributes[ASSOCIATION_ATTRIBUTE_PARENT_ID],
                              attributes[ASSOCIATION_ATTRIBUTE_CHILD_ID]);
    }
    return repository;
}

void XML_DiscoveryRepositoryDataSource::saveRepository(const DiscoveryRepository& repository,
                                                       TextFileAccessor& file) const {
    XML_ElementStub root(ROOT_TAG);
    for (const std::string& identifier : repository.getAllDevices()) {
        writeDevice(repository.getDiscoveredDevice(identifier), root);
        for (const std::string& child : repository.getChildren(identifier)) {
            const XML_ElementPtr association = root.addChildElement(ASSOCIATION_TAG);
            association->setAttribute(ASSOCIATION_ATTRIBUTE_PARENT_ID, identifier);
            association->setAttribute(ASSOCIATION_ATTRIBUTE_CHILD_ID, child);
        }
    }
    file.writeContents(Utility::stringify<XML_Element>(root));
}
