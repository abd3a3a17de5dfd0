#include "smbios/RecordDecoder.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "smbios/RecordLayout.h"
#include "smbios/SMBIOS_Structure.h"

namespace {

std::size_t getWidth(const Field& field) {
    if (field.width != 0) return field.width;
    switch (field.kind) {
        case WORD:
        case HANDLE:
            return 2;
        case DWORD:
            return 4;
        case QWORD:
            return 8;
        default:
            return 1;
    }
}

UINT64 readNumber(const UINT8* bytes, std::size_t width) {
    UINT64 number = 0;
    while (width-- > 0) number = number << 8 | bytes[width];
    return number;
}

std::string writeDigits(const UINT8* bytes, std::size_t width) {
    std::string digits;
    for (std::size_t ii = 0; ii < width; ++ii) digits += std::to_string(bytes[ii]);
    return digits;
}

void logUnexpectedLength(UINT8 type, const RecordLayout& layout, std::size_t length,
                         const DecimalString& version) {
    const auto expected = std::find_if(layout.lengths.begin(), layout.lengths.end(),
                                       [&](const ExpectedLength& row) { return version >= row.version; });
    if (expected->length == length) return;
    const std::string line = Utility::formatText(layout.lengthLine, type, version, expected->length, length);
    dbg::info(0) << line << std::endl;
}

}  // namespace

RecordDecoder::RecordDecoder(UINT8 type, const RecordLayout& layout, const ByteVector& formattedArea,
                             const std::vector<std::string>& strings, const DecimalString& version) {
    SMBIOS_Structure::checkForValidArguments(formattedArea, strings);
    if (formattedArea[0] != type)
        throw std::invalid_argument(std::string(layout.name) +
                                    "::verifyInputParameters(): incorrect type specified in header");
    logUnexpectedLength(type, layout, formattedArea.size(), version);
    handle = UINT16(readNumber(&formattedArea[2], 2));

    for (const Field& field : layout.fields) {
        const std::size_t width = getWidth(field);
        if (formattedArea.size() < field.offset + width) continue;
        const UINT8* const bytes = &formattedArea[field.offset];
        const UINT64 number = (readNumber(bytes, width) & field.mask) >> std::countr_zero(field.mask);
        const auto add = [&](const SMBIOS_PropertyValue& value) {
            properties.emplace_back(field.name, value);
        };
        switch (field.kind) {
            case BYTE:
                add(UINT8(number));
                break;
            case WORD:
                add(UINT16(number));
                break;
            case DWORD:
                add(UINT32(number));
                break;
            case QWORD:
                add(number);
                break;
            case FLAG:
                add(number != 0);
                break;
            case HANDLE:
                add(SMBIOS_StructureHandle(UINT16(number)));
                break;
            case DIGITS:
                add(writeDigits(bytes, width));
                break;
            case TEXT:
            case UNREPORTED_TEXT:
            case REPORTED_ONLY:
                if (number > strings.size() && field.kind != UNREPORTED_TEXT)
                    eventStatus.append(Evt::invalidSMBIOS_StringReference +
                                       Msg::invalidSMBIOS_StringReferenceDetails % type %
                                           std::string(version) % field.name);
                if (number != 0 && number <= strings.size() && field.kind != REPORTED_ONLY)
                    add(strings[number - 1]);
                break;
        }
    }
}

FoundProperty RecordDecoder::find(const char* name) const {
    const auto found =
        std::find_if(properties.begin(), properties.end(),
                     [&](const SMBIOS_Property& property) { return property.getName() == name; });
    return FoundProperty(found == properties.end() ? nullptr : &*found);
}
