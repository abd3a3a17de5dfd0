// The names of PCI vendors. Call parseFile before any look-up.
#pragma once

#include <cstddef>
#include <map>
#include <string>

#include "files/FileAccessors.h"

class PCI_VendorFileReader : boost::noncopyable {
public:
    explicit PCI_VendorFileReader(TextFileAccessorPtr file);
    virtual ~PCI_VendorFileReader() {}
    /// A missing or empty file is no error, and is looked at again by the next call.
    virtual void parseFile();
    /// Empty for an unknown vendor.
    virtual std::string getVendorName(UINT16 vendorId) const;
    virtual std::size_t getListSize() const { return vendors.size(); }
    /// The lowest identifier of a name, 0xFFFF for an unknown one.
    virtual UINT16 getVendorId(const std::string& name) const;

private:
    TextFileAccessorPtr file;
    std::map<UINT16, std::string> vendors;
    bool parsed = false;
};

typedef boost::shared_ptr<PCI_VendorFileReader> PCI_VendorFileReaderPtr;
