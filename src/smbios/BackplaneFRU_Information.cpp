#include "smbios/BackplaneFRU_Information.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name          kind   offset
    {"i2cAddress",   BYTE,  4},
    {"boxNumber",    WORD,  5},
    {"nvramID",      WORD,  7},
    {"expanderWWID", QWORD, 9},
    {"totalBays",    BYTE,  17},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"", 18}};

}  // namespace

BackplaneFRU_Information::BackplaneFRU_Information(const ByteVector& formattedArea,
                                                   const std::vector<std::string>& strings,
                                                   const DecimalString& version) {
    decode({"BackplaneFRU_Information", FIELDS, LENGTHS}, formattedArea, strings, version);
}
