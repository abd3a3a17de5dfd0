// Makes the object for one structure of the table, of the class for its type.
#pragma once

#include "smbios/DecimalString.h"
#include "smbios/SMBIOS_Structure.h"

class SMBIOS_StructureFactory {
public:
    /// Throws std::invalid_argument for a malformed structure.
    SMBIOS_StructurePtr createStructure(const ByteVector& formattedArea,
                                        const std::vector<std::string>& strings,
                                        const DecimalString& version) const;
};
