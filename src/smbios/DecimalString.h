// A dotted version text whose numbers compare as numbers: 2.10 comes after 2.6.
#pragma once

#include <ostream>
#include <string>

class DecimalString {
public:
    DecimalString(const char* text) : text(text) {}
    DecimalString(const std::string& text) : text(text) {}

    operator const std::string&() const { return text; }

    /// Negative when a comes before b, zero when they are equal, else positive. Leading zeros count.
    static int compare(const DecimalString& a, const DecimalString& b);

    friend bool operator<(const DecimalString& a, const DecimalString& b) { return compare(a, b) < 0; }
    friend bool operator>=(const DecimalString& a, const DecimalString& b) { return !(a < b); }
    friend std::ostream& operator<<(std::ostream& out, const DecimalString& version) {
        return out << version.text;
    }

private:
    std::string text;
};
