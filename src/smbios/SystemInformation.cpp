#include "smbios/SystemInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name          kind    offset width
    {"manufacturer", TEXT,   4},
    {"productName",  TEXT,   5},
    {"version",      TEXT,   6},
    {"serialNumber", TEXT,   7},
    {"uuid",         DIGITS, 8,     16},
    {"wakeupType",   BYTE,   24},
    {"skuNumber",    TEXT,   25},
    {"family",       TEXT,   26},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.4", 27}, {"2.1", 25}, {"", 8}};

}  // namespace

SystemInformation::SystemInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                                     const DecimalString& version) {
    decode({"SystemInformation", FIELDS, LENGTHS}, formattedArea, strings, version);
}
