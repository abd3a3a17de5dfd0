#include "tc/CorvaneTC_TestParameterValidator.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

TEST(CorvaneTC_TestParameterValidatorTest, ChecksNumbersAgainstTheirRange) {
    struct Case {
        const char* value;
        const char* minimum;
        const char* maximum;
        int code;
    };
    const Case cases[] = {
        {"0", "0", "5", 0},
        {"5", "0", "5", 0},
        {"0x5", "0", "5", 0},
        {"6", "0", "5", 3},
        {"-1", "0", "5", 2},
        {"010", "0", "5", 3},
        {"08", "0", "5", 1},
        {"1.5", "0", "5", 1},
        {"--1", "0", "5", 1},
        {"", "0", "5", 1},
        {"1 ", "0", "5", 1},
        {"-10", "-10", "-2", 0},
        {"-11", "-10", "-2", 2},
        {"0", "-10", "-2", 3},
        {"x", "5", "0", 1},
        {"18446744073709551615", "0", "18446744073709551615", 0},
        {"18446744073709551616", "0", "18446744073709551615", 1},
    };
    const char* const reasons[] = {"", "Value is not a valid numeric string",
                                   "Value is below the minimum value", "Value is above the maximum value"};
    const CorvaneTC_TestParameterValidator validator;
    for (const Case& row : cases) {
        std::string reason;
        EXPECT_EQ(
            validator.validate(row.value, NumericParameterSpecifier("0", row.minimum, row.maximum), reason),
            row.code)
            << row.value;
        EXPECT_EQ(reason, reasons[row.code]);
    }
    std::string reason;
    EXPECT_THROW(validator.validate("3", NumericParameterSpecifier("0", "5", "0"), reason),
                 std::invalid_argument);
    EXPECT_THROW(validator.validate("3", NumericParameterSpecifier("0", "x", "5"), reason),
                 std::invalid_argument);
}

TEST(CorvaneTC_TestParameterValidatorTest, ComparesOtherValuesExactly) {
    const CorvaneTC_TestParameterValidator validator;
    EnumParameterSpecifier speed("Fast");
    speed.addPossibleValue("Slow");
    std::string reason;
    EXPECT_EQ(validator.validate("Slow", speed, reason), 0);
    EXPECT_EQ(validator.validate("slow", speed, reason), 1);
    EXPECT_EQ(validator.validate("1", BoolParameterSpecifier("0"), reason), 0);
    EXPECT_EQ(validator.validate("true", BoolParameterSpecifier("0"), reason), 1);
    EXPECT_EQ(validator.validate("", StringParameterSpecifier("x"), reason), 0);
}

}  // namespace
