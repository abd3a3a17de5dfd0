#include "smbios/DeviceCorrelationRecord.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name               kind             offset
    {"deviceHandle",      WORD,            4},
    {"smbusHandle",       WORD,            6},
    {"vendorID",          WORD,            8},
    {"deviceID",          WORD,            10},
    {"subsystemVendorID", WORD,            12},
    {"subsystemDeviceID", WORD,            14},
    {"classCode",         BYTE,            16},
    {"subClassCode",      BYTE,            17},
    {"bay",               BYTE,            26},
    {"enclosure",         BYTE,            27},
    {"uefiLocation",      UNREPORTED_TEXT, 31},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 32}};

}  // namespace

DeviceCorrelationRecord::DeviceCorrelationRecord(const ByteVector& formattedArea,
                                                 const std::vector<std::string>& strings,
                                                 const DecimalString& version) {
    decode({"DeviceCorrelationRecord", FIELDS, LENGTHS}, formattedArea, strings, version);
}
