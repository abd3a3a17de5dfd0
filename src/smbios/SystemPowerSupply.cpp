#include "smbios/SystemPowerSupply.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                            kind  offset width mask
    {"powerUnitGroup",                 BYTE, 4},
    {"location",                       TEXT, 5},
    {"deviceName",                     TEXT, 6},
    {"manufacturer",                   TEXT, 7},
    {"serialNumber",                   TEXT, 8},
    {"assetTagNumber",                 TEXT, 9},
    {"modelPartNumber",                TEXT, 10},
    {"revisionLevel",                  TEXT, 11},
    {"maxPowerCapacity",               WORD, 12},
    {"hotReplaceable",                 FLAG, 14,    2,    0x0001},
    {"present",                        FLAG, 14,    2,    0x0002},
    {"unpluggedFromWall",              FLAG, 14,    2,    0x0004},
    {"dmtfInputVoltageRangeSwitching", BYTE, 14,    2,    0x0078},
    {"status",                         BYTE, 14,    2,    0x0380},
    {"dmtfPowerSupplyType",            BYTE, 14,    2,    0x3C00},
    {"reserved",                       BYTE, 14,    2,    0xC000},
    {"inputVoltageProbeHandle",        WORD, 16},
    {"coolingDeviceHandle",            WORD, 18},
    {"inputCurrentProbeHandle",        WORD, 20},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 22}};

}  // namespace

SystemPowerSupply::SystemPowerSupply(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                                     const DecimalString& version) {
    decode({"SystemPowerSupply", FIELDS, LENGTHS}, formattedArea, strings, version);
}
