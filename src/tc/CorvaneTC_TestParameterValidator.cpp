#include "tc/CorvaneTC_TestParameterValidator.h"

#include <stdexcept>

#include "foundation/Utility.h"

namespace {

const char FUNCTION[] = "CorvaneTC_TestParameterValidator::doValidate(numeric)";
const char NOT_NUMERIC[] = " is not a valid numeric string";

/// A sign and a magnitude of 64 bits.
struct Number {
    explicit Number(std::string text) {
        valid = !text.empty() && text.find_first_of(" \t\n\r") == std::string::npos;
        if (!valid) return;
        negative = text.front() == '-';
        if (negative) text.erase(0, 1);
        try {
            magnitude = Utility::our_lexical_cast<UINT64>(text);
        } catch (const std::invalid_argument&) {
            valid = false;
        }
    }
    bool operator<(const Number& other) const {
        if (negative != other.negative) return negative;
        return negative ? other.magnitude < magnitude : magnitude < other.magnitude;
    }

    bool valid = false;
    bool negative = false;
    UINT64 magnitude = 0;
};

Number readBound(const std::string& text, const std::string& which) {
    const Number bound(text);
    if (!bound.valid)
        throw std::invalid_argument(std::string(FUNCTION) + ": " + which + " value ('" + text + "')" +
                                    NOT_NUMERIC);
    return bound;
}

int reject(int code, const std::string& why, std::string& reason) {
    reason = why;
    return code;
}

}  // namespace

int CorvaneTC_TestParameterValidator::doValidate(const std::string& value, const BoolParameterSpecifier&,
                                                 std::string& reason) const {
    return value == "1" || value == "0" ? 0 : reject(1, "Value is neither '0' (false) or '1' (true)", reason);
}

int CorvaneTC_TestParameterValidator::doValidate(const std::string& value,
                                                 const EnumParameterSpecifier& specifier,
                                                 std::string& reason) const {
    return specifier.getPossibleValues().count(value)
               ? 0
               : reject(1, "Value is not among the set of possible values", reason);
}

int CorvaneTC_TestParameterValidator::doValidate(const std::string& value,
                                                 const NumericParameterSpecifier& specifier,
                                                 std::string& reason) const {
    const Number number(value);
    if (!number.valid) return reject(1, std::string("Value") + NOT_NUMERIC, reason);
    const Number minimum = readBound(specifier.getMinValue(), "minimum");
    const Number maximum = readBound(specifier.getMaxValue(), "maximum");
    if (maximum < minimum)
        throw std::invalid_argument(std::string(FUNCTION) + ": maximum value ('" + specifier.getMaxValue() +
                                    "') is less than minimum value ('" + specifier.getMinValue() + "')");
    if (number < minimum) return reject(2, "Value is below the minimum value", reason);
    if (maximum < number) return reject(3, "Value is above the maximum value", reason);
    return 0;
}

int CorvaneTC_TestParameterValidator::doValidate(const std::string&, const StringParameterSpecifier&,
                                                 std::string&) const {
    return 0;
}
