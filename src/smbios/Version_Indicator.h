// The name and version of a firmware (type 216).
#pragma once

#include "smbios/DecodedStructure.h"

class Version_Indicator : public DecodedStructure<216> {
public:
    Version_Indicator() = default;
    Version_Indicator(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                      const DecimalString& version);

    Optional<UINT16> getFwTypeIndicator() const { return get("fwTypeIndicator"); }
    Optional<std::string> getFwVersionName() const { return get("fwName"); }
    Optional<std::string> getFwVersionString() const { return get("fwVersionString"); }
    Optional<UINT8> getVersionDataFormat() const { return get("fwDataFormat"); }
    /// The bytes' decimal numbers, run together.
    Optional<std::string> getVersionData() const { return get("versionData"); }
    Optional<UINT16> getUniqueIdentifier() const { return get("uniqueIdentifier"); }
};
