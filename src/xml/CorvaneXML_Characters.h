// What a byte may be in an XML text. Bytes from 0x80 up count as Latin-1.
#pragma once

#include <array>
#include <string_view>

#include "foundation/Types.h"

namespace CorvaneXML {

enum CharFlags : UINT8 { LEGAL = 1, WHITE_SPACE = 2, LETTER = 4, DIGIT = 32, EXTENDER = 64 };

constexpr std::array<UINT8, 256> makeCharFlags() {
    std::array<UINT8, 256> flags{};
    const auto set = [&](int first, int last, int value) {
        for (int byte = first; byte <= last; ++byte) flags[byte] = static_cast<UINT8>(value);
    };
    set(0x20, 0xFF, LEGAL);
    for (const char space : {'\t', '\n', '\r', ' '}) flags[space] = LEGAL | WHITE_SPACE;
    set('0', '9', LEGAL | DIGIT);
    set('A', 'Z', LEGAL | LETTER);
    set('a', 'z', LEGAL | LETTER);
    set(0xC0, 0xFF, LEGAL | LETTER);
    flags[0xD7] = flags[0xF7] = LEGAL;  // the signs of multiplication and division
    flags[0xB7] = LEGAL | EXTENDER;
    return flags;
}
inline constexpr std::array<UINT8, 256> charflags = makeCharFlags();

constexpr UINT8 GetCharFlagsOf(char character) {
    return charflags[static_cast<UINT8>(character)];
}

constexpr bool IsSpaceCharacter(char character) {
    return GetCharFlagsOf(character) & WHITE_SPACE;
}
constexpr bool IsLegalXML_Character(char character) {
    return GetCharFlagsOf(character) & LEGAL;
}
constexpr bool IsLegalXML_ValueCharacter(char character) {
    return IsLegalXML_Character(character) && character != '<' && character != '&';
}
constexpr bool IsLegalNameFirstCharacter(char character) {
    return (GetCharFlagsOf(character) & LETTER) || character == '_' || character == ':';
}
constexpr bool IsLegalNameCharacter(char character) {
    return (GetCharFlagsOf(character) & (LETTER | DIGIT | EXTENDER)) || character == '.' ||
           character == '-' || character == '_' || character == ':';
}

struct EntityReference {
    std::string_view text;
    char character;
};
inline constexpr EntityReference entityRefs[] = {
    {"&lt;", '<'}, {"&gt;", '>'}, {"&amp;", '&'}, {"&apos;", '\''}, {"&quot;", '"'},
};

/// Whether the text begins with a named or a decimal reference. Hexadecimal ones don't count.
bool IsEntityReference(const char* text);

}  // namespace CorvaneXML
