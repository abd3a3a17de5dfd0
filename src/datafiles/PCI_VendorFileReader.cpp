#include "datafiles/PCI_VendorFileReader.h"

#include "events/Errors.h"
#include "foundation/Utility.h"

namespace {

/// 1 to 4 digits, without a prefix.
bool isGoodHexString(const std::string& text) {
    return text.size() <= 4 && text.find_first_not_of("0123456789ABCDEFabcdef") == std::string::npos;
}

}  // namespace

PCI_VendorFileReader::PCI_VendorFileReader(TextFileAccessorPtr file) : file(file) {
    if (!file)
        throw err::SoftwareAssertionError("PCI_VendorFileReader::PCI_VendorFileReader(TextFileAccessorPtr)",
                                          "Invalid TextFileAccessor pointer in PCI_VendorFileReader ctor.");
}

void PCI_VendorFileReader::parseFile() {
    if (parsed || !file->fileExists()) return;
    std::string text = file->readContents();
    Utility::trimWhitespace(text);
    if (text.empty()) return;
    for (std::string& line : Utility::tokenize(text, "\r\n")) {
        Utility::trimWhitespace(line);
        const std::size_t separator = line.find_first_of(" \t");
        if (separator == std::string::npos || !isGoodHexString(line.substr(0, separator))) continue;
        std::string name = line.substr(separator);
        Utility::trimWhitespace(name);
        vendors.insert({static_cast<UINT16>(Utility::hexStringToInt(line.substr(0, separator))), name});
    }
    parsed = true;
}

std::string PCI_VendorFileReader::getVendorName(UINT16 vendorId) const {
    const auto found = vendors.find(vendorId);
    return found == vendors.end() ? "" : found->second;
}

UINT16 PCI_VendorFileReader::getVendorId(const std::string& name) const {
    for (const auto& [id, vendorName] : vendors)
        if (vendorName == name) return id;
    return 0xFFFF;
}
