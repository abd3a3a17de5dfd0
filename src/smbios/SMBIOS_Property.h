// One decoded field of a structure: its name and its value.
#pragma once

#include <boost/variant.hpp>

#include <string>

#include "smbios/SMBIOS_StructureHandle.h"

typedef boost::variant<UINT8, UINT16, UINT32, UINT64, bool, std::string, SMBIOS_StructureHandle>
    SMBIOS_PropertyValue;

class SMBIOS_Property {
public:
    /// Throws std::invalid_argument unless the name is a letter followed by letters, digits and underscores.
    SMBIOS_Property(const std::string& name, const SMBIOS_PropertyValue& value);
    SMBIOS_Property(const SMBIOS_Property& other) = default;
    SMBIOS_Property& operator=(const SMBIOS_Property& other) = default;
    virtual ~SMBIOS_Property() {}

    virtual std::string getName() const { return name; }
    /// "uint8", "uint16", "uint32", "uint64", "bool", "string" or "handle".
    virtual std::string getType() const;
    virtual SMBIOS_PropertyValue getValue() const { return value; }

private:
    std::string name;
    SMBIOS_PropertyValue value;
};
