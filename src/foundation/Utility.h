// Text and number functions that keep no state. Numbers are written and read in the same form whatever locale
// the host has set, and no text is cut when memory runs out.
#pragma once

#include <boost/format.hpp>
#include <boost/regex.hpp>

#include <algorithm>
#include <iterator>
#include <sstream>
#include <string>
#include <vector>

#include "foundation/Types.h"

namespace Utility {

inline constexpr char KILO_PREFIX[] = "k";
inline constexpr char MEGA_PREFIX[] = "M";
inline constexpr char GIGA_PREFIX[] = "G";
inline constexpr char TERA_PREFIX[] = "T";
inline constexpr char PETA_PREFIX[] = "P";

enum UnitType { NO_UNIT = 0, BYTES = 1, RPM = 2, HERTZ = 3 };
/// 2100000000, HERTZ, 2: "2.10 GHz".
std::string applyMetricPrefix(UINT64 value, UnitType unit, UINT64 precision = 0);

enum DecimalPlacesUsage { FIXED_DECIMAL_PLACES = 0, MAXIMUM_DECIMAL_PLACES = 1 };
/// 1536, 1: "1.5 kB".
std::string applyBinaryPrefix(UINT64 value, UINT64 decimalPlaces = 0,
                              DecimalPlacesUsage usage = MAXIMUM_DECIMAL_PLACES);

/// Upper case, two digits for each byte of the type. Defined for the four unsigned types.
template <typename T>
std::string hexify(const T& value, bool withPrefix);

/// Reads a field of `bits` bits as a signed number.
int TwosComplement(int raw, unsigned int bits);

/// Splits at every character of `separators`; empty tokens are dropped.
std::vector<std::string> tokenize(const std::string& text, const std::string& separators);
void trimWhitespace(std::string& text);
/// std::string::npos when absent.
UINT64 findStringCaseInsensitive(const std::string& text, const std::string& sought);
bool nocase_compare(char left, char right);
/// Keeps the first word only.
std::string convert_ToUpper(const std::string& text);
/// 0 for a text that doesn't begin with a hexadecimal number.
UINT32 hexStringToInt(const std::string& text);
std::string convertBCD_ToASCII(const std::string& bytes);
std::string convertPackedBCD_ToASCII(const std::string& bytes);

/// The first path such as "1/2/3" in a text, empty when there is none.
std::string ExtractHardwarePath(const std::string& text);
std::string ExtractFirstIntegerNumber(const std::string& text);

/// The number that `cksum` prints for these bytes.
UINT32 checksum(const std::string& text);

/// Text to number, base by prefix ("0x1f", "010"). Throws std::invalid_argument, with the input quoted,
/// unless the whole text is one number of the type's range. Other types are read by their input operator.
template <typename T>
T our_lexical_cast(const std::string& text);

/// For texts of several pieces. A plain stream swallows a failed allocation and drops the rest.
class TextStream : public std::ostringstream {
public:
    TextStream();
};

template <typename T>
std::string stringify(const T& object) {
    TextStream text;
    text << object;
    return text.str();
}

/// A boost::format that throws what a TextStream throws.
boost::format createFormat(const std::string& text);

/// Fills the places of a boost::format.
template <typename... Values>
std::string formatText(const std::string& format, const Values&... values) {
    return (createFormat(format) % ... % values).str();
}

/// Lines of `width` bytes with offsets and, if wanted, their text. Bytes of value 0 are shown as "__".
template <typename Iterator>
std::string hexdump(const Iterator& first, const Iterator& last, bool showText, UINT64 width);
std::string hexdump(const ByteVector& bytes, bool showText, UINT64 width);

template <typename Iterator>
std::string simpleHexdump(const Iterator& first, const Iterator& last, const std::string& separator);
std::string simpleHexdump(const ByteVector& bytes, const std::string& separator);

/// The regular expression must match a text whole.
template <typename Input, typename Output, typename Predicate>
Output copy_if(Input first, Input last, Output output, const Predicate& predicate);

/// A new container of the elements that the predicate (or regular expression) takes.
template <typename Container, typename Predicate>
Container filterContainer(const Container& container, const Predicate& predicate);

/// Copies into a buffer without writing past its end and fills the rest.
template <typename Iterator, typename Buffer>
void safeCopy(const Iterator& first, const Iterator& last, Buffer& destination,
              const typename Buffer::value_type& fill);
template <typename Source, typename Buffer>
void safeCopy(const Source& source, Buffer& destination, const typename Buffer::value_type& fill);

}  // namespace Utility

#include "foundation/UtilityTemplates.h"
