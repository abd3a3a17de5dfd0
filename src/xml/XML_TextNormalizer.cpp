#include "xml/XML_TextNormalizer.h"

#include <boost/lexical_cast.hpp>
#include <boost/regex.hpp>

#include <algorithm>
#include <bit>
#include <optional>
#include <string_view>

#include "foundation/Lasting.h"
#include "foundation/Types.h"
#include "foundation/Utility.h"
#include "xml/CorvaneXML_Characters.h"

namespace {

bool consistsOf(std::string_view text, const char* characters) {
    return text.find_first_not_of(characters) == std::string_view::npos;
}

/// The whole reference, from '&' to ';'. Only the low 8 bits of a number are kept.
std::optional<char> getReferencedCharacter(std::string_view reference) {
    for (const CorvaneXML::EntityReference& known : CorvaneXML::entityRefs)
        if (reference == known.text) return known.character;
    if (reference.length() <= 3 || !reference.starts_with("&#")) return std::nullopt;

    const std::string_view number = reference.substr(2, reference.length() - 3);
    if (consistsOf(number, "0123456789"))
        return static_cast<char>(boost::lexical_cast<UINT16>(number.data(), number.length()));
    if (number.front() == 'x' && consistsOf(number.substr(1), "0123456789abcdefABCDEF"))
        return static_cast<char>(Utility::our_lexical_cast<UINT16>("0" + std::string(number)));
    return std::nullopt;
}

std::string getNumericCharacterReference(char character) {
    return "&#" + std::to_string(static_cast<UINT8>(character)) + ";";
}

/// Null for a character that may stand as it is.
const char* getOutputReference(char character, XML_TextNormalizer::ContentType type) {
    switch (character) {
        case '<':
            return "&lt;";
        case '>':
            return "&gt;";
        case '&':
            return "&amp;";
        case '\n':
            return "&#10;";
        case '\r':
            return "&#13;";
        case '\t':
            return "&#09;";
        case '`':
            return "&#96;";
        case '\0':
            return "&#00;";
        case '\'':
            return type == XML_TextNormalizer::ATTRIBUTE_VALUE ? "&apos;" : nullptr;
        case '"':
            return type == XML_TextNormalizer::ATTRIBUTE_VALUE ? "&quot;" : nullptr;
        default:
            return nullptr;
    }
}

/// Just past the sequence that starts at `start`, or `start` when none does. Only the shape is checked.
std::string::const_iterator findUTF8_SequenceEnd(std::string::const_iterator start,
                                                 std::string::const_iterator end) {
    if (start == end) return start;
    const int length = std::countl_one(static_cast<UINT8>(*start));
    if (length < 2 || length > 6 || end - start < length) return start;
    const bool continued =
        std::all_of(start + 1, start + length, [](char byte) { return (byte & 0xC0) == 0x80; });
    return continued ? start + length : start;
}

}  // namespace

std::string XML_TextNormalizer::normalizeInputText(std::string text) {
    std::string result;
    std::size_t copied = 0;
    std::size_t semicolon = 0;
    for (std::size_t at = text.find('&'); at != std::string::npos; at = text.find('&', at)) {
        // One search serves all the ampersands before the same semicolon.
        if (semicolon <= at) semicolon = text.find(';', at);
        if (semicolon == std::string::npos) break;
        const auto character = getReferencedCharacter(std::string_view(text).substr(at, semicolon + 1 - at));
        if (character) {
            result.append(text, copied, at - copied) += *character;
            copied = at = semicolon + 1;
        } else {
            ++at;
        }
    }
    if (copied == 0) return text;
    return result.append(text, copied);
}

std::string XML_TextNormalizer::normalizeOutputText(const std::string& text, ContentType type) {
    std::string result;
    for (auto at = text.begin(); at != text.end();) {
        if (const char* reference = getOutputReference(*at, type)) {
            result += reference;
            ++at;
        } else if (const auto byte = static_cast<UINT8>(*at); byte >= 0x20 && byte < 0x80) {
            result += *at++;
        } else if (const auto end = findUTF8_SequenceEnd(at, text.end()); end != at) {
            result.append(at, end);
            at = end;
        } else {
            result += getNumericCharacterReference(*at++);
        }
    }
    return result;
}

std::string XML_TextNormalizer::replaceForeignCharacters(const std::string& document) {
    // References to control characters; UTF-8 that is too long, half a pair, no character or beyond the last.
    static const auto& FOREIGN =
        *lasting(boost::regex("&#(?:00|[1-8]|1[124-9]|2[0-9]|3[01]);|"
                              "(?:[\\xC0\\xC1]|\\xE0[\\x80-\\x9F]|\\xED[\\xA0-\\xBF]|\\xEF\\xBF[\\xBE\\xBF]|"
                              "\\xF0[\\x80-\\x8F]|\\xF4[\\x90-\\xBF]|[\\xF5-\\xFD])[\\x80-\\xBF]*"));
    return boost::regex_replace(document, FOREIGN, "?");
}
