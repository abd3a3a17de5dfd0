// Writes what a walk over test parameters reports, one line a parameter.
#pragma once

#include <sstream>
#include <string>

#include "model/TestParameters.h"

class TestParametersRecorder : public TestParametersVisitor {
public:
    static std::string describe(const TestParameters& parameters) {
        TestParametersRecorder recorder;
        parameters.acceptVisitor(recorder);
        return recorder.text.str();
    }

    void visitTestParameters(const TestParameters&) override {}
    void visitTestParameterValue(const std::string& nameSpace, const std::string& parameterName,
                                 const TestParameterValue& value) override {
        text << nameSpace << "." << parameterName << "=" << value.getValue() << "\n";
    }
    void visitBoolParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                     const BoolParameterSpecifier& specifier) override {
        text << nameSpace << "." << parameterName << " bool " << specifier.getDefaultValue() << "\n";
    }
    void visitEnumParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                     const EnumParameterSpecifier& specifier) override {
        text << nameSpace << "." << parameterName << " enum " << specifier.getDefaultValue() << " of";
        for (const std::string& value : specifier.getPossibleValues()) text << " " << value;
        text << "\n";
    }
    void visitNumericParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                        const NumericParameterSpecifier& specifier) override {
        text << nameSpace << "." << parameterName << " number " << specifier.getDefaultValue() << " in "
             << specifier.getMinValue() << ".." << specifier.getMaxValue() << "\n";
    }
    void visitStringParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                       const StringParameterSpecifier& specifier) override {
        text << nameSpace << "." << parameterName << " string " << specifier.getDefaultValue() << "\n";
    }

private:
    std::ostringstream text;
};
