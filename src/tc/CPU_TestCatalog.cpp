#include "tc/CPU_TestCatalog.h"

#include <boost/make_shared.hpp>

#include "descriptors/TestNames.h"
#include "model/DevicePropertyNames.h"
#include "model/TestParameterNames.h"

namespace cpu {

namespace {

namespace N = TestParameterNames;
namespace P = DevicePropertyNames;

typedef boost::shared_ptr<TestParameterContent> ContentPtr;

ContentPtr literal(const std::string& text) {
    return boost::make_shared<TestParameterValue>("=" + text);
}

ContentPtr valueOf(const PropertyName& property) {
    return boost::make_shared<TestParameterValue>(property.getLookupName());
}

ContentPtr number(int standard, int minimum, int maximum) {
    const auto text = [](int value) { return "=" + std::to_string(value); };
    return boost::make_shared<NumericParameterSpecifier>(text(standard), text(minimum), text(maximum));
}

struct Parameter {
    std::string nameSpace;
    std::string name;
    ContentPtr content;
};

TestParameters parametersOf(const std::vector<Parameter>& list) {
    TestParameters parameters;
    for (const Parameter& parameter : list)
        parameters.addParameter(parameter.nameSpace, parameter.name, parameter.content);
    return parameters;
}

struct Filter {
    PropertyName property;
    DeviceAssociator::Predicate accepts;
};

DeviceAssociator filtered(DeviceAssociator associator, const std::vector<Filter>& filters) {
    for (const Filter& filter : filters) associator.addFilterPredicate(filter.property, filter.accepts);
    return associator;
}

DeviceAssociator::Predicate equals(const std::string& expected) {
    return [expected](const std::string& value) { return value == expected; };
}

/// A cache that the machine has. The text for an unavailable value is taken as it stands now.
DeviceAssociator::Predicate isCacheSize() {
    return [notAvailable = Property::NOT_AVAILABLE](const std::string& value) {
        return value != notAvailable && value != "0";
    };
}

TestProperties flags(const std::vector<bool TestProperties::*>& set) {
    TestProperties properties;
    for (bool TestProperties::*flag : set) properties.*flag = true;
    return properties;
}

}  // namespace

CPU_TestCatalog::CPU_TestCatalog()
    : package(DeviceType::PROCESSOR_PACKAGE),
      packageWithPowerStates(filtered(package, {{P::IS_Pexa100, equals("No")}})),
      packageWithPowerCap(filtered(package, {{P::VENDOR_ID, equals("GenuineIntel")},
                                             {P::SUPPORTS_POWER_CAPPING, equals("Yes")},
                                             {P::IS_Pexa100, equals("No")}})),
      subsystem(DeviceType::PROCESSOR_SUBSYSTEM) {
    addDeviceTemplates();
    addProcessorPackageTests();
    addProcessorSubsystemTests();
}

void CPU_TestCatalog::addDeviceTemplates() {
    const Parameter parameters[] = {
        {N::DEVICE_OPERATIONS, N::DeviceOperations::LOGICAL_PROCESSOR_SET, valueOf(P::LOGICAL_PROCESSOR_SET)},
        {N::DEVICE_OPERATIONS, N::DeviceOperations::PACKAGE_ID, valueOf(P::PACKAGE_ID)},
    };
    for (const Parameter& parameter : parameters)
        manager.addDeviceTemplate(DeviceTemplate(parametersOf({parameter}), package));
}

void CPU_TestCatalog::addProcessorPackageTests() {
    namespace Algorithm = N::TestAlgorithm;
    namespace Type = Algorithm::ObjectTypeValues;
    const std::string ALGORITHM = N::TEST_ALGORITHM;
    const Parameter onAnyVendor = {N::DEVICE_OPERATIONS, N::OBJECT_TYPE,
                                   literal(N::DeviceOperations::ObjectTypeValues::ARCHITECTURE)};
    const Parameter onItsVendor = {N::DEVICE_OPERATIONS, N::OBJECT_TYPE, valueOf(P::VENDOR_ID)};
    const auto algorithm = [&](const std::string& type) {
        return Parameter{ALGORITHM, N::OBJECT_TYPE, literal(type)};
    };
    const TestProperties quickFieldTest = flags({&TestProperties::quick, &TestProperties::fieldTest});
    const TestProperties alone = flags({&TestProperties::singleThread});

    addTestTemplate(TestTemplate(TestNames::FLOATING_POINT_OPERATIONS_TEST, package, quickFieldTest,
                                 parametersOf({algorithm(Type::FLOATING_POINT_ALU_CHECK), onAnyVendor})));
    addTestTemplate(TestTemplate(TestNames::INTEGER64_OPERATIONS_TEST, package, quickFieldTest,
                                 parametersOf({algorithm(Type::UINT64_ALU_CHECK), onAnyVendor})));
    addTestTemplate(
        TestTemplate(TestNames::POWER_STATE_SWITCHING_TEST, packageWithPowerStates,
                     flags({&TestProperties::quick, &TestProperties::singleThread}),
                     parametersOf({algorithm(Type::POWER_STATE_SWITCHING),
                                   onItsVendor,
                                   {ALGORITHM, Algorithm::BENCHMARK_IN_SECONDS, number(10, 10, 60)},
                                   {ALGORITHM, Algorithm::DELAY_IN_MILLISECONDS, number(250, 250, 5000)}})));
    addTestTemplate(TestTemplate(TestNames::TEMPERATURE_CHECK, package, quickFieldTest,
                                 parametersOf({algorithm(Type::TEMPERATURE_CHECK), onItsVendor})));
    addTestTemplate(TestTemplate(
        TestNames::THROTTLE_CHECK, subsystem, alone,
        parametersOf(
            {algorithm(Type::THROTTLE_CHECK),
             onItsVendor,
             {ALGORITHM, Algorithm::PROCESSOR_PACKAGE_HANDLES, valueOf(P::PROCESSOR_PACKAGE_HANDLES)},
             {ALGORITHM, Algorithm::IS_Pexa100, valueOf(P::IS_Pexa100)},
             {ALGORITHM, Algorithm::DURATION_IN_MINUTES, number(20, 1, 1000)}})));
    addTestTemplate(TestTemplate(TestNames::FORCE_POWER_REDUCTION_TEST, packageWithPowerCap, alone,
                                 parametersOf({algorithm(Type::FORCE_POWER_REDUCTION), onItsVendor})));
}

void CPU_TestCatalog::addProcessorSubsystemTests() {
    namespace Algorithm = N::TestAlgorithm;
    const struct {
        const char* test;
        const PropertyName& cacheSize;
    } levels[] = {
        {TestNames::L1_CACHE_COHERENCY, P::SYSTEM_L1_CACHE_SIZE},
        {TestNames::L2_CACHE_COHERENCY, P::SYSTEM_L2_CACHE_SIZE},
        {TestNames::L3_CACHE_COHERENCY, P::SYSTEM_L3_CACHE_SIZE},
    };
    for (const auto& level : levels)
        addTestTemplate(TestTemplate(
            level.test, filtered(subsystem, {{level.cacheSize, isCacheSize()}}),
            flags({&TestProperties::singleThread, &TestProperties::fieldTest}),
            parametersOf(
                {{N::TEST_ALGORITHM, N::OBJECT_TYPE, literal(Algorithm::ObjectTypeValues::CACHE_COHERENCY)},
                 {N::TEST_ALGORITHM, Algorithm::PROCESSOR_PACKAGE_HANDLES,
                  valueOf(P::PROCESSOR_PACKAGE_HANDLES)},
                 {N::TEST_ALGORITHM, Algorithm::CACHE_SIZE, valueOf(level.cacheSize)},
                 {N::TEST_ALGORITHM, Algorithm::CACHE_LINE_SIZE, valueOf(P::COMPOSITE_CACHE_LINE_SIZE)}})));
}

void CPU_TestCatalog::addTestTemplate(TestTemplate testTemplate) {
    const Parameter standard[] = {
        {N::TEST_ALGORITHM, N::TestAlgorithm::RETRIES, number(1, 0, 5)},
        {N::TEST_ALGORITHM, N::TestAlgorithm::RETRY_DELAY_IN_MILLISECONDS, number(1, 0, 60000)},
    };
    const TestParameters given = testTemplate.getTestParameters();
    for (const Parameter& parameter : standard)
        if (given.getParameterState(parameter.nameSpace, parameter.name) == TestParameters::DOES_NOT_EXIST)
            testTemplate.addTestParameter(parameter.nameSpace, parameter.name, parameter.content);
    manager.addTestTemplate(testTemplate);
}

}  // namespace cpu
