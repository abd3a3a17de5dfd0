// Copies test parameters with every text passed through a function. Good for one walk.
#pragma once

#include <boost/function.hpp>

#include "model/TestParameters.h"

class ValueTransformingTestParametersVisitor : public TestParametersVisitor {
public:
    typedef boost::function<std::string(const std::string&)> Transform;

    explicit ValueTransformingTestParametersVisitor(const Transform& transform) : transform(transform) {}
    /// Throws std::range_error in a second walk.
    void visitTestParameters(const TestParameters& parameters) override;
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
    Transform transform;
    bool visited = false;
    TestParameters result;
};
