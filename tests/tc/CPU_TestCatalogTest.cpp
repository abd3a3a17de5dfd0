#include "tc/CPU_TestCatalog.h"

#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include <stdexcept>

#include "support/MessageOf.h"

namespace {

typedef std::vector<std::string> Names;

Names namesOf(const std::vector<TestTemplate>& templates) {
    Names names;
    for (const TestTemplate& test : templates) names.push_back(test.getTemplateName());
    return names;
}

DiscoveredDevice package(const std::vector<Property>& properties) {
    return DiscoveredDevice("processorPackage1", DeviceType::PROCESSOR_PACKAGE, properties);
}

TEST(CPU_TestCatalogTest, OffersWhatADeviceCanDo) {
    const cpu::CPU_TestCatalog catalog;
    struct Case {
        const char* name;
        DiscoveredDevice device;
        Names tests;
    };
    const Property no("isPexa100", "No");
    const Property cap("supportsPowerCapping", "Yes");
    const Case cases[] = {
        {"Package",
         package({no, {"vendor_ID", "AuthenticAMD"}, cap}),
         {"FloatingPointOperation", "Integer64Operation", "PowerStateSwitching", "TemperatureCheck"}},
        {"PackageWithPowerCap",
         package({no, {"vendor_ID", "GenuineIntel"}, cap}),
         {"FloatingPointOperation", "Integer64Operation", "PowerStateSwitching", "TemperatureCheck",
          "ForcePowerReduction"}},
        {"PackageOfUnknownKind",
         package({{"isPexa100", Property::NOT_AVAILABLE}, {"vendor_ID", "GenuineIntel"}, cap}),
         {"FloatingPointOperation", "Integer64Operation", "TemperatureCheck"}},
        {"Subsystem",
         DiscoveredDevice(
             "processorSubsystem1", DeviceType::PROCESSOR_SUBSYSTEM,
             {{"systemL1_CacheSize", "32768"}, {"systemL2_CacheSize", "0"}, {"systemL3_CacheSize", "9"}}),
         {"ThrottleCheck", "L1_CacheCoherency", "L3_CacheCoherency"}},
        {"Another", DiscoveredDevice("mouse1", DeviceType::MOUSE, {}), {}},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        EXPECT_EQ(namesOf(catalog.getMatchingTemplates(row.device)), row.tests);
    }
    EXPECT_EQ(catalog.getAllTemplates().size(), 9u);
}

TEST(CPU_TestCatalogTest, ATestTakesTheParametersOfItsDeviceToo) {
    const cpu::CPU_TestCatalog catalog;
    const DiscoveredDevice device = package({{"isPexa100", "No"}});
    const TestParameters parameters = catalog.getTemplate(device, "PowerStateSwitching").getTestParameters();
    EXPECT_EQ(parameters.getParameterValue("DeviceOperations", "logicalProcessorSet"),
              "$logicalProcessorSet");
    EXPECT_EQ(parameters.getParameterValue("DeviceOperations", "objectType"), "$vendor_ID");
    EXPECT_EQ(parameters.getParameterValue("TestAlgorithm", "objectType"), "=PowerStateSwitching");
    EXPECT_EQ(parameters.getParameterState("TestAlgorithm", "retries"), TestParameters::UNASSIGNED);
    EXPECT_EQ(messageOf<std::invalid_argument>([&] { catalog.getTemplate(device, "ThrottleCheck"); }),
              "StorageTestCatalog::getTemplate: templateName 'ThrottleCheck' not found");
}

TEST(TestCatalogTemplateManagerTest, RefusesAParameterThatIsGivenTwice) {
    const DeviceAssociator mice(DeviceType::MOUSE);
    TestParameters parameters;
    parameters.addParameter("TestAlgorithm", "speed", boost::make_shared<TestParameterValue>("=1"));
    TestCatalogTemplateManager manager;
    manager.addTestTemplate(TestTemplate("Click", mice, TestProperties(), parameters));
    manager.addTestTemplate(TestTemplate("Click", mice, TestProperties(), TestParameters()));
    const DiscoveredDevice mouse("mouse1", DeviceType::MOUSE, {});
    EXPECT_EQ(manager.createAvailableTestTemplate(mouse, "Click")
                  .getTestParameters()
                  .getParameterState("TestAlgorithm", "speed"),
              TestParameters::ASSIGNED)
        << "the first of a name counts";

    manager.addDeviceTemplate(DeviceTemplate(parameters, mice));
    EXPECT_EQ(
        messageOf<std::invalid_argument>([&] { manager.createAvailableTestTemplate(mouse, "Click"); }),
        "TestParameters::addParameter: parameter with nameSpace 'TestAlgorithm' and parameterName 'speed' "
        "already exists!");
}

}  // namespace
