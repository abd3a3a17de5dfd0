#include "datafiles/DiagConfigFileReader.h"

#include <boost/function.hpp>

#include <algorithm>
#include <stdexcept>

#include "datafiles/DecimalNumber.h"
#include "events/Errors.h"
#include "xml/XML_ParserStub.h"
#include "xml/XPath.h"

namespace {

/// The first component whose name is accepted, null when there is none.
XML_ElementPtr findComponent(const XML_Element& root,
                             const boost::function<bool(const std::string&)>& accepts) {
    for (const XML_ElementPtr& child : root.getChildElements())
        if (child->getTagName() == "tc" && accepts(child->getAttributes()["name"])) return child;
    return XML_ElementPtr();
}

}  // namespace

DiagConfigFileReader::DiagConfigFileReader(TextFileAccessorPtr file) : file(file) {
    if (!file)
        throw err::SoftwareAssertionError("DiagConfigFileReader::DiagConfigFileReader(TextFileAccessorPtr)",
                                          "Invalid TextFileAccessor pointer in DiagConfigFileReader ctor.");
}

void DiagConfigFileReader::parseFile() const {
    if (rootElement) return;
    if (!file->fileExists())
        throw std::invalid_argument("DiagConfigFileReader::parseFile(): File does not exist: " +
                                    file->getFilename());
    rootElement = XML_ParserStub().parseString(file->readContents());
}

bool DiagConfigFileReader::isFactoryMode() const {
    parseFile();
    const std::vector<XML_ElementPtr> children = rootElement->getChildElements();
    return std::any_of(children.begin(), children.end(), Utility::XML::MatchesTagName("factory"));
}

bool DiagConfigFileReader::isDeviceDiscoveryDisabled(std::string componentName,
                                                     std::string deviceName) const {
    parseFile();
    const XML_ElementPtr component = findComponent(
        *rootElement, [&](const std::string& name) { return name.find(componentName) != std::string::npos; });
    if (!component) return false;
    const std::vector<XML_ElementPtr> devices = component->getChildElements();
    return std::any_of(devices.begin(), devices.end(), [&](const XML_ElementPtr& device) {
        const XML_Attributes attributes = device->getAttributes();
        return attributes["name"] == deviceName && attributes["disable"] == "1";
    });
}

UINT16 DiagConfigFileReader::getTCDebugFlagLevel(std::string componentName) const {
    parseFile();
    const XML_ElementPtr component =
        findComponent(*rootElement, [&](const std::string& name) { return name == componentName; });
    if (!component) return 0;
    try {
        const UINT16 level = parseDecimalNumber<UINT16>(component->getAttributes()["debug"]);
        return level <= 3 ? level : 0;
    } catch (const boost::bad_lexical_cast&) {
        return 0;
    }
}
