// The templates of a catalog, in the order they were added, and the questions about them.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>
#include <vector>

#include "tc/TestTemplate.h"

class TestCatalogTemplateManager : boost::noncopyable {
public:
    virtual ~TestCatalogTemplateManager() {}
    virtual void addTestTemplate(const TestTemplate& testTemplate) { testTemplates.push_back(testTemplate); }
    virtual void addDeviceTemplate(const DeviceTemplate& deviceTemplate) {
        deviceTemplates.push_back(deviceTemplate);
    }
    virtual std::vector<TestTemplate> getAllTestTemplates() const { return testTemplates; }
    virtual std::vector<TestTemplate> findMatchingTestTemplates(const DiscoveredDevice& device) const;
    /// Throws std::invalid_argument for a parameter that is given twice.
    virtual TestParameters getCombinedDeviceTemplateParameters(const DiscoveredDevice& device,
                                                               const TestParameters& parameters) const;
    /// Throws std::invalid_argument when no test of that name matches the device.
    virtual TestTemplate createAvailableTestTemplate(const DiscoveredDevice& device,
                                                     const std::string& templateName) const;

private:
    std::vector<TestTemplate> testTemplates;
    std::vector<DeviceTemplate> deviceTemplates;
};
