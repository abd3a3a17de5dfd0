#include "smbios/SystemEnclosureChassisInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                           kind   offset width mask
    {"manufacturer",                  TEXT,  4},
    {"chassisTypeEnum",               BYTE,  5,     1,    0x7F},
    {"chassisLock",                   FLAG,  5,     1,    0x80},
    {"version",                       TEXT,  6},
    {"serialNumber",                  TEXT,  7},
    {"assetTag",                      TEXT,  8},
    {"bootUpState",                   BYTE,  9},
    {"powerSupplyState",              BYTE,  10},
    {"thermalState",                  BYTE,  11},
    {"securityStatus",                BYTE,  12},
    {"oemDefined",                    DWORD, 13},
    {"height",                        BYTE,  17},
    {"powerCords",                    BYTE,  18},
    {"containedElementsCount",        BYTE,  19},
    {"containedElementsRecordLength", BYTE,  20},
    {"skuNumber",                     TEXT,  21},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.7", 23}, {"2.3", 21}, {"2.1", 13}, {"", 9}};

}  // namespace

SystemEnclosureChassisInformation::SystemEnclosureChassisInformation(const ByteVector& formattedArea,
                                                                     const std::vector<std::string>& strings,
                                                                     const DecimalString& version) {
    // The elements that the enclosure contains stand before the SKU number.
    const std::size_t elementBytes =
        formattedArea.size() > 20 ? std::size_t(formattedArea[19]) * formattedArea[20] : 0;
    std::vector<Field> fields(std::begin(FIELDS), std::end(FIELDS));
    fields.back().offset += elementBytes;
    std::vector<ExpectedLength> lengths(std::begin(LENGTHS), std::end(LENGTHS));
    lengths.front().length += elementBytes;
    decode({"SystemEnclosureChassisInformation", fields, lengths}, formattedArea, strings, version);
}
