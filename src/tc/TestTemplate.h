// What a test catalog holds: tests, where they apply, how they are shown and which parameters they take.
#pragma once

#include <boost/shared_ptr.hpp>

#include <string>

#include "model/DeviceAssociator.h"
#include "model/TestParameters.h"

struct TestProperties {
    bool destructive = false;
    bool interactive = false;
    bool requiresMedia = false;
    bool requiresEquipment = false;
    bool requiresWindow = false;
    bool localOnly = false;
    bool singleThread = false;
    bool romTest = false;
    bool quick = false;
    bool complete = true;
    bool fieldTest = false;
};

/// A text among the parameters is "=" and a literal, or "$" and the name of a property of the tested device.
class TestTemplate {
public:
    TestTemplate(const std::string& templateName, const DeviceAssociator& deviceAssociator,
                 const TestProperties& testProperties, const TestParameters& testParameters)
        : templateName(templateName),
          deviceAssociator(deviceAssociator),
          testProperties(testProperties),
          testParameters(testParameters) {}

    std::string getTemplateName() const { return templateName; }
    DeviceAssociator getDeviceAssociator() const { return deviceAssociator; }
    const TestProperties& getTestProperties() const { return testProperties; }
    TestParameters getTestParameters() const { return testParameters; }
    void addTestParameter(const std::string& nameSpace, const std::string& parameterName,
                          const boost::shared_ptr<TestParameterContent>& content) {
        testParameters.addParameter(nameSpace, parameterName, content);
    }
    bool matchesDevice(const DiscoveredDevice& device) const {
        return deviceAssociator.matchesDevice(device);
    }
    /// Compares the names alone.
    bool operator==(const TestTemplate& other) const { return templateName == other.templateName; }

private:
    std::string templateName;
    DeviceAssociator deviceAssociator;
    TestProperties testProperties;
    TestParameters testParameters;
};

/// Parameters that every test takes on the devices it matches.
class DeviceTemplate {
public:
    DeviceTemplate(const TestParameters& testParameters, const DeviceAssociator& deviceAssociator)
        : testParameters(testParameters), deviceAssociator(deviceAssociator) {}
    virtual ~DeviceTemplate() {}

    TestParameters getTestParameters() const { return testParameters; }
    bool matchesDevice(const DiscoveredDevice& device) const {
        return deviceAssociator.matchesDevice(device);
    }

private:
    TestParameters testParameters;
    DeviceAssociator deviceAssociator;
};
