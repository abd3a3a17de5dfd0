#include "foundation/Utility.h"

#include <boost/noncopyable.hpp>

#include <cctype>
#include <cfenv>
#include <charconv>
#include <cmath>
#include <iomanip>
#include <locale>

namespace Utility {

namespace {

struct Scale {
    UINT64 divisor;
    std::string prefix;
};

/// The largest of 1, base, base^2 … base^5 that the value reaches.
Scale chooseScale(UINT64 value, UINT64 base) {
    Scale scale = {1, ""};
    for (const char* prefix : {KILO_PREFIX, MEGA_PREFIX, GIGA_PREFIX, TERA_PREFIX, PETA_PREFIX}) {
        if (value / scale.divisor < base) break;
        scale = {scale.divisor * base, prefix};
    }
    return scale;
}

/// The host may have set another way to round, which arithmetic and streams follow.
class RoundingToNearest : boost::noncopyable {
public:
    RoundingToNearest() { std::fesetround(FE_TONEAREST); }
    ~RoundingToNearest() { std::fesetround(before); }

private:
    const int before = std::fegetround();
};

std::string toFixed(double value, UINT64 decimalPlaces) {
    TextStream text;
    text << std::fixed << std::setprecision(static_cast<int>(decimalPlaces)) << value;
    return text.str();
}

std::string bytesUnit(UINT64 value) {
    return value == 1 ? "byte" : "bytes";
}

bool isSpace(char character) {
    return std::isspace(static_cast<unsigned char>(character)) != 0;
}
char toUpper(char character) {
    return static_cast<char>(std::toupper(static_cast<unsigned char>(character)));
}

std::string firstWord(const std::string& text) {
    const auto start = std::find_if_not(text.begin(), text.end(), isSpace);
    return {start, std::find_if(start, text.end(), isSpace)};
}

std::string firstMatch(const std::string& text, const char* pattern) {
    boost::smatch match;
    return boost::regex_search(text, match, boost::regex(pattern)) ? match.str() : "";
}

}  // namespace

std::string applyMetricPrefix(UINT64 value, UnitType unit, UINT64 precision) {
    const Scale scale = chooseScale(value, 1000);
    const RoundingToNearest rounding;
    std::string suffix = scale.prefix;
    if (unit == RPM) suffix += " RPM";
    if (unit == HERTZ) suffix = " " + suffix + "Hz";
    if (unit == BYTES) suffix = " " + (scale.divisor == 1 ? bytesUnit(value) : suffix + "B");
    return toFixed(static_cast<double>(value) / static_cast<double>(scale.divisor), precision) + suffix;
}

std::string applyBinaryPrefix(UINT64 value, UINT64 decimalPlaces, DecimalPlacesUsage usage) {
    const Scale scale = chooseScale(value, 1024);
    const std::string unit = scale.divisor == 1 ? bytesUnit(value) : scale.prefix + "B";
    if (scale.divisor == 1) decimalPlaces = 0;

    const RoundingToNearest rounding;
    const double power = std::pow(10.0, static_cast<double>(decimalPlaces));
    const double quotient = static_cast<double>(value) / static_cast<double>(scale.divisor);
    std::string text = toFixed(std::floor(quotient * power + 0.5) / power, decimalPlaces);
    if (usage == MAXIMUM_DECIMAL_PLACES && text.find('.') != std::string::npos) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.back() == '.') text.pop_back();
    }
    return text + " " + unit;
}

int TwosComplement(int raw, unsigned int bits) {
    if (bits == 0) return 0;
    const UINT32 mask = bits >= 32 ? 0xFFFFFFFFu : (1u << bits) - 1;
    const UINT32 value = static_cast<UINT32>(raw) & mask;
    const bool negative = (value & (mask ^ (mask >> 1))) != 0;
    return static_cast<int>(negative ? value | ~mask : value);
}

std::vector<std::string> tokenize(const std::string& text, const std::string& separators) {
    std::vector<std::string> tokens;
    for (std::size_t start = 0; (start = text.find_first_not_of(separators, start)) != std::string::npos;) {
        const std::size_t end = std::min(text.find_first_of(separators, start), text.size());
        tokens.push_back(text.substr(start, end - start));
        start = end;
    }
    return tokens;
}

void trimWhitespace(std::string& text) {
    text.erase(text.begin(), std::find_if_not(text.begin(), text.end(), isSpace));
    text.erase(std::find_if_not(text.rbegin(), text.rend(), isSpace).base(), text.end());
}

UINT64 findStringCaseInsensitive(const std::string& text, const std::string& sought) {
    const auto found = std::search(text.begin(), text.end(), sought.begin(), sought.end(), nocase_compare);
    return found == text.end() && !sought.empty() ? std::string::npos
                                                  : static_cast<UINT64>(found - text.begin());
}

bool nocase_compare(char left, char right) {
    return toUpper(left) == toUpper(right);
}

std::string convert_ToUpper(const std::string& text) {
    std::string upper = text;
    std::transform(upper.begin(), upper.end(), upper.begin(), toUpper);
    return firstWord(upper);
}

UINT32 hexStringToInt(const std::string& text) {
    const char* const end = text.c_str() + text.size();
    const char* begin = std::find_if_not(text.c_str(), end, isSpace);
    if (begin[0] == '0' && (begin[1] == 'x' || begin[1] == 'X')) begin += 2;
    UINT32 value = 0;
    return std::from_chars(begin, end, value, 16).ec == std::errc::result_out_of_range ? 0xFFFFFFFF : value;
}

std::string convertBCD_ToASCII(const std::string& bytes) {
    std::string text = bytes;
    for (char& character : text) character = static_cast<char>(character + 0x30);
    return firstWord(text);
}

std::string convertPackedBCD_ToASCII(const std::string& bytes) {
    std::string text;
    for (const char character : bytes)
        for (const unsigned int nibble : {(character >> 4) & 0xF, character & 0xF})
            text += "0123456789+-+-+-"[nibble];
    return text;
}

TextStream::TextStream() {
    imbue(std::locale::classic());
    exceptions(std::ios_base::badbit);
}

boost::format createFormat(const std::string& text) {
    const auto throwWhenBad = +[](std::ios& stream) -> std::ios& {
        stream.exceptions(std::ios_base::badbit);
        return stream;
    };
    boost::format format(text, std::locale::classic());
    // How many places there are is kept from us: at most one for each '%'.
    format.exceptions(boost::io::all_error_bits ^ boost::io::out_of_range_bit);
    for (auto place = std::count(text.begin(), text.end(), '%'); place > 0; --place)
        format.modify_item(static_cast<int>(place), throwWhenBad);
    return format;
}

std::string ExtractHardwarePath(const std::string& text) {
    return firstMatch(text, "([0-9]+[a-zA-Z]?/)+[0-9]+[a-zA-Z]?");
}

std::string ExtractFirstIntegerNumber(const std::string& text) {
    return firstMatch(text, "[0-9]+");
}

std::string hexdump(const ByteVector& bytes, bool showText, UINT64 width) {
    const UINT64 GROUP = 8;
    if (width == 0) throw std::out_of_range("Utility::hexdump: width must be >= 1!");
    const UINT64 fullLine = 3 * width + (width - 1) / GROUP;

    std::string dump;
    for (UINT64 offset = 0; offset < bytes.size(); offset += width) {
        const UINT64 count = std::min<UINT64>(width, bytes.size() - offset);
        std::string line;
        std::string column;
        for (UINT64 i = 0; i < count; ++i) {
            const UINT8 byte = bytes[offset + i];
            if (i != 0 && i % GROUP == 0) {
                line += ' ';
                column += ' ';
            }
            line += ' ' + (byte == 0 ? "__" : hexify(byte, false));
            column += byte >= 0x20 && byte <= 0x7E ? static_cast<char>(byte) : '.';
        }
        if (showText) {
            line.resize(fullLine, ' ');
            line += "   " + column;
        }
        dump += (offset <= 0xFFFFFFFF ? hexify(static_cast<UINT32>(offset), false) : hexify(offset, false)) +
                ": " + line + "\n";
    }
    return dump;
}

std::string simpleHexdump(const ByteVector& bytes, const std::string& separator) {
    std::string dump;
    for (std::size_t i = 0; i < bytes.size(); ++i)
        dump += (i == 0 ? "" : separator) + hexify(bytes[i], false);
    return dump;
}

namespace detail {

std::string toHex(UINT64 value, unsigned int digits) {
    TextStream text;
    text << std::hex << std::uppercase << std::setfill('0') << std::setw(static_cast<int>(digits)) << value;
    return text.str();
}

void throwBadCast(const std::string& text, const std::string& particulars) {
    throw std::invalid_argument("Utility::our_lexical_cast: bad cast while converting input '" + text + "'" +
                                particulars);
}

void requireNoMinus(const std::string& text) {
    if (text.find('-') != std::string::npos)
        throwBadCast(text, ": negative value detected while converting to an unsigned type");
}

void requireAllConverted(const std::string& text, std::istream& rest) {
    if (rest.peek() == std::istream::traits_type::eof()) return;
    std::string word;
    rest >> word;
    throwBadCast(text, ": entire string was not converted -- remaining in buffer: '" + word + "'");
}

}  // namespace detail

}  // namespace Utility
