/*
 * Turns a template of parameters into a set in which each parameter has a value.
 * TestParameters::acceptVisitor drives it: a fixed value is copied, while a specifier goes to
 * validateAndMergeParameter, which chooses a value, has the validator judge it and stores it in
 * the result. The specifier methods differ only in the error context that they prepare. The first
 * error leaves the walk by exception with the result partly filled, so read the result only after
 * acceptVisitor has returned.
 */
#include "model/SelectedTestGeneratingTestParametersVisitor.h"

#include <boost/algorithm/string/join.hpp>
#include <boost/make_shared.hpp>

#include <stdexcept>

#include "foundation/Lasting.h"

namespace {

const auto& CLASS_NAME = *lasting(std::string("SelectedTestGeneratingTestParametersVisitor::"));

/// `details` stands between the default value and the end.
std::string makeContext(const std::string& operation, const std::string& kind, const std::string& nameSpace,
                        const std::string& parameterName, const TestParameterSpecifier& specifier,
                        const std::string& details = "") {
    // Built on each visit to a specifier, before anything has failed. It ends in a colon and a
    // blank so that the reason can follow directly.
    return CLASS_NAME + operation + ": While visiting " + kind + " parameter specifier (nameSpace='" +
           nameSpace + "'; parameterName='" + parameterName + "'; defaultValue='" +
           specifier.getDefaultValue() + "'" + details + "): ";
}

}  // namespace

// A template because the validator picks its doValidate overload by the concrete specifier type; a
// reference to the base class would match none of them.
template <typename Specifier>
void SelectedTestGeneratingTestParametersVisitor::validateAndMergeParameter(const std::string& context,
                                                                            const std::string& nameSpace,
                                                                            const std::string& parameterName,
                                                                            const Specifier& specifier) {
    const auto state = userParameters.getParameterState(nameSpace, parameterName);
    // The user's set may itself hold specifiers. Such an entry offers no value, and it is refused
    // instead of being replaced by the default.
    if (state == TestParameters::UNASSIGNED)
        throw std::invalid_argument(
            context +
            "The associated user parameter should either not exist or be assigned an actual value, but is "
            "found to be a parameter specifier (unassigned).");
    // Only a missing parameter gets the default. If the default is "5" and the user gave an empty
    // text, the empty text is what gets validated.
    const std::string value = state == TestParameters::ASSIGNED
                                  ? userParameters.getParameterValue(nameSpace, parameterName)
                                  : specifier.getDefaultValue();
    std::string reason;
    // The default is checked just like a user's value, so a template with an invalid default fails
    // when the user leaves that parameter out.
    if (validator.validate(value, specifier, reason) != 0)
        throw std::invalid_argument(context + "The associated user parameter value of '" + value + "'" +
                                    (value.empty() ? " (empty string)" : "") + " is invalid: " + reason);
    // The specifier ends here: the result gets a plain value under the same namespace and name, so
    // its state there is ASSIGNED.
    result.addParameter(nameSpace, parameterName, boost::make_shared<TestParameterValue>(value));
}

void SelectedTestGeneratingTestParametersVisitor::visitTestParameters(const TestParameters&) {
    if (visited)
        throw std::range_error(CLASS_NAME +
                               "visitTestParameters called more than once on the same visitor instance");
    // Set before any parameter is visited, so a walk that fails uses up the instance too. A second
    // walk would meet the parameters that the first one left in the result.
    visited = true;
}

void SelectedTestGeneratingTestParametersVisitor::visitTestParameterValue(const std::string& nameSpace,
                                                                          const std::string& parameterName,
                                                                          const TestParameterValue& value) {
    const auto state = userParameters.getParameterState(nameSpace, parameterName);
    // Any entry of the user is refused here, even one with the same value as the template or one
    // that is unassigned.
    if (state != TestParameters::DOES_NOT_EXIST)
        throw std::invalid_argument(
            CLASS_NAME + "visitTestParameterValue: While visiting a fixed parameter (nameSpace='" +
            nameSpace + "'; parameterName='" + parameterName + "'; value='" + value.getValue() +
            "'): the parameter is also found in the user parameters (" +
            (state == TestParameters::ASSIGNED
                 ? "assigned, with value='" + userParameters.getParameterValue(nameSpace, parameterName) + "'"
                 : "unassigned") +
            ")");
    // A new object, so the result shares no content with the template.
    result.addParameter(nameSpace, parameterName, boost::make_shared<TestParameterValue>(value));
}

void SelectedTestGeneratingTestParametersVisitor::visitBoolParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName, const BoolParameterSpecifier& specifier) {
    validateAndMergeParameter(
        makeContext("visitBoolParameterSpecifier", "a boolean", nameSpace, parameterName, specifier),
        nameSpace, parameterName, specifier);
}

void SelectedTestGeneratingTestParametersVisitor::visitEnumParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName, const EnumParameterSpecifier& specifier) {
    // The joining text closes one quote and opens the next, and the outer quotes come from the
    // context below: High and Low give possible values='High', 'Low'. The values come from a
    // std::set and so appear sorted.
    const std::string values = boost::algorithm::join(specifier.getPossibleValues(), "', '");
    validateAndMergeParameter(makeContext("visitEnumParameterSpecifier", "an enumeration", nameSpace,
                                          parameterName, specifier, "; possible values='" + values + "'"),
                              nameSpace, parameterName, specifier);
}

void SelectedTestGeneratingTestParametersVisitor::visitNumericParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName,
    const NumericParameterSpecifier& specifier) {
    // The limits appear as the texts they are; nothing is parsed here.
    const std::string range =
        "; minValue='" + specifier.getMinValue() + "'; maxValue='" + specifier.getMaxValue() + "'";
    validateAndMergeParameter(makeContext("visitNumericParameterSpecifier", "a numeric", nameSpace,
                                          parameterName, specifier, range),
                              nameSpace, parameterName, specifier);
}

void SelectedTestGeneratingTestParametersVisitor::visitStringParameterSpecifier(
    const std::string& nameSpace, const std::string& parameterName,
    const StringParameterSpecifier& specifier) {
    validateAndMergeParameter(
        makeContext("visitStringParameterSpecifier", "a string", nameSpace, parameterName, specifier),
        nameSpace, parameterName, specifier);
}
