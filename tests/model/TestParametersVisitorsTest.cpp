/*
 * Checks two visitors that walk one set of parameters and build another. The first passes each
 * text through a function and keeps the kind of each parameter; the second turns each specifier
 * into a fixed value, the user's if there is one and else the default, once a validator accepts
 * it. The result gathers inside the visitor and is fetched with getResult() after acceptVisitor().
 * A visitor serves for one walk, and a second one throws.
 */
#include <gtest/gtest.h>

#include "model/SelectedTestGeneratingTestParametersVisitor.h"
#include "model/ValueTransformingTestParametersVisitor.h"
#include "support/MessageOf.h"
#include "support/TestParametersRecorder.h"

namespace {

// Stores a copy under the namespace "N", so one local object can be filed in several containers.
// The template keeps the exact type of the content, which decides the visit method that is called.
template <typename Content>
void add(TestParameters& parameters, const std::string& name, const Content& content) {
    parameters.addParameter("N", name, boost::make_shared<Content>(content));
}

/// Refuses "bad" and the empty text.
class Validator : public TestParameterValidator {
    // Returns 0 for an accepted value and leaves the reason untouched. Any other result means
    // refusal; the expected messages show the reason but not the number 7.
    static int check(const std::string& value, std::string& reason) {
        if (!value.empty() && value != "bad") return 0;
        reason = "why";
        return 7;
    }
    int doValidate(const std::string& value, const BoolParameterSpecifier&,
                   std::string& reason) const override {
        return check(value, reason);
    }
    int doValidate(const std::string& value, const EnumParameterSpecifier&,
                   std::string& reason) const override {
        return check(value, reason);
    }
    int doValidate(const std::string& value, const NumericParameterSpecifier&,
                   std::string& reason) const override {
        return check(value, reason);
    }
    int doValidate(const std::string& value, const StringParameterSpecifier&,
                   std::string& reason) const override {
        return check(value, reason);
    }
};

TEST(ValueTransformingTestParametersVisitorTest, TransformsEveryText) {
    TestParameters source;
    EnumParameterSpecifier choice("a");
    choice.addPossibleValue("b");
    add(source, "bool", BoolParameterSpecifier("0"));
    add(source, "enum", choice);
    add(source, "number", NumericParameterSpecifier("2", "1", "3"));
    add(source, "string", StringParameterSpecifier("s"));
    add(source, "value", TestParameterValue(""));
    // The plus sign converts the lambda to a plain function pointer.
    ValueTransformingTestParametersVisitor visitor(+[](const std::string& text) { return text + "x"; });
    source.acceptVisitor(visitor);
    // The failed second walk leaves the first result as it was: the texts below end in one "x",
    // not two.
    EXPECT_THROW(source.acceptVisitor(visitor), std::range_error);
    // Limits and choices are transformed as well as defaults, and nothing checks that a number is
    // still one: 2 in 1..3 becomes 2x in 1x..3x. The empty fixed value becomes "x".
    EXPECT_EQ(TestParametersRecorder::describe(visitor.getResult()),
              "N.bool bool 0x\nN.enum enum ax of ax bx\nN.number number 2x in 1x..3x\nN.string string sx\n"
              "N.value=x\n");
}

TEST(SelectedTestGeneratingTestParametersVisitorTest, TheUsersValueWinsOverTheDefault) {
    TestParameters source;
    add(source, "bool", BoolParameterSpecifier("0"));
    add(source, "enum", EnumParameterSpecifier("a"));
    add(source, "fixed", TestParameterValue("f"));
    add(source, "number", NumericParameterSpecifier("2", "1", "3"));
    add(source, "string", StringParameterSpecifier("s"));
    TestParameters user;
    add(user, "number", TestParameterValue("3"));
    // Names are case-sensitive, so this entry matches nothing. It is ignored without an error, and
    // "string" keeps its default "s".
    add(user, "String", TestParameterValue("other case"));
    const Validator validator;
    SelectedTestGeneratingTestParametersVisitor visitor(validator, user);
    source.acceptVisitor(visitor);
    EXPECT_THROW(source.acceptVisitor(visitor), std::range_error);
    // Each specifier has become a plain value. The user's 3 replaces the default 2, and the
    // parameter that was fixed already passes through unchanged.
    EXPECT_EQ(TestParametersRecorder::describe(visitor.getResult()),
              "N.bool=0\nN.enum=a\nN.fixed=f\nN.number=3\nN.string=s\n");
}

TEST(SelectedTestGeneratingTestParametersVisitorTest, TellsWhyAParameterIsRefused) {
    EnumParameterSpecifier choice("b");
    choice.addPossibleValue("a");
    // Five variants of the same parameter "N.p", paired below as source and user parameters.
    TestParameters declared, value, empty, fixed, badDefault;
    add(declared, "p", choice);
    add(value, "p", TestParameterValue("bad"));
    add(empty, "p", TestParameterValue(""));
    add(fixed, "p", TestParameterValue("f"));
    add(badDefault, "p", NumericParameterSpecifier("bad", "1", "2"));
    const std::string enumContext =
        "SelectedTestGeneratingTestParametersVisitor::visitEnumParameterSpecifier: While visiting an "
        "enumeration parameter specifier (nameSpace='N'; parameterName='p'; defaultValue='b'; possible "
        "values='a', 'b'): The associated user parameter ";
    const std::string fixedContext =
        "SelectedTestGeneratingTestParametersVisitor::visitTestParameterValue: While visiting a fixed "
        "parameter (nameSpace='N'; parameterName='p'; value='f'): the parameter is also found in the user "
        "parameters (";
    struct Case {
        // These refer to the containers above. The temporary TestParameters() in one row is bound
        // by brace initialisation of an aggregate, which keeps it alive as long as the array.
        const TestParameters& source;
        const TestParameters& user;
        std::string message;
    };
    // A user parameter must hold a value, so passing the declared specifier as its own user
    // parameter is refused. Without a user parameter the default goes through the same validation
    // and is reported in the same words. A fixed parameter tolerates no user parameter of its
    // name, whether assigned or not.
    const Case cases[] = {
        {declared, value, enumContext + "value of 'bad' is invalid: why"},
        {declared, empty, enumContext + "value of '' (empty string) is invalid: why"},
        {declared, declared,
         enumContext +
             "should either not exist or be assigned an actual value, but is found to be a parameter "
             "specifier (unassigned)."},
        {badDefault, TestParameters(),
         "SelectedTestGeneratingTestParametersVisitor::visitNumericParameterSpecifier: While visiting a "
         "numeric parameter specifier (nameSpace='N'; parameterName='p'; defaultValue='bad'; minValue='1'; "
         "maxValue='2'): The associated user parameter value of 'bad' is invalid: why"},
        {fixed, value, fixedContext + "assigned, with value='bad')"},
        {fixed, declared, fixedContext + "unassigned)"},
    };
    const Validator validator;
    for (const Case& row : cases) {
        // Each row needs its own visitor, because the user parameters are given at construction.
        SelectedTestGeneratingTestParametersVisitor visitor(validator, row.user);
        EXPECT_EQ(messageOf<std::invalid_argument>([&] { row.source.acceptVisitor(visitor); }), row.message);
    }
}

}  // namespace
