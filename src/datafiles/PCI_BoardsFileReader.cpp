#include "datafiles/PCI_BoardsFileReader.h"

#include <stdexcept>

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "xml/XML_ParserStub.h"
#include "xml/XPath.h"

namespace {

std::string getChildText(const XML_ElementPtr& element, const std::string& tagName) {
    const XML_ElementPtr child = Utility::XML::findChild(*element, tagName);
    return child ? child->getTextContent() : "";
}

std::vector<XML_ElementPtr> readEntries(const TextFileAccessor& file) {
    const std::string formatInvalid = "PCI_BoardsFileReader file format invalid : ";
    const XML_ElementPtr root = XML_ParserStub().parseFile(file, XML_Parser::REJECT_EMPTY_FILE, false);
    if (root->getTagName() != "SSBoardList")
        throw std::runtime_error(formatInvalid + "root tag not SSBoardList");
    const XML_ElementPtr pci = Utility::XML::findChild(*root, "PCI");
    if (!pci) throw std::runtime_error(formatInvalid + "SSBoardList does not contain tag PCI");
    return pci->getChildElements();
}

}  // namespace

PCI_BoardsFileReader::PCI_BoardsFileReader(TextFileAccessorPtr file) : file(file) {
    if (!file)
        throw err::SoftwareAssertionError("PCI_BoardsFileReader::PCI_BoardsFileReader(TextFileAccessorPtr)",
                                          "Invalid TextFileAccessor pointer in PCI_BoardsFileReader ctor.");
}

void PCI_BoardsFileReader::parseFile() {
    if (parsed) return;
    for (const XML_ElementPtr& entry : readEntries(*file)) {
        const std::string id = entry->getAttributes()["id"];
        if (entry->getTagName() == "dev" && !id.empty())
            boards.insert({id, {getChildText(entry, "name"), getChildText(entry, "type")}});
    }
    parsed = true;
}

bool PCI_BoardsFileReader::getPCI_Board(const PCI::PCI_Header& header, Board& board) const {
    const std::string shortKey =
        Utility::hexify(header.getVendorID(), false) + Utility::hexify(header.getDeviceID(), false);
    const std::string longKey = shortKey + Utility::hexify(header.getSubVendorID(), false) +
                                Utility::hexify(header.getSubSystemID(), false);
    auto found = boards.find(longKey);
    if (found == boards.end()) found = boards.find(shortKey);
    if (found == boards.end()) return false;
    board = found->second;
    return true;
}
