// What a test parameter can hold, and the visitor that tells the kinds apart. All data are text.
#pragma once

#include <boost/noncopyable.hpp>

#include <set>
#include <string>

// Models the content of a parameter as a small class hierarchy that a visitor can tell apart
// without casts. A caller hands a visitor to acceptVisitor, and the concrete class calls the visit
// method for its own type with itself as argument. Contents don't know their namespace and name,
// so these travel along as arguments. No class here checks its texts; that is left to a
// TestParameterValidator. The forward declarations are needed because contents and visitors refer
// to each other.
class TestParameters;
class TestParametersVisitor;

class TestParameterContent {
public:
    // Virtual because contents are held and destroyed through pointers to this base. It also makes
    // the type polymorphic, which the dynamic_cast in TestParameters relies on.
    virtual ~TestParameterContent() {}
    virtual void acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                               TestParametersVisitor& visitor) const = 0;
};

// The one kind that TestParameters reports as ASSIGNED; any other content counts as UNASSIGNED. It
// has no setter: to change a parameter, replace its content in the set.
class TestParameterValue : public TestParameterContent {
public:
    explicit TestParameterValue(const std::string& value) : value(value) {}
    void acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                       TestParametersVisitor& visitor) const override;
    std::string getValue() const { return value; }

private:
    std::string value;
};

/// Declares a parameter that a test accepts.
class TestParameterSpecifier : public TestParameterContent {
public:
    // Lets code that knows only the base class, such as the building of error contexts, read the
    // default of any kind.
    virtual std::string getDefaultValue() const = 0;
};

// The default is kept as given, so it need not be a boolean word at this point.
class BoolParameterSpecifier : public TestParameterSpecifier {
public:
    explicit BoolParameterSpecifier(const std::string& defaultValue) : defaultValue(defaultValue) {}
    void acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                       TestParametersVisitor& visitor) const override;
    std::string getDefaultValue() const override { return defaultValue; }

private:
    std::string defaultValue;
};

/// The default is always one of the possible values.
class EnumParameterSpecifier : public TestParameterSpecifier {
public:
    explicit EnumParameterSpecifier(const std::string& defaultValue)
        : defaultValue(defaultValue), possibleValues({defaultValue}) {}
    void acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                       TestParametersVisitor& visitor) const override;
    std::string getDefaultValue() const override { return defaultValue; }
    // Returns a copy, so a caller's changes to it don't reach the specifier.
    std::set<std::string> getPossibleValues() const { return possibleValues; }
    // Adding a value twice, or adding the default again, changes nothing: default "Low" with
    // "High" and "Low" added leaves two values.
    void addPossibleValue(const std::string& value) { possibleValues.insert(value); }

private:
    std::string defaultValue;
    std::set<std::string> possibleValues;
};

class NumericParameterSpecifier : public TestParameterSpecifier {
public:
    // All three arguments are strings, so the compiler won't notice a wrong order: default first,
    // then minimum, then maximum. Nothing checks that the default lies between the limits.
    NumericParameterSpecifier(const std::string& defaultValue, const std::string& minValue,
                              const std::string& maxValue)
        : defaultValue(defaultValue), minValue(minValue), maxValue(maxValue) {}
    void acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                       TestParametersVisitor& visitor) const override;
    std::string getDefaultValue() const override { return defaultValue; }
    std::string getMinValue() const { return minValue; }
    std::string getMaxValue() const { return maxValue; }

private:
    std::string defaultValue;
    std::string minValue;
    std::string maxValue;
};

// Carries no limits beside the default, so a validator gets nothing else to compare a value with.
class StringParameterSpecifier : public TestParameterSpecifier {
public:
    explicit StringParameterSpecifier(const std::string& defaultValue) : defaultValue(defaultValue) {}
    void acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                       TestParametersVisitor& visitor) const override;
    std::string getDefaultValue() const override { return defaultValue; }

private:
    std::string defaultValue;
};

/// visitTestParameters comes first and once; then one call for each parameter.
class TestParametersVisitor : boost::noncopyable {
public:
    virtual ~TestParametersVisitor() {}
    virtual void visitTestParameters(const TestParameters& parameters) = 0;
    // The content is passed by reference and belongs to the set being walked, so a visitor that
    // wants to keep it must copy it. A new kind of content needs its own pure method here, and
    // then each concrete visitor must implement it.
    virtual void visitTestParameterValue(const std::string& nameSpace, const std::string& parameterName,
                                         const TestParameterValue& value) = 0;
    virtual void visitBoolParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                             const BoolParameterSpecifier& specifier) = 0;
    virtual void visitEnumParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                             const EnumParameterSpecifier& specifier) = 0;
    virtual void visitNumericParameterSpecifier(const std::string& nameSpace,
                                                const std::string& parameterName,
                                                const NumericParameterSpecifier& specifier) = 0;
    virtual void visitStringParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                               const StringParameterSpecifier& specifier) = 0;
};
