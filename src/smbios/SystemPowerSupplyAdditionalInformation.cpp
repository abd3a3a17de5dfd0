#include "smbios/SystemPowerSupplyAdditionalInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name             kind  offset
    {"type39Handle",    WORD, 4},
    {"manufacturer",    TEXT, 6},
    {"revisionLevel",   TEXT, 7},
    {"fruAccessMethod", BYTE, 8},
    {"bus",             BYTE, 9},
    {"address",         BYTE, 10},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 11}};

}  // namespace

SystemPowerSupplyAdditionalInformation::SystemPowerSupplyAdditionalInformation(
    const ByteVector& formattedArea, const std::vector<std::string>& strings, const DecimalString& version) {
    decode({"SystemPowerSupplyAdditionalInformation", FIELDS, LENGTHS}, formattedArea, strings, version);
}
