// Writes a test that is available on a device, with the parameters that the user may set.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "model/TestParameters.h"
#include "tc/TestTemplate.h"
#include "xml/XML_Element.h"

class TestDescriptorManager;
class TestParameterDescriptorManager;

class TestXMLifier : boost::noncopyable {
public:
    virtual ~TestXMLifier() {}
    /// Returns the new element.
    virtual XML_ElementPtr addAvailableTestToDevice(const std::string& templateName,
                                                    const TestProperties& properties,
                                                    const TestParameters& parameters,
                                                    XML_ElementPtr deviceElement) const = 0;
};

class CorvaneTC_TestXMLifier : public TestXMLifier {
public:
    CorvaneTC_TestXMLifier(const TestDescriptorManager& testDescriptors,
                           const TestParameterDescriptorManager& parameterDescriptors)
        : testDescriptors(testDescriptors), parameterDescriptors(parameterDescriptors) {}
    XML_ElementPtr addAvailableTestToDevice(const std::string& templateName, const TestProperties& properties,
                                            const TestParameters& parameters,
                                            XML_ElementPtr deviceElement) const override;

private:
    const TestDescriptorManager& testDescriptors;
    const TestParameterDescriptorManager& parameterDescriptors;
};
