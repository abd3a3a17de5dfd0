// What the component makes of a single structure of the table.
#pragma once

#include <sstream>
#include <string>

#include "simulator/server/SMBIOS_MakersRecords.h"
#include "smbios/SMBIOS_Table.h"

/// Decodes the record in a table of version 2.x that holds nothing else. Throws std::out_of_range when the
/// table refuses it.
inline SMBIOS_StructurePtr decodeRecord(const SMBIOS_Record& record, UINT8 minorVersion = 8) {
    SMBIOS_TableBuilder builder;
    builder.add(record);
    const SMBIOS_Table table(builder.getTable(), 2, minorVersion);
    return std::vector<SMBIOS_StructurePtr>(table.begin(), table.end()).at(0);
}

/// A line "name: type value" for each property.
inline std::string printProperties(const SMBIOS_Structure& structure) {
    std::ostringstream text;
    for (const SMBIOS_Property& property : structure)
        text << property.getName() << ": " << property.getType() << " " << property.getValue() << "\n";
    return text.str();
}
