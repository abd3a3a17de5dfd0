#include "tc/TestCatalogTemplateManager.h"

#include <boost/make_shared.hpp>

#include <stdexcept>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace {

/// Adds copies of the visited parameters to a set that must not have them yet.
class CombiningTestParametersVisitor : public TestParametersVisitor {
public:
    explicit CombiningTestParametersVisitor(const TestParameters& parameters) : combined(parameters) {}
    TestParameters getCombinedParameters() const { return combined; }

    void visitTestParameters(const TestParameters&) override {}
    void visitTestParameterValue(const std::string& nameSpace, const std::string& name,
                                 const TestParameterValue& content) override {
        add(nameSpace, name, content);
    }
    void visitBoolParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                     const BoolParameterSpecifier& content) override {
        add(nameSpace, name, content);
    }
    void visitEnumParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                     const EnumParameterSpecifier& content) override {
        add(nameSpace, name, content);
    }
    void visitNumericParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                        const NumericParameterSpecifier& content) override {
        add(nameSpace, name, content);
    }
    void visitStringParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                       const StringParameterSpecifier& content) override {
        add(nameSpace, name, content);
    }

private:
    template <typename Content>
    void add(const std::string& nameSpace, const std::string& name, const Content& content) {
        combined.addParameter(nameSpace, name, boost::make_shared<Content>(content));
    }

    TestParameters combined;
};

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
    CombiningTestParametersVisitor visitor(parameters);
    for (const DeviceTemplate& deviceTemplate : Utility::filterContainer(deviceTemplates, matches(device)))
        deviceTemplate.getTestParameters().acceptVisitor(visitor);
    return visitor.getCombinedParameters();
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
