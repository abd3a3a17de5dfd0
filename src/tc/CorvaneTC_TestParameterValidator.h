// Checks the values that a test gets: yes or no, one of a set, a number in a range, any text.
#pragma once

#include "model/TestParameterValidator.h"

/// 1: the wrong kind of value; 2 and 3: a number below and above its range. Throws std::invalid_argument when
/// the range itself is wrong.
class CorvaneTC_TestParameterValidator : public TestParameterValidator {
protected:
    int doValidate(const std::string& value, const BoolParameterSpecifier& specifier,
                   std::string& reason) const override;
    int doValidate(const std::string& value, const EnumParameterSpecifier& specifier,
                   std::string& reason) const override;
    int doValidate(const std::string& value, const NumericParameterSpecifier& specifier,
                   std::string& reason) const override;
    int doValidate(const std::string& value, const StringParameterSpecifier& specifier,
                   std::string& reason) const override;
};
