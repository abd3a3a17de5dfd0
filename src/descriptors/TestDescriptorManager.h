// The captions of tests, and of test parameters, as replies show them.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "descriptors/DescriptorManagerHelper.h"

class TestDescriptorManager : boost::noncopyable {
public:
    virtual ~TestDescriptorManager() {}
    /// The test's name when it has no caption.
    virtual std::string getFriendlyName(const std::string& testName) const = 0;
    virtual std::string getDescription(const std::string& testName) const = 0;
};

class TestParameterDescriptorManager : boost::noncopyable {
public:
    virtual ~TestParameterDescriptorManager() {}
    /// The parameter's name when it has no caption.
    virtual std::string getFriendlyName(const std::string& parameterName) const = 0;
    virtual std::string getDescription(const std::string& parameterName) const = 0;
};

/// Registers its captions in the helper when it is made and asks the helper from then on.
template <typename Interface>
class RegisteredDescriptorManager : public Interface {
public:
    explicit RegisteredDescriptorManager(DescriptorManagerHelper& helper);
    std::string getFriendlyName(const std::string& name) const override {
        return helper.getFriendlyName(name);
    }
    std::string getDescription(const std::string& name) const override { return helper.getDescription(name); }

private:
    DescriptorManagerHelper& helper;
};

typedef RegisteredDescriptorManager<TestDescriptorManager> TestDescriptorManagerImpl;
typedef RegisteredDescriptorManager<TestParameterDescriptorManager> TestParameterDescriptorManagerImpl;
