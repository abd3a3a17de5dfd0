#include "datafiles/InternalRemovableDrive_MapFileReader.h"

#include <stdexcept>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "xml/XML_ParserStub.h"

namespace {

const char INIT[] = "void InternalRemovableDrive_MapFileReader::init()";
constexpr char INTERNAL_REMOVABLE_DRIVE_MAP_ROOT_TAG[] = "internalRemovableDriveList";
constexpr char SD_VENDOR_PRODUCT_TAG[] = "sdcard";
constexpr char FLASH_DRIVE_VENDOR_PRODUCT_TAG[] = "flashdrive";

[[noreturn]] void refuse(const std::string& reason) {
    const std::string message = ": InternalRemovableDrive_MapFileReader file format invalid: " + reason;
    dbg::info(0) << INIT << message << std::endl;
    throw std::runtime_error(message);
}

}  // namespace

InternalRemovableDrive_MapFileReader::InternalRemovableDrive_MapFileReader(TextFileAccessorPtr file) {
    if (!file)
        throw err::SoftwareAssertionError(
            "InternalRemovableDrive_MapFileReader::InternalRemovableDrive_MapFileReader(TextFileAccessorPtr)",
            "Invalid TextFileAccessor pointer in InternalRemovableDrive_MapFileReader ctor.");
    init(*file);
}

void InternalRemovableDrive_MapFileReader::init(const TextFileAccessor& file) {
    if (!file.fileExists()) {
        dbg::info(0) << INIT << ": File does not exist: " << file.getFilename() << std::endl;
        return;
    }
    const XML_ElementPtr root = XML_ParserStub().parseString(file.readContents());
    if (root->getTagName() != INTERNAL_REMOVABLE_DRIVE_MAP_ROOT_TAG)
        refuse(std::string("no root tag ") + INTERNAL_REMOVABLE_DRIVE_MAP_ROOT_TAG);

    for (const XML_ElementPtr& element : root->getChildElements()) {
        const XML_Attributes attributes = element->getAttributes();
        const InternalRemovableDrive_MapEntry entry{attributes["id"], attributes["name"]};
        const std::string tagName = element->getTagName();
        if (tagName == SD_VENDOR_PRODUCT_TAG) {
            dbg::info(0) << "SD_VendorProduct Info: " << entry.vendorProductID << ", " << entry.description
                         << std::endl;
            sdCards.push_back(entry);
        } else if (tagName == FLASH_DRIVE_VENDOR_PRODUCT_TAG) {
            dbg::info(0) << "flashDriveVendorProductIDs Info: " << entry.vendorProductID << ", "
                         << entry.description << std::endl;
            flashDrives.push_back(entry);
        } else {
            refuse(std::string("no product tag ") + SD_VENDOR_PRODUCT_TAG + ", " +
                   FLASH_DRIVE_VENDOR_PRODUCT_TAG);
        }
    }
}

bool InternalRemovableDrive_MapFileReader::isSD_Card(std::string vendorProductID, std::string& name) const {
    return find(sdCards, vendorProductID, name);
}

bool InternalRemovableDrive_MapFileReader::isFlashDrive(std::string vendorProductID,
                                                        std::string& name) const {
    return find(flashDrives, vendorProductID, name);
}

bool InternalRemovableDrive_MapFileReader::find(const Entries& entries, const std::string& vendorProductID,
                                                std::string& name) {
    for (const InternalRemovableDrive_MapEntry& entry : entries) {
        dbg::info(0) << " vendorProductId = " << vendorProductID
                     << " itr->vendorProductID =" << entry.vendorProductID << std::endl;
        if (entry.vendorProductID == vendorProductID) {
            name = entry.description;
            return true;
        }
    }
    return false;
}
