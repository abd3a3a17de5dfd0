// The parameters of a test: each has a namespace, a name and a content, either a value or what it may become.
#pragma once

#include <boost/shared_ptr.hpp>

#include <map>
#include <set>
#include <string>
#include <utility>

#include "model/TestParameterContents.h"

/// Names and namespaces are case-sensitive and hold no blank. Copies are deep.
class TestParameters {
public:
    enum ParameterState { DOES_NOT_EXIST = 0, UNASSIGNED = 1, ASSIGNED = 2 };

    TestParameters() = default;
    TestParameters(const TestParameters& other);
    TestParameters& operator=(const TestParameters& other);
    virtual ~TestParameters() {}

    /// Throws std::invalid_argument for a parameter that exists already.
    void addParameter(const std::string& nameSpace, const std::string& parameterName,
                      boost::shared_ptr<TestParameterContent> parameterContent);
    /// Throws std::invalid_argument for a parameter that exists already; those before it stay.
    void addCopiesOf(const TestParameters& other);
    /// Adds or replaces.
    void setParameterContent(const std::string& nameSpace, const std::string& parameterName,
                             boost::shared_ptr<TestParameterContent> parameterContent);
    ParameterState getParameterState(const std::string& nameSpace, const std::string& parameterName) const;
    /// Throws std::invalid_argument unless the parameter has a value.
    std::string getParameterValue(const std::string& nameSpace, const std::string& parameterName) const;
    /// In the order of namespaces, then names.
    void acceptVisitor(TestParametersVisitor& visitor) const;

    static std::string makeKey(const std::string& nameSpace, const std::string& parameterName);
    static std::pair<std::string, std::string> splitKey(const std::string& key);

private:
    std::map<std::string, boost::shared_ptr<TestParameterContent>> parameters;
};
