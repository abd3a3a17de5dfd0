// Tells the USB drives that are built into a server, by their vendor and product identifiers.
#pragma once

#include <string>
#include <vector>

#include "files/FileAccessors.h"

class InternalRemovableDrive_MapFileReader : boost::noncopyable {
public:
    /// Reads the list. Without the file it is empty; a file in another format is std::runtime_error.
    explicit InternalRemovableDrive_MapFileReader(TextFileAccessorPtr file);
    virtual ~InternalRemovableDrive_MapFileReader() {}

    // The identifier is the vendor's followed by the product's, as sysfs writes them. The name is set only
    // when the answer is true.
    bool isSD_Card(std::string vendorProductID, std::string& name) const;
    bool isFlashDrive(std::string vendorProductID, std::string& name) const;

private:
    struct InternalRemovableDrive_MapEntry {
        std::string vendorProductID;
        std::string description;
    };
    typedef std::vector<InternalRemovableDrive_MapEntry> Entries;

    void init(const TextFileAccessor& file);
    static bool find(const Entries& entries, const std::string& vendorProductID, std::string& name);

    Entries sdCards;
    Entries flashDrives;
};
