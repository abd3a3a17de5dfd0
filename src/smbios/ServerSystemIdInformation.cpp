#include "smbios/ServerSystemIdInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name            kind  offset
    {"stringHandle",   TEXT, 4},
    {"platformIdLow",  BYTE, 5},
    {"platformIdHigh", BYTE, 6},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.7", 7}, {"", 5}};

}  // namespace

ServerSystemIdInformation::ServerSystemIdInformation(const ByteVector& formattedArea,
                                                     const std::vector<std::string>& strings,
                                                     const DecimalString& version) {
    decode({"ServerSystemId", FIELDS, LENGTHS}, formattedArea, strings, version);
}
