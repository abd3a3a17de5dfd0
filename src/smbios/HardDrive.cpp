#include "smbios/HardDrive.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name               kind             offset
    {"correlationHandle", WORD,            4},
    {"driveType",         BYTE,            6},
    {"capacity",          DWORD,           15},
    {"serial",            UNREPORTED_TEXT, 39},
    {"model",             UNREPORTED_TEXT, 40},
    {"fwRev",             UNREPORTED_TEXT, 41},
    {"uefiDevicePath",    UNREPORTED_TEXT, 42},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 62}};

}  // namespace

HardDrive::HardDrive(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                     const DecimalString& version) {
    decode({"HardDrive", FIELDS, LENGTHS}, formattedArea, strings, version);
}
