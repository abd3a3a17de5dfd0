#include "tc/TestCatalogTemplateManager.h"

#include <stdexcept>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace {

auto matches(const DiscoveredDevice& device) {
    return [&device](const auto& candidate) { return candidate.matchesDevice(device); };
}

}  // namespace

std::vector<TestTemplate> TestCatalogTemplateManager::findMatchingTestTemplates(
    const DiscoveredDevice& device) const {
    return Utility::filterContainer(testTemplates, matches(device));
}

TestParameters TestCatalogTemplateManager::getCombinedDeviceTemplateParameters(
    const DiscoveredDevice& device, const TestParameters& parameters) const {
    TestParameters combined = parameters;
    for (const DeviceTemplate& deviceTemplate : Utility::filterContainer(deviceTemplates, matches(device)))
        combined.addCopiesOf(deviceTemplate.getTestParameters());
    return combined;
}

TestTemplate TestCatalogTemplateManager::createAvailableTestTemplate(const DiscoveredDevice& device,
                                                                     const std::string& templateName) const {
    const std::vector<TestTemplate> found = Utility::filterContainer(
        findMatchingTestTemplates(device),
        [&](const TestTemplate& candidate) { return candidate.getTemplateName() == templateName; });
    if (found.empty())
        throw std::invalid_argument("StorageTestCatalog::getTemplate: templateName '" + templateName +
                                    "' not found");
    if (found.size() > 1)
        dbg::err(0) << "TestCatalogTemplateManager::createAvailableTestTemplate: found " << found.size()
                    << " templates named '" << templateName << "' for device " << device.getDeviceIdentifier()
                    << std::endl;

    const TestTemplate& first = found.front();
    return TestTemplate(first.getTemplateName(), first.getDeviceAssociator(), first.getTestProperties(),
                        getCombinedDeviceTemplateParameters(device, first.getTestParameters()));
}
