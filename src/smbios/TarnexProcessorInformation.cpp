#include "smbios/TarnexProcessorInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                        kind    offset width
    {"type4Handle",                WORD,   4},
    {"apicID",                     BYTE,   6},
    {"oemStatus",                  BYTE,   7},
    {"physicalSlotDesignator",     BYTE,   8},
    {"physicalSocketDesignator",   BYTE,   9},
    {"processMaxWattage",          WORD,   10},
    {"x2apicID",                   DWORD,  12},
    {"processorUUID",              QWORD,  16},
    {"processorInterconnectSpeed", WORD,   24},
    {"processorQDFNumber",         DIGITS, 26,    6},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.6", 32}, {"", 26}};

}  // namespace

TarnexProcessorInformation::TarnexProcessorInformation(const ByteVector& formattedArea,
                                                       const std::vector<std::string>& strings,
                                                       const DecimalString& version) {
    decode({"TarnexProcessorInformation", FIELDS, LENGTHS}, formattedArea, strings, version);
}
