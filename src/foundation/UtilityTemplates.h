// The templates of Utility.h.
#pragma once

#include <locale>
#include <type_traits>

namespace Utility {

namespace detail {

std::string toHex(UINT64 value, unsigned int digits);

// The common steps of the number conversions.
[[noreturn]] void throwBadCast(const std::string& text, const std::string& particulars = "");
void requireNoMinus(const std::string& text);
void requireAllConverted(const std::string& text, std::istream& rest);

template <typename Predicate>
bool accepts(const Predicate& predicate, const auto& element) {
    if constexpr (std::is_same_v<Predicate, boost::regex>)
        return boost::regex_match(element, predicate);
    else
        return predicate(element);
}

}  // namespace detail

template <typename T>
std::string hexify(const T& value, bool withPrefix) {
    static_assert(std::is_unsigned_v<T>);
    return (withPrefix ? "0x" : "") + detail::toHex(value, 2 * sizeof(T));
}

template <typename T>
T our_lexical_cast(const std::string& text) {
    if constexpr (std::is_unsigned_v<T>) detail::requireNoMinus(text);
    if constexpr (std::is_same_v<T, UINT8>) {
        const UINT16 wide = our_lexical_cast<UINT16>(text);
        if (wide > 0xFF) detail::throwBadCast(text, ": value is out of range for UINT8");
        return static_cast<UINT8>(wide);
    } else {
        std::istringstream input(text);
        input.imbue(std::locale::classic());
        if constexpr (std::is_integral_v<T>) input.unsetf(std::ios_base::basefield);
        T value;
        if (!(input >> value)) detail::throwBadCast(text);
        detail::requireAllConverted(text, input);
        return value;
    }
}

template <typename Iterator>
std::string hexdump(const Iterator& first, const Iterator& last, bool showText, UINT64 width) {
    return hexdump(ByteVector(first, last), showText, width);
}

template <typename Iterator>
std::string simpleHexdump(const Iterator& first, const Iterator& last, const std::string& separator) {
    return simpleHexdump(ByteVector(first, last), separator);
}

template <typename Input, typename Output, typename Predicate>
Output copy_if(Input first, Input last, Output output, const Predicate& predicate) {
    for (; first != last; ++first)
        if (detail::accepts(predicate, *first)) *output++ = *first;
    return output;
}

template <typename Container, typename Predicate>
Container filterContainer(const Container& container, const Predicate& predicate) {
    Container result;
    Utility::copy_if(container.begin(), container.end(), std::inserter(result, result.end()), predicate);
    return result;
}

template <typename Iterator, typename Buffer>
void safeCopy(const Iterator& first, const Iterator& last, Buffer& destination,
              const typename Buffer::value_type& fill) {
    const auto count = std::min<std::ptrdiff_t>(last - first, destination.end() - destination.begin());
    std::fill(std::copy(first, first + count, destination.begin()), destination.end(), fill);
}

template <typename Source, typename Buffer>
void safeCopy(const Source& source, Buffer& destination, const typename Buffer::value_type& fill) {
    safeCopy(source.begin(), source.end(), destination, fill);
}

}  // namespace Utility
