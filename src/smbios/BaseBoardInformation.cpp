#include "smbios/BaseBoardInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name          kind  offset
    {"manufacturer", TEXT, 4},
    {"product",      TEXT, 5},
    {"version",      TEXT, 6},
    {"serialNumber", TEXT, 7},
    {"assetTag",     TEXT, 8},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.6", 17}, {"", 8}};

}  // namespace

BaseBoardInformation::BaseBoardInformation(const ByteVector& formattedArea,
                                           const std::vector<std::string>& strings,
                                           const DecimalString& version) {
    decode({"BaseBoardInformation", FIELDS, LENGTHS}, formattedArea, strings, version);
}
