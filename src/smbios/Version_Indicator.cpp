#include "smbios/Version_Indicator.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name              kind             offset width
    {"fwTypeIndicator",  WORD,            4},
    {"fwName",           UNREPORTED_TEXT, 6},
    {"fwVersionString",  UNREPORTED_TEXT, 7},
    {"fwDataFormat",     BYTE,            8},
    {"versionData",      DIGITS,          9,     12},
    {"uniqueIdentifier", WORD,            21},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 23}};

}  // namespace

Version_Indicator::Version_Indicator(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                                     const DecimalString& version) {
    decode({"Version_Indicator", FIELDS, LENGTHS}, formattedArea, strings, version);
}
