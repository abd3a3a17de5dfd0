#include "smbios/DecimalString.h"

#include <compare>
#include <cstdlib>

namespace {

bool isDigit(char character) {
    return character >= '0' && character <= '9';
}

}  // namespace

int DecimalString::compare(const DecimalString& a, const DecimalString& b) {
    const char* left = a.text.c_str();
    const char* right = b.text.c_str();
    for (; *left != 0 || *right != 0; ++left, ++right) {
        if (isDigit(*left) && isDigit(*right)) {
            const auto order = std::strtoull(left, nullptr, 10) <=> std::strtoull(right, nullptr, 10);
            if (order != 0) return order < 0 ? -1 : 1;
        }
        if (*left != *right) return *left - *right;
    }
    return 0;
}
