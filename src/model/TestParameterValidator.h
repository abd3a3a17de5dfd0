// Decides whether a text is a valid value for what a test declares.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "model/TestParameterContents.h"

/// 0 means valid; with any other code the reason tells why not.
class TestParameterValidator : boost::noncopyable {
public:
    virtual ~TestParameterValidator() {}
    template <typename Specifier>
    int validate(const std::string& value, const Specifier& specifier, std::string& reason) const {
        return doValidate(value, specifier, reason);
    }

protected:
    virtual int doValidate(const std::string& value, const BoolParameterSpecifier& specifier,
                           std::string& reason) const = 0;
    virtual int doValidate(const std::string& value, const EnumParameterSpecifier& specifier,
                           std::string& reason) const = 0;
    virtual int doValidate(const std::string& value, const NumericParameterSpecifier& specifier,
                           std::string& reason) const = 0;
    virtual int doValidate(const std::string& value, const StringParameterSpecifier& specifier,
                           std::string& reason) const = 0;
};
