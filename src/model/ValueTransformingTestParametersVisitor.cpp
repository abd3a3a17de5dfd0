/*
 * Rebuilds a set of parameters with each value, default, possible value and limit passed through
 * transform, while namespaces, names and kinds stay the same. TestParameters::acceptVisitor drives
 * the walk, and each visit method adds a new object to the result, so the source isn't changed. If
 * transform throws, the walk ends there and the result holds only the earlier parameters.
 */
#include "model/ValueTransformingTestParametersVisitor.h"

#include <boost/make_shared.hpp>

#include <stdexcept>

void ValueTransformingTestParametersVisitor::visitTestParameters(const TestParameters&) {
    if (visited)
        throw std::range_error(
            "ValueTransformingTestParametersVisitor::visitTestParameters called more than once on the same "
            "visitor instance");
    // The result collects over the life of the instance, so a second walk would add to what the
    // first one left.
    visited = true;
}

void ValueTransformingTestParametersVisitor::visitTestParameterValue(const std::string& nameSpace,
                                                                     const std::string& parameterName,
                                                                     const TestParameterValue& value) {
    result.addParameter(nameSpace, parameterName,
                        boost::make_shared<TestParameterValue>(transform(value.getValue())));
}

void ValueTransformingTestParametersVisitor::visitBoolParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName, const BoolParameterSpecifier& specifier) {
    result.addParameter(nameSpace, parameterName,
                        boost::make_shared<BoolParameterSpecifier>(transform(specifier.getDefaultValue())));
}

void ValueTransformingTestParametersVisitor::visitEnumParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName, const EnumParameterSpecifier& specifier) {
    // The constructor puts the transformed default among the possible values.
    const auto transformed =
        boost::make_shared<EnumParameterSpecifier>(transform(specifier.getDefaultValue()));
    // The default is among these values and is transformed again; the set absorbs it if the text
    // comes out the same. Values that become equal merge: if "a" and "b" both turn into "x", one
    // remains.
    for (const std::string& value : specifier.getPossibleValues())
        transformed->addPossibleValue(transform(value));
    result.addParameter(nameSpace, parameterName, transformed);
}

void ValueTransformingTestParametersVisitor::visitNumericParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName,
    const NumericParameterSpecifier& specifier) {
    // Separate statements fix the order of the three transform calls; as arguments of one call
    // they could run in any order.
    const std::string defaultValue = transform(specifier.getDefaultValue());
    const std::string minValue = transform(specifier.getMinValue());
    const std::string maxValue = transform(specifier.getMaxValue());
    result.addParameter(nameSpace, parameterName,
                        boost::make_shared<NumericParameterSpecifier>(defaultValue, minValue, maxValue));
}

void ValueTransformingTestParametersVisitor::visitStringParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName,
    const StringParameterSpecifier& specifier) {
    // Only the default is transformed, as this kind holds no other text.
    result.addParameter(nameSpace, parameterName,
                        boost::make_shared<StringParameterSpecifier>(transform(specifier.getDefaultValue())));
}
