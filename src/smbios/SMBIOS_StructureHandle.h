// The number by which the structures of a table refer to each other.
#pragma once

#include <ostream>

#include "foundation/Types.h"

class SMBIOS_StructureHandle {
public:
    /// 0xFFFF refers to nothing.
    SMBIOS_StructureHandle() : value(0xFFFF) {}
    SMBIOS_StructureHandle(UINT16 value) : value(value) {}

    UINT16 getValue() const { return value; }
    bool operator==(const SMBIOS_StructureHandle& other) const = default;

private:
    UINT16 value;
};

/// Four upper-case hexadecimal digits.
std::ostream& operator<<(std::ostream& out, const SMBIOS_StructureHandle& handle);
