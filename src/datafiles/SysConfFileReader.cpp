#include "datafiles/SysConfFileReader.h"

#include <algorithm>
#include <stdexcept>

#include "datafiles/DecimalNumber.h"
#include "datafiles/EncodedForm.h"
#include "events/Errors.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "xml/DataFileKey.h"
#include "xml/XML_ParserStub.h"
#include "xml/XPath.h"

namespace {

const char APPARATUS_BY_NAME[] = "APPARATUS[@name='%1%']/@%2%";
const char APPARATUS_ELEMENT[] = "APPARATUS[%1%]";
const char MEZZ_ELEMENT[] = "@type=\"MEZZ\"][@slotNumber=\"%1%\"";
const char SCAN_CHAIN_ELEMENT[] = "ScanChain/Byte[@number='%1%']/Bit[@number='%2%']/@%3%";
const char SCAN_CHAIN_BYTE_ELEMENT[] = "ScanChain/Byte[@number='%1%']/@%2%";
const char XREGISTER_ELEMENT[] = "XRegisters/Byte[@number='%1%']/Bit[@number='%2%']/@%3%";
const char XREGISTER_BYTE_ELEMENT[] = "XRegisters/Byte[@number='%1%']/@%2%";
const char APPARATUS_BYTE_ELEMENT[] = "APPARATUS[@name='RiserCheck']/Byte[@name='%1%']/@%2%";
const char APPARATUS_RISER_ELEMENT[] =
    "APPARATUS[@name='RiserCheck']/Byte[@name='%1%']/Riser[@ID='%2%']/@%3%";

constexpr UINT32 DEFAULT_HALF_POWER_CAP = 500;

/// "00E4" and "0xe4" become "E4", as the file has it; a key that is no number stays as it is.
std::string removeMS_Zeros(const std::string& key) {
    const std::string signature = "std::__cxx11::string SysConfFileReader::removeMS_Zeros(const string&)";
    dbg::info(0) << signature << "systemKey IN is '" << key << "'" << std::endl;
    const UINT32 number = std::min(Utility::hexStringToInt(key), 0xFFFFu);
    const std::string result = number == 0 ? key : Utility::formatText("%X", number);
    dbg::info(0) << signature << "systemKey OUT is '" << result << "'" << std::endl;
    return result;
}

}  // namespace

SysConfFileReader::SysConfFileReader(TextFileAccessorPtr file) : file(file) {
    if (!file)
        throw err::SoftwareAssertionError("SysConfFileReader::SysConfFileReader(TextFileAccessorPtr)",
                                          "Invalid TextFileAccessor pointer in SysConfFileReader ctor.");
}

void SysConfFileReader::parseFile(const std::string& key) {
    if (parsed && key == systemKey) return;
    updateEncoded(encoded, file->getFilename());
    if (!file->fileExists())
        throw std::invalid_argument("SysConfFileReader::parseFile(): File does not exist: " +
                                    file->getFilename());
    std::string text = file->readContents();
    if (encoded) decrypt(text);
    const XML_ElementPtr root = XML_ParserStub().parseString(text);

    const std::string path = Utility::formatText("SYSTEM[@key=\"%1%\"]", removeMS_Zeros(key));
    const std::vector<XML_ElementPtr> matches = Utility::XML::findMatchingElements(root, path);
    systemElement = matches.empty() ? XML_ElementPtr() : matches.front();
    if (!systemElement)
        dbg::err(0) << "virtual void SysConfFileReader::parseFile(const string&)" << path
                    << " no elements found for key: " << key << " on sysconf.xml(dat)" << std::endl;
    parsed = true;
    systemKey = key;
}

bool SysConfFileReader::isSystemElementsDetected(const std::string& key) {
    parseFile(key);
    return systemElement != nullptr;
}

/// The attribute that the path names when filled with the given texts. `operation` is for the log.
template <typename... Texts>
std::string SysConfFileReader::findAttribute(const std::string& operation, const char* path,
                                             const std::string& key, const Texts&... texts) {
    std::string parameters = "const string&";
    for (std::size_t ii = 0; ii < sizeof...(texts); ++ii) parameters += ", const string&";
    dbg::info(0) << operation << "(" << parameters << ")systemKey is '" << key << "'" << std::endl;
    parseFile(key);
    if (!systemElement) return "";
    const Optional<std::string> value =
        Utility::XML::findMatchingNodeValue(systemElement, Utility::formatText(path, texts...));
    return value.valid() ? value.get() : "";
}

std::vector<XML_ElementPtr> SysConfFileReader::findElements(const std::string& key, const std::string& path) {
    parseFile(key);
    if (!systemElement) return {};
    return Utility::XML::findMatchingElements(systemElement, path);
}

std::string SysConfFileReader::getApparatusAttribute(const std::string& key, const std::string& apparatusName,
                                                     const std::string& attributeName) {
    return findAttribute("virtual std::__cxx11::string SysConfFileReader::getApparatusAttribute",
                         APPARATUS_BY_NAME, key, apparatusName, attributeName);
}

std::vector<XML_ElementPtr> SysConfFileReader::getApparatusElements(const std::string& key,
                                                                    const std::string& predicate) {
    return findElements(key, Utility::formatText(APPARATUS_ELEMENT, predicate));
}

bool SysConfFileReader::isApparatusEnabled(const std::string& key, const std::string& apparatusName) {
    const std::string value = getApparatusAttribute(key, apparatusName, "enable");
    return !value.empty() && parseDecimalNumber<UINT32>(value) != 0;
}

bool SysConfFileReader::isFRU_ParsingEnabled(const std::string& key) {
    return isApparatusEnabled(key, "FRUPARSING");
}

bool SysConfFileReader::isRiserCheckEnabled(const std::string& key) {
    return isApparatusEnabled(key, "RiserCheck");
}

bool SysConfFileReader::isFanRotorHalvernEnabled(const std::string& key) {
    return getApparatusAttribute(key, "fanRotorHalvernInterface", "enable") == "1";
}

bool SysConfFileReader::isMezzanineFRU_ParsingSupported(const std::string& key, UINT16 slotNumber) {
    return !getMezzanineFRU_Elements(key, slotNumber).empty();
}

std::vector<XML_ElementPtr> SysConfFileReader::getMezzanineFRU_Elements(const std::string& key,
                                                                        UINT16 slotNumber) {
    return getApparatusElements(key, Utility::formatText(MEZZ_ELEMENT, slotNumber));
}

UINT32 SysConfFileReader::getHalfPowerCap(const std::string& key) {
    const std::string signature = "virtual UINT32 SysConfFileReader::getHalfPowerCap(const string&)";
    try {
        const std::string value = getApparatusAttribute(key, "ServerPowerSettings", "HalfPowerCap");
        if (!value.empty()) return parseDecimalNumber<UINT32>(value);
    } catch (const std::exception& error) {
        dbg::info(0) << describeException(signature, error) << std::endl;
    } catch (...) {
        dbg::info(0) << signature << " has caught an unknown exception " << std::endl;
    }
    return DEFAULT_HALF_POWER_CAP;
}

std::string SysConfFileReader::getXregisterAttribute(const std::string& key, const std::string& byteNumber,
                                                     const std::string& bitNumber,
                                                     const std::string& attributeName) {
    return findAttribute("std::__cxx11::string SysConfFileReader::getXregisterAttribute", XREGISTER_ELEMENT,
                         key, byteNumber, bitNumber, attributeName);
}

std::string SysConfFileReader::getXregisterByteAttribute(const std::string& key,
                                                         const std::string& byteNumber,
                                                         const std::string& attributeName) {
    return findAttribute("std::__cxx11::string SysConfFileReader::getXregisterByteAttribute",
                         XREGISTER_BYTE_ELEMENT, key, byteNumber, attributeName);
}

std::string SysConfFileReader::getScanChainAttribute(const std::string& key, const std::string& byteNumber,
                                                     const std::string& bitNumber,
                                                     const std::string& attributeName) {
    return findAttribute("std::__cxx11::string SysConfFileReader::getScanChainAttribute", SCAN_CHAIN_ELEMENT,
                         key, byteNumber, bitNumber, attributeName);
}

std::string SysConfFileReader::getScanChainByteAttribute(const std::string& key,
                                                         const std::string& byteNumber,
                                                         const std::string& attributeName) {
    return findAttribute("std::__cxx11::string SysConfFileReader::getScanChainByteAttribute",
                         SCAN_CHAIN_BYTE_ELEMENT, key, byteNumber, attributeName);
}

std::string SysConfFileReader::getApparatusByteRiserAttribute(const std::string& key,
                                                              const std::string& byteName,
                                                              const std::string& attributeName) {
    return findAttribute("std::__cxx11::string SysConfFileReader::getApparatusByteRiserAttribute",
                         APPARATUS_BYTE_ELEMENT, key, byteName, attributeName);
}

std::string SysConfFileReader::getApparatusByteRiserModelAttribute(const std::string& key,
                                                                   const std::string& byteName,
                                                                   const std::string& riserID,
                                                                   const std::string& attributeName) {
    return findAttribute("std::__cxx11::string SysConfFileReader::getApparatusByteRiserModelAttribute",
                         APPARATUS_RISER_ELEMENT, key, byteName, riserID, attributeName);
}

std::vector<XML_ElementPtr> SysConfFileReader::getScanChainElements(const std::string& key,
                                                                    const std::string& path) {
    return findElements(key, path);
}

void SysConfFileReader::decrypt(std::string& text) {
    XML_ParserStub::decrypt(text);
}

void SysConfFileReader::encrypt(std::string& text) {
    constexpr std::size_t KEY_LENGTH = sizeof DATA_FILE_KEY - 1;
    for (std::size_t ii = 0; ii < text.size(); ++ii)
        text[ii] = static_cast<char>(text[ii] + DATA_FILE_KEY[ii % KEY_LENGTH]);
}
