#include "smbios/I2CDeviceAdditionalInfo.h"

#include "smbios/RecordLayout.h"

namespace {

constexpr std::size_t COMMON_FIELDS = 3;
// clang-format off
constexpr Field ENERGY_PACK_FIELDS[] = {
    // name                kind  offset
    {"type228Handle",      WORD, 4},
    {"i2cAddress",         BYTE, 6},
    {"deviceType",         BYTE, 7},
    {"torvelVersion",      BYTE, 8},
    {"fruAddress",         BYTE, 9},
    {"loadCapacity",       WORD, 10},
    {"totalRequestedLoad", WORD, 12},
    {"info",               BYTE, 14},
    {"reserved",           BYTE, 15},
};
constexpr Field PMBUS_FIELDS[] = {
    // name             kind  offset
    {"type228Handle",   WORD, 4},
    {"i2cAddress",      BYTE, 6},
    {"deviceType",      BYTE, 7},
    {"PMBUSVersion",    BYTE, 8},
    {"faultTableClass", BYTE, 9},
    {"faultTableByte",  BYTE, 10},
    {"faultTableBit",   BYTE, 11},
};
// clang-format on
constexpr ExpectedLength ENERGY_PACK_LENGTHS[] = {{"", 16}};
constexpr ExpectedLength PMBUS_LENGTHS[] = {{"", 12}};

}  // namespace

I2CDeviceAdditionalInfo::I2CDeviceAdditionalInfo(const ByteVector& formattedArea,
                                                 const std::vector<std::string>& strings,
                                                 const DecimalString& version) {
    const bool isEnergyPack = formattedArea.size() > 7 && formattedArea[7] == 0;
    RecordLayout layout{"I2CAdditionalInfo", PMBUS_FIELDS, PMBUS_LENGTHS};
    if (isEnergyPack) layout = {"I2CAdditionalInfo", ENERGY_PACK_FIELDS, ENERGY_PACK_LENGTHS};
    // The fields behind the common ones count only when all of them are there.
    if (formattedArea.size() < layout.lengths[0].length) layout.fields = layout.fields.first(COMMON_FIELDS);
    decode(layout, formattedArea, strings, version);
}
