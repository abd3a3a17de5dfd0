/*
 * Checks the container that files test parameters under a namespace and a name, each holding
 * either a fixed value or a specifier that still awaits one. Most tests compare the whole
 * container with a text from TestParametersRecorder::describe(), which has one line for each
 * parameter, so an entry too many or in the wrong place shows up as well. The tests cover the
 * order of a walk, copying, states and refused calls.
 */
#include "model/TestParameters.h"

#include <gtest/gtest.h>

#include "support/MessageOf.h"
#include "support/TestParametersRecorder.h"

namespace {

boost::shared_ptr<TestParameterValue> value(const std::string& text) {
    return boost::make_shared<TestParameterValue>(text);
}

TestParameters makeOneOfEachKind() {
    TestParameters parameters;
    // The default "b" is a possible value from the start, so adding it again changes nothing. The
    // choices are listed in sorted order, as "a b".
    const auto choice = boost::make_shared<EnumParameterSpecifier>("b");
    choice->addPossibleValue("a");
    choice->addPossibleValue("b");
    // Added out of order, so that the order of the walk must come from the container.
    parameters.addParameter("AB", "x", value("1"));
    parameters.addParameter("A", "enum", choice);
    parameters.addParameter("A", "bool", boost::make_shared<BoolParameterSpecifier>("0"));
    parameters.addParameter("A", "Number", boost::make_shared<NumericParameterSpecifier>("5", "1", "9"));
    parameters.addParameter("A", "text", boost::make_shared<StringParameterSpecifier>("t"));
    parameters.addParameter("", "x", value("2"));
    return parameters;
}

// Sorted by namespace and then by name, with the empty namespace first. Capitals sort before small
// letters, which puts "Number" ahead of "bool".
const char ONE_OF_EACH_KIND[] =
    ".x=2\nA.Number number 5 in 1..9\nA.bool bool 0\nA.enum enum b of a b\nA.text string t\nAB.x=1\n";

TEST(TestParametersTest, AWalkReportsEachKindInOrder) {
    EXPECT_EQ(TestParametersRecorder::describe(makeOneOfEachKind()), ONE_OF_EACH_KIND);
}

TEST(TestParametersTest, CopiesShareNothing) {
    TestParameters source;
    // The test keeps its own pointer to the content that the source holds. Changing it after
    // copying would show up in a copy that held the same object.
    const auto choice = boost::make_shared<EnumParameterSpecifier>("b");
    source.addParameter("A", "enum", choice);
    TestParameters copy(source);
    TestParameters assigned;
    // Must be gone after the assignment, which replaces the contents instead of adding to them.
    assigned.addParameter("A", "old", value("1"));
    assigned = source;
    choice->addPossibleValue("c");
    source.addParameter("A", "new", value("1"));
    EXPECT_EQ(TestParametersRecorder::describe(copy), "A.enum enum b of b\n");
    EXPECT_EQ(TestParametersRecorder::describe(assigned), "A.enum enum b of b\n");
}

TEST(TestParametersTest, AssignedToItselfItKeepsItsContents) {
    TestParameters parameters;
    const auto choice = boost::make_shared<EnumParameterSpecifier>("b");
    parameters.addParameter("A", "enum", choice);
    const TestParameters& same = parameters;
    parameters = same;
    // The new choice still shows, so assigning the container to itself kept the very same object,
    // neither clearing nor cloning it.
    choice->addPossibleValue("c");
    EXPECT_EQ(TestParametersRecorder::describe(parameters), "A.enum enum b of b c\n");
}

TEST(TestParametersTest, StatesAndValues) {
    TestParameters parameters = makeOneOfEachKind();
    EXPECT_EQ(parameters.getParameterState("AB", "x"), TestParameters::ASSIGNED);
    // A specifier counts as unassigned even though it has a default.
    EXPECT_EQ(parameters.getParameterState("A", "bool"), TestParameters::UNASSIGNED);
    EXPECT_EQ(parameters.getParameterState("A", "x"), TestParameters::DOES_NOT_EXIST);
    // Replaces the specifier by a value; the next call creates an entry that did not exist. The
    // two values read back as "1" and "2", joined to "12".
    parameters.setParameterContent("A", "bool", value("1"));
    parameters.setParameterContent("A", "new", value("2"));
    EXPECT_EQ(parameters.getParameterValue("A", "bool") + parameters.getParameterValue("A", "new"), "12");
}

TEST(TestParametersTest, RefusesWhatItCannotFileOrFind) {
    TestParameters parameters = makeOneOfEachKind();
    const boost::shared_ptr<TestParameterContent> none;
    // Several calls are wrong in more than one way, which fixes the order of the checks: empty
    // name, spaces in the namespace, spaces in the name, null content, and last the duplicate. All
    // cases work on the same container.
    const std::pair<const char*, boost::function<void()>> cases[] = {
        {"TestParameters::addParameter: parameterName cannot be empty!",
         [&] { parameters.addParameter("a b", "", value("")); }},
        {"TestParameters::addParameter: nameSpace cannot contain spaces!",
         [&] { parameters.addParameter("a b", "c d", value("")); }},
        {"TestParameters::addParameter: parameterName cannot contain spaces!",
         [&] { parameters.addParameter("a", "c d", none); }},
        {"TestParameters::addParameter: parameterContent must point to a real object!",
         [&] { parameters.addParameter("AB", "x", none); }},
        {"TestParameters::addParameter: parameter with nameSpace 'AB' and parameterName 'x' already exists!",
         [&] { parameters.addParameter("AB", "x", value("")); }},
        {"TestParameters::setParameterContent: parameterContent must point to a real object!",
         [&] { parameters.setParameterContent("AB", "x", none); }},
        {"TestParameters::getParameterValue: parameter with namespace 'A' and name 'x' does not exist!",
         [&] { parameters.getParameterValue("A", "x"); }},
        {"TestParameters::getParameterValue: parameter with namespace 'A' and name 'bool' is not assigned!",
         [&] { parameters.getParameterValue("A", "bool"); }},
    };
    for (const auto& [text, operation] : cases) EXPECT_EQ(messageOf<std::invalid_argument>(operation), text);
    // None of the refused calls may have left a trace.
    EXPECT_EQ(TestParametersRecorder::describe(parameters), ONE_OF_EACH_KIND);
}

}  // namespace
