#include "smbios/I2CDeviceInfo.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                 kind  offset
    {"i2cSegmentNumber",    BYTE, 4},
    {"i2cMux",              BYTE, 5},
    {"i2cAddress",          BYTE, 6},
    {"reserved1",           BYTE, 7},
    {"maskRegisterToClear", BYTE, 8},
    {"maskRegisterToSet",   BYTE, 9},
    {"reserved2",           BYTE, 10},
    {"parentSegment",       BYTE, 11},
    {"segmentInformation",  BYTE, 12},
    {"reserved3",           BYTE, 13},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 14}};

}  // namespace

I2CDeviceInfo::I2CDeviceInfo(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                             const DecimalString& version) {
    decode({"I2CDeviceInfo", FIELDS, LENGTHS}, formattedArea, strings, version);
}
