#include "smbios/SystemSlot.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                           kind  offset width mask
    {"slotDesignation",               TEXT, 4},
    {"slotType",                      BYTE, 5},
    {"slotDataBusWidth",              BYTE, 6},
    {"currentUsage",                  BYTE, 7},
    {"slotLength",                    BYTE, 8},
    {"slotID",                        WORD, 9},
    {"characteristicsUnknown",        FLAG, 11,    1,    0x01},
    {"provides5_0_Volts",             FLAG, 11,    1,    0x02},
    {"provides3_3_Volts",             FLAG, 11,    1,    0x04},
    {"shared",                        FLAG, 11,    1,    0x08},
    {"supportsPC_Card16",             FLAG, 11,    1,    0x10},
    {"supportsPC_CardBus",            FLAG, 11,    1,    0x20},
    {"supportsZoomVideo",             FLAG, 11,    1,    0x40},
    {"supportsModemRingResume",       FLAG, 11,    1,    0x80},
    {"supportsPowerManagementEnable", FLAG, 12,    1,    0x01},
    {"supportsHotPlug",               FLAG, 12,    1,    0x02},
    {"supportsSM_Bus",                FLAG, 12,    1,    0x04},
    {"segmentGroupNumber",            WORD, 13},
    {"busNumber",                     BYTE, 15},
    {"functionNumber",                BYTE, 16,    1,    0x07},
    {"deviceNumber",                  BYTE, 16,    1,    0xF8},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.6", 17}, {"2.1", 13}, {"", 12}};

}  // namespace

SystemSlot::SystemSlot(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                       const DecimalString& version) {
    decode({"SystemSlot", FIELDS, LENGTHS}, formattedArea, strings, version);
}
