#include "smbios/DimmLocationRecord.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                         kind  offset
    {"type17Handle",                WORD, 4},
    {"boardNumber",                 BYTE, 6},
    {"dimmNumber",                  BYTE, 7},
    {"processorNumber",             BYTE, 8},
    {"logicalDimmNumber",           BYTE, 9},
    {"uefiDevicePath",              TEXT, 10},
    {"uefiDeviceStructure",         TEXT, 11},
    {"deviceName",                  TEXT, 12},
    {"memoryControllerNumber",      BYTE, 13},
    {"memoryChannelNumber",         BYTE, 14},
    {"ieDimmNumber",                BYTE, 15},
    {"iePldmSensorId",              BYTE, 16},
    {"vendorIdCode",                WORD, 17},
    {"deviceIdCode",                WORD, 19},
    {"subsystemControllerVendorId", WORD, 21},
    {"subsystemControllerDeviceId", WORD, 23},
    {"bestInterleavedSet",          BYTE, 25},
    {"partNumber",                  TEXT, 26},
    {"dimmIndexPerChannel",         BYTE, 27},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 28}};
constexpr const char* LENGTH_LINE =
    "An SMBIOS structure length is incorrect. Type=%1% SMBIOS Version=%2% "
    "expected length=%3% Actual length=%4% <-- Memory Device Structure";

}  // namespace

DimmLocationRecord::DimmLocationRecord(const ByteVector& formattedArea,
                                       const std::vector<std::string>& strings,
                                       const DecimalString& version) {
    decode({"DimmLocationRecord", FIELDS, LENGTHS, LENGTH_LINE}, formattedArea, strings, version);
}
