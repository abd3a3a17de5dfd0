// Makes the parameters of a test that runs: what the user gave, else the defaults, each found valid.
#pragma once

#include "model/TestParameterValidator.h"
#include "model/TestParameters.h"

/// Walks a template once. Errors are std::invalid_argument; user parameters that the template doesn't declare
/// are ignored. Validator and user parameters must outlive the visitor.
class SelectedTestGeneratingTestParametersVisitor : public TestParametersVisitor {
public:
    SelectedTestGeneratingTestParametersVisitor(const TestParameterValidator& validator,
                                                const TestParameters& userParameters)
        : validator(validator), userParameters(userParameters) {}
    /// Throws std::range_error in a second walk.
    void visitTestParameters(const TestParameters& parameters) override;
    /// The user may not give a parameter whose value the template fixes.
    void visitTestParameterValue(const std::string& nameSpace, const std::string& parameterName,
                                 const TestParameterValue& value) override;
    void visitBoolParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                     const BoolParameterSpecifier& specifier) override;
    void visitEnumParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                     const EnumParameterSpecifier& specifier) override;
    void visitNumericParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                        const NumericParameterSpecifier& specifier) override;
    void visitStringParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                       const StringParameterSpecifier& specifier) override;
    TestParameters getResult() const { return result; }

private:
    template <typename Specifier>
    void validateAndMergeParameter(const std::string& context, const std::string& nameSpace,
                                   const std::string& parameterName, const Specifier& specifier);

    bool visited = false;
    const TestParameterValidator& validator;
    const TestParameters& userParameters;
    TestParameters result;
};
