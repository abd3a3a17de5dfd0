// The nine processor tests: on which devices they are offered, and with which parameters.
#pragma once

#include "tc/TestCatalog.h"
#include "tc/TestCatalogTemplateManager.h"

namespace cpu {

class CPU_TestCatalog : public TestCatalog {
public:
    CPU_TestCatalog();
    std::vector<TestTemplate> getMatchingTemplates(const DiscoveredDevice& device) const override {
        return manager.findMatchingTestTemplates(device);
    }
    std::vector<TestTemplate> getAllTemplates() const override { return manager.getAllTestTemplates(); }
    TestTemplate getTemplate(const DiscoveredDevice& device, const std::string& templateName) const override {
        return manager.createAvailableTestTemplate(device, templateName);
    }
    TestParameters getDeviceParameters(const DiscoveredDevice& device) const override {
        return manager.getCombinedDeviceTemplateParameters(device, TestParameters());
    }

private:
    void addDeviceTemplates();
    void addProcessorPackageTests();
    void addProcessorSubsystemTests();
    /// Every test can be retried: adds the parameters for it unless the template has its own.
    void addTestTemplate(TestTemplate testTemplate);

    const DeviceAssociator package;
    const DeviceAssociator packageWithPowerStates;
    const DeviceAssociator packageWithPowerCap;
    const DeviceAssociator subsystem;
    TestCatalogTemplateManager manager;
};

}  // namespace cpu
