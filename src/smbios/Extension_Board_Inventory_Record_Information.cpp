#include "smbios/Extension_Board_Inventory_Record_Information.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field RISER_FIELDS[] = {
    // name               kind  offset
    {"boardType",         BYTE, 4},
    {"riserPosition",     BYTE, 5},
    {"riserID",           BYTE, 6},
    {"riserCPLDRevision", BYTE, 7},
    {"riser_Name",        TEXT, 8},
};
constexpr Field OTHER_BOARD_FIELDS[] = {
    // name        kind           offset
    {"boardType",  BYTE,          4},
    {"riser_Name", REPORTED_ONLY, 8},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 9}};

}  // namespace

Extension_Board_Inventory_Record_Information::Extension_Board_Inventory_Record_Information(
    const ByteVector& formattedArea, const std::vector<std::string>& strings, const DecimalString& version) {
    RecordLayout layout{"Extension_Board_Inventory_Record_Information", RISER_FIELDS, LENGTHS};
    if (formattedArea.size() > 4 && formattedArea[4] != 0) layout.fields = OTHER_BOARD_FIELDS;
    decode(layout, formattedArea, strings, version);
}
