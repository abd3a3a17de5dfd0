// Unsigned decimal numbers as the data files hold them: digits, and nothing else.
#pragma once

#include <boost/lexical_cast.hpp>

#include <string>

inline bool isDecimalNumber(const std::string& text) {
    return !text.empty() && text.find_first_not_of("0123456789") == std::string::npos;
}

/// Throws boost::bad_lexical_cast for any other character, a sign too, and for a number beyond the type.
template <typename T>
T parseDecimalNumber(const std::string& text) {
    if (!isDecimalNumber(text)) throw boost::bad_lexical_cast(typeid(std::string), typeid(T));
    return boost::lexical_cast<T>(text);
}
