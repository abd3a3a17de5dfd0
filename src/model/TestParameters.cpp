/*
 * Stores parameters in one sorted map, keyed by namespace, blank and name, with the contents
 * behind shared pointers. New entries go through addParameter, which setParameterContent and the
 * copying both use, so its rules hold for the whole map. Copying is a walk: addCopiesOf sends a
 * cloning visitor through acceptVisitor, each content calls back the method for its own type, and
 * that method adds a copy to the target. The content classes' side of this exchange is defined
 * here as well.
 */
#include "model/TestParameters.h"

#include <boost/make_shared.hpp>

#include <stdexcept>

namespace {

// Must not occur in a namespace or name, or keys could not be split again. A blank sorts before
// the other printable characters, so all names of namespace "a" come before those of "a-b".
constexpr char SEPARATOR = ' ';

/// Adds copies of what it visits to a set.
class CloningTestParametersVisitor : public TestParametersVisitor {
public:
    // Keeps a reference, so the target must outlive the visitor. The target need not be empty.
    explicit CloningTestParametersVisitor(TestParameters& target) : target(target) {}
    void visitTestParameters(const TestParameters&) override {}
    void visitTestParameterValue(const std::string& nameSpace, const std::string& parameterName,
                                 const TestParameterValue& value) override {
        addCopy(nameSpace, parameterName, value);
    }
    void visitBoolParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                     const BoolParameterSpecifier& specifier) override {
        addCopy(nameSpace, parameterName, specifier);
    }
    void visitEnumParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                     const EnumParameterSpecifier& specifier) override {
        addCopy(nameSpace, parameterName, specifier);
    }
    void visitNumericParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                        const NumericParameterSpecifier& specifier) override {
        addCopy(nameSpace, parameterName, specifier);
    }
    void visitStringParameterSpecifier(const std::string& nameSpace, const std::string& parameterName,
                                       const StringParameterSpecifier& specifier) override {
        addCopy(nameSpace, parameterName, specifier);
    }

private:
    // The template keeps the concrete type, which make_shared needs to build a full copy; the base
    // class is abstract and can't be copied by itself. A name already in the target makes
    // addParameter throw.
    template <typename Content>
    void addCopy(const std::string& nameSpace, const std::string& parameterName, const Content& content) {
        target.addParameter(nameSpace, parameterName, boost::make_shared<Content>(content));
    }

    TestParameters& target;
};

}  // namespace

// This body is repeated in each content class because the type of *this selects the visit method's
// argument; in the base class it would be only a TestParameterContent.
void TestParameterValue::acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                                       TestParametersVisitor& visitor) const {
    visitor.visitTestParameterValue(nameSpace, parameterName, *this);
}

void BoolParameterSpecifier::acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                                           TestParametersVisitor& visitor) const {
    visitor.visitBoolParameterSpecifier(nameSpace, parameterName, *this);
}

void EnumParameterSpecifier::acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                                           TestParametersVisitor& visitor) const {
    visitor.visitEnumParameterSpecifier(nameSpace, parameterName, *this);
}

void NumericParameterSpecifier::acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                                              TestParametersVisitor& visitor) const {
    visitor.visitNumericParameterSpecifier(nameSpace, parameterName, *this);
}

void StringParameterSpecifier::acceptVisitor(const std::string& nameSpace, const std::string& parameterName,
                                             TestParametersVisitor& visitor) const {
    visitor.visitStringParameterSpecifier(nameSpace, parameterName, *this);
}

// A memberwise copy would share the content objects through their pointers. This one starts empty
// and clones each content, so no name can clash.
TestParameters::TestParameters(const TestParameters& other) {
    addCopiesOf(other);
}

TestParameters& TestParameters::operator=(const TestParameters& other) {
    if (this == &other) return *this;  // callers may hold the contents
    // The copy is finished before anything changes, so if copying throws, this set stays as it
    // was. After the swap the old map goes away with the local object.
    TestParameters copy(other);
    parameters.swap(copy.parameters);
    return *this;
}

// Given a set that isn't empty as its own source, this throws at the first parameter, which exists
// already.
void TestParameters::addCopiesOf(const TestParameters& other) {
    CloningTestParametersVisitor visitor(*this);
    other.acceptVisitor(visitor);
}

void TestParameters::addParameter(const std::string& nameSpace, const std::string& parameterName,
                                  boost::shared_ptr<TestParameterContent> parameterContent) {
    const std::string caller = "TestParameters::addParameter: ";
    // Only the name must have text. An empty namespace is allowed and gives a key that starts with
    // the blank.
    if (parameterName.empty()) throw std::invalid_argument(caller + "parameterName cannot be empty!");
    // With a blank inside, namespace "a b" and name "c" would give the key "a b c", which splits
    // into "a" and "b c".
    if (nameSpace.find(SEPARATOR) != std::string::npos)
        throw std::invalid_argument(caller + "nameSpace cannot contain spaces!");
    if (parameterName.find(SEPARATOR) != std::string::npos)
        throw std::invalid_argument(caller + "parameterName cannot contain spaces!");
    if (!parameterContent)
        throw std::invalid_argument(caller + "parameterContent must point to a real object!");
    // emplace never overwrites: for an existing key it returns false in second and the old content
    // stays.
    if (!parameters.emplace(makeKey(nameSpace, parameterName), parameterContent).second)
        throw std::invalid_argument(caller + "parameter with nameSpace '" + nameSpace +
                                    "' and parameterName '" + parameterName + "' already exists!");
}

void TestParameters::setParameterContent(const std::string& nameSpace, const std::string& parameterName,
                                         boost::shared_ptr<TestParameterContent> parameterContent) {
    // Checked before the erase, so a null pointer can't cost the caller the old content.
    if (!parameterContent)
        throw std::invalid_argument(
            "TestParameters::setParameterContent: parameterContent must point to a real object!");
    // Erasing a missing key does nothing, which covers the case of adding. A name that
    // addParameter refuses matches no stored key, so nothing is lost before it throws.
    parameters.erase(makeKey(nameSpace, parameterName));
    addParameter(nameSpace, parameterName, parameterContent);
}

TestParameters::ParameterState TestParameters::getParameterState(const std::string& nameSpace,
                                                                 const std::string& parameterName) const {
    // The names aren't checked here; malformed ones are simply not found and give DOES_NOT_EXIST.
    const auto found = parameters.find(makeKey(nameSpace, parameterName));
    if (found == parameters.end()) return DOES_NOT_EXIST;
    return dynamic_cast<const TestParameterValue*>(found->second.get()) ? ASSIGNED : UNASSIGNED;
}

std::string TestParameters::getParameterValue(const std::string& nameSpace,
                                              const std::string& parameterName) const {
    const auto found = parameters.find(makeKey(nameSpace, parameterName));
    // Null both for a missing parameter and for a specifier; the message below looks at the
    // iterator again to tell the two apart.
    const auto* value =
        found == parameters.end() ? nullptr : dynamic_cast<const TestParameterValue*>(found->second.get());
    if (!value)
        throw std::invalid_argument("TestParameters::getParameterValue: parameter with namespace '" +
                                    nameSpace + "' and name '" + parameterName +
                                    (found == parameters.end() ? "' does not exist!" : "' is not assigned!"));
    return value->getValue();
}

void TestParameters::acceptVisitor(TestParametersVisitor& visitor) const {
    // Called for an empty set too, so a visitor can rely on it to notice each new walk.
    visitor.visitTestParameters(*this);
    for (const auto& [key, content] : parameters) {
        // The parts are copies of the key's text. A visitor must not replace or remove the current
        // parameter in this set, since that would erase the entry on which the loop stands.
        const auto [nameSpace, parameterName] = splitKey(key);
        content->acceptVisitor(nameSpace, parameterName, visitor);
    }
}

// Joins without checking, so lookups with any text are possible; addParameter does the checks for
// stored keys.
std::string TestParameters::makeKey(const std::string& nameSpace, const std::string& parameterName) {
    return nameSpace + SEPARATOR + parameterName;
}

std::pair<std::string, std::string> TestParameters::splitKey(const std::string& key) {
    // Cuts at the first blank: "cpu load" has it at 3 and gives "cpu" and "load", while " load"
    // has it at 0 and gives an empty namespace.
    const std::size_t position = key.find(SEPARATOR);
    if (position == std::string::npos)
        throw std::invalid_argument("TestParameters::splitKey: the key is missing a SEPARATOR ('" +
                                    std::string(1, SEPARATOR) + "')!");
    return {key.substr(0, position), key.substr(position + 1)};
}
