#include "smbios/TPM_Information.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                 kind    offset width mask
    {"present",             BYTE,   4,     1,    0x03},
    {"optionROM_Measuring", BYTE,   4,     1,    0x04},
    {"disableReason",       BYTE,   5,     1,    0x03},
    {"errorCondition",      BYTE,   5,     1,    0x3C},
    {"trustedModuleType",   BYTE,   6},
    {"fwVersionhandle",     HANDLE, 8},
    {"chipIdentifier",      WORD,   10},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 12}};

}  // namespace

TPM_Information::TPM_Information(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                                 const DecimalString& version) {
    decode({"TPM_Information", FIELDS, LENGTHS}, formattedArea, strings, version);
}
