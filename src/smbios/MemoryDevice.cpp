#include "smbios/MemoryDevice.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                          kind   offset
    {"physicalMemoryArrayHandle",    WORD,  4},
    {"memoryErrorInformationHandle", WORD,  6},
    {"totalWidth",                   WORD,  8},
    {"dataWidth",                    WORD,  10},
    {"size",                         WORD,  12},
    {"formFactor",                   BYTE,  14},
    {"deviceSet",                    BYTE,  15},
    {"deviceLocator",                TEXT,  16},
    {"bankLocator",                  TEXT,  17},
    {"memoryType",                   BYTE,  18},
    {"typeDetail",                   WORD,  19},
    {"speed",                        WORD,  21},
    {"manufacturer",                 TEXT,  23},
    {"serialNumber",                 TEXT,  24},
    {"assetTag",                     TEXT,  25},
    {"partNumber",                   TEXT,  26},
    {"attributes",                   BYTE,  27},
    {"extendedSize",                 DWORD, 28},
    {"configuredMemoryClockSpeed",   WORD,  32},
    {"minimumVoltage",               WORD,  34},
    {"maximumVoltage",               WORD,  36},
    {"configuredVoltage",            WORD,  38},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.8", 40}, {"2.7", 34}, {"2.6", 28}, {"2.3", 27}, {"", 21}};

}  // namespace

MemoryDevice::MemoryDevice(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                           const DecimalString& version) {
    decode({"MemoryDevice", FIELDS, LENGTHS}, formattedArea, strings, version);
}
