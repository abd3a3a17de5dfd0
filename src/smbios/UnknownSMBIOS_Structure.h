// A structure of a type without a class of its own: its bytes in hexadecimal and its strings.
#pragma once

#include "smbios/SMBIOS_Structure.h"

class UnknownSMBIOS_Structure : public SMBIOS_Structure {
public:
    UnknownSMBIOS_Structure(const ByteVector& formattedArea, const std::vector<std::string>& strings);

    UINT8 getType() const override { return type; }
    SMBIOS_StructureHandle getHandle() const override { return handle; }
    std::size_t size() const override { return properties.size(); }
    const_iterator begin() const override { return properties.begin(); }
    const_iterator end() const override { return properties.end(); }
    EventStatus getEventStatus() const override { return EventStatus(); }

private:
    UINT8 type = 0;
    SMBIOS_StructureHandle handle = 0;
    std::vector<SMBIOS_Property> properties;
};
