#include "datafiles/DevicePropertiesAndTestsFileReader.h"

#include <stdexcept>

#include "datafiles/EncodedForm.h"
#include "events/Errors.h"
#include "foundation/Lasting.h"
#include "model/PropertyName.h"
#include "xml/XML_ParserStub.h"

namespace {

typedef DevicePropertiesAndTestsFileReader Reader;

const auto& CLASS_NAME = *lasting(std::string("DevicePropertiesAndTestsFileReader::"));
constexpr char FILE_NAME[] = "DevicePropertiesAndTests.xml";
const auto& PRODUCT_COMMON = *lasting(std::string("common"));

std::string getRequiredAttribute(const XML_ElementPtr& element, const std::string& name) {
    const XML_Attributes attributes = element->getAttributes();
    const auto attribute = attributes.find(name);
    if (attribute == attributes.end())
        throw std::domain_error(CLASS_NAME + "getRequiredAttribute: " + FILE_NAME +
                                " format invalid: element ( " + element->getTagName() +
                                " ) missing attribute ( " + name + " ).");
    return attribute->getValue();
}

std::string readName(const XML_ElementPtr& element, const std::string& functionName) {
    const std::string name = getRequiredAttribute(element, "name");
    try {
        PropertyName::validateUnformattedPropertyName(name, CLASS_NAME + functionName);
    } catch (const std::invalid_argument& error) {
        throw std::domain_error(error.what());
    }
    return name;
}

/// Whether the element is an entry of a list, which is then read into it.
bool readEntry(const XML_ElementPtr& element, const std::string& modeAttribute,
               Reader::PropertiesTests& list) {
    const std::string tag = element->getTagName();
    if (tag == "Property") {
        const std::string name = readName(element, "readProperty");
        if (getRequiredAttribute(element, modeAttribute) == "1") list.properties.insert({name, false});
    } else if (tag == "PropertyGroup") {
        list.properties.insert({readName(element, "readPropertyGroup"), true});
    } else if (tag == "Test") {
        list.tests.insert({readName(element, "readTests")});
    } else {
        return false;
    }
    return true;
}

std::pair<std::string, Reader::PropertiesTests> readProductPropertiesTests(const XML_ElementPtr& product,
                                                                           const std::string& modeAttribute) {
    const std::string name = getRequiredAttribute(product, "name");
    Reader::PropertiesTests list;
    for (const XML_ElementPtr& child : product->getChildElements())
        if (!readEntry(child, modeAttribute, list))
            throw std::domain_error(CLASS_NAME + "readProductPropertiesTests: Couldn't find tag...Found: ( " +
                                    child->getTagName() + " ) ");
    return {name, list};
}

std::pair<std::string, std::map<std::string, Reader::PropertiesTests>> readDevicePropertiesTests(
    const XML_ElementPtr& device, const std::string& modeAttribute) {
    const std::string type = getRequiredAttribute(device, "type");
    std::map<std::string, Reader::PropertiesTests> products;
    Reader::PropertiesTests common;
    for (const XML_ElementPtr& child : device->getChildElements()) {
        if (readEntry(child, modeAttribute, common)) continue;
        if (child->getTagName() != "Product")
            throw std::domain_error(CLASS_NAME + "readDevicePropertiesTests: Couldn't find tag: ( " +
                                    child->getTagName() + " ) ");
        products.insert(readProductPropertiesTests(child, modeAttribute));
    }
    // A product of that name goes before the device's own entries.
    if (!common.properties.empty() || !common.tests.empty()) products.insert({PRODUCT_COMMON, common});
    return {type, products};
}

}  // namespace

DevicePropertiesAndTestsFileReader::DevicePropertiesAndTestsFileReader(TextFileAccessorPtr file,
                                                                       DiagConfigFileReaderPtr diagConfig,
                                                                       const std::string& componentName)
    : file(file), diagConfig(diagConfig), componentName(componentName) {
    const std::string caller = CLASS_NAME +
                               "DevicePropertiesAndTestsFileReader(TextFileAccessorPtr, "
                               "DiagConfigFileReaderPtr, const string&)";
    if (!file)
        throw err::SoftwareAssertionError(
            caller, "Invalid TextFileAccessor pointer in DevicePropertiesAndTestsFileReader ctor.");
    if (!diagConfig)
        throw err::SoftwareAssertionError(
            caller, "Invalid DiagConfigFileReader pointer in DevicePropertiesAndTestsFileReader ctor.");
}

DevicePropertiesAndTestsFileReader::PropertiesTests
DevicePropertiesAndTestsFileReader::getDevicePropertiesAndTests(const DeviceType& type,
                                                                const std::string& productName) const {
    if (!loaded) readFile();
    PropertiesTests result;
    const auto device = devices.find(DeviceType::toString(type));
    if (device == devices.end()) return result;
    for (const std::string& name : {PRODUCT_COMMON, productName}) {
        const auto product = device->second.find(name);
        if (name.empty() || product == device->second.end()) continue;
        result.properties.insert(product->second.properties.begin(), product->second.properties.end());
        result.tests.insert(product->second.tests.begin(), product->second.tests.end());
    }
    return result;
}

void DevicePropertiesAndTestsFileReader::validateTag(const std::string& functionName,
                                                     const std::string& expectedTag,
                                                     const std::string& foundTag) const {
    if (foundTag != expectedTag)
        throw std::domain_error(CLASS_NAME + functionName + ": " + FILE_NAME +
                                " format invalid: expected tag ( " + expectedTag + " ) but found ( " +
                                foundTag + " ).");
}

void DevicePropertiesAndTestsFileReader::readFile() const {
    const std::string modeAttribute = diagConfig->isFactoryMode() ? "ConfigVerify" : "Survey";
    updateEncoded(encoded, file->getFilename());
    if (!file->fileExists())
        throw std::invalid_argument(CLASS_NAME + "readFile(): File does not exist: " + file->getFilename());
    const XML_ElementPtr root = XML_ParserStub().parseFile(*file, XML_Parser::REJECT_EMPTY_FILE, encoded);
    validateTag("readFile", "DevicePropertiesAndTestsList", root->getTagName());

    Devices read;
    for (const XML_ElementPtr& component : root->getChildElements()) {
        validateTag("readFile", "TestComponent", component->getTagName());
        if (getRequiredAttribute(component, "name") != componentName) continue;
        for (const XML_ElementPtr& device : component->getChildElements()) {
            validateTag("readFile", "Device", device->getTagName());
            read.insert(readDevicePropertiesTests(device, modeAttribute));
        }
        break;
    }
    devices.swap(read);
    loaded = true;
}
