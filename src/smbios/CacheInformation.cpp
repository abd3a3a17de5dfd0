#include "smbios/CacheInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                      kind  offset width mask
    {"socketDesignation",        TEXT, 4},
    {"cacheLevel",               WORD, 5,     2,    0x0007},
    {"cacheSocketed",            FLAG, 5,     2,    0x0008},
    {"location",                 WORD, 5,     2,    0x0060},
    {"enabled",                  FLAG, 5,     2,    0x0080},
    {"operationalMode",          WORD, 5,     2,    0x0300},
    {"maximumSize",              WORD, 7,     2,    0x7FFF},
    {"maximumSizeGranularity",   WORD, 7,     2,    0x8000},
    {"installedSize",            WORD, 9,     2,    0x7FFF},
    {"installedSizeGranularity", WORD, 9,     2,    0x8000},
    {"supportedSRAM_Types",      WORD, 11},
    {"currentSRAM_Type",         WORD, 13},
    {"cacheSpeed",               BYTE, 15},
    {"errorCorrectionType",      BYTE, 16},
    {"systemCacheType",          BYTE, 17},
    {"associativity",            BYTE, 18},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.1", 19}, {"", 15}};

}  // namespace

CacheInformation::CacheInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                                   const DecimalString& version) {
    decode({"CacheInformation", FIELDS, LENGTHS}, formattedArea, strings, version);
}
