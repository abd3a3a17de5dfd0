#include "smbios/ProcessorInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                   kind    offset width mask
    {"socketDesignation",     TEXT,   4},
    {"processorType",         BYTE,   5},
    {"processorFamily",       BYTE,   6},
    {"processorManufacturer", TEXT,   7},
    {"processorID",           QWORD,  8},
    {"processorVersion",      TEXT,   16},
    {"voltage",               BYTE,   17},
    {"externalClock",         WORD,   18},
    {"maxSpeed",              WORD,   20},
    {"currentSpeed",          WORD,   22},
    {"cpuStatus",             BYTE,   24,    1,    0x07},
    {"socketPopulated",       FLAG,   24,    1,    0x40},
    {"processorUpgrade",      BYTE,   25},
    {"l1_CacheHandle",        HANDLE, 26},
    {"l2_CacheHandle",        HANDLE, 28},
    {"l3_CacheHandle",        HANDLE, 30},
    {"serialNumber",          TEXT,   32},
    {"assetTag",              TEXT,   33},
    {"partNumber",            TEXT,   34},
    {"coreCount",             BYTE,   35},
    {"coreEnabled",           BYTE,   36},
    {"threadCount",           BYTE,   37},
    {"is64_BitCapable",       FLAG,   38,    2,    0x0004},
    {"processorFamily2",      WORD,   40},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.6", 42}, {"2.5", 40}, {"2.3", 35}, {"2.1", 32}, {"", 26}};

}  // namespace

ProcessorInformation::ProcessorInformation(const ByteVector& formattedArea,
                                           const std::vector<std::string>& strings,
                                           const DecimalString& version) {
    decode({"ProcessorInformation", FIELDS, LENGTHS}, formattedArea, strings, version);
}
