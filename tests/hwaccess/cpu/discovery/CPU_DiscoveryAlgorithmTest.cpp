/*
 * Runs the discovery algorithm with a real reporter and repository, while the test controls the
 * package search and the platform query. FoundPackages hands in the packages, the reporter gives
 * each device the properties that PROPERTIES lists, and the repository keeps the devices under
 * numbered identifiers. Both controlled sources return an event on each call, so the tests also
 * show that such events reach the facade without stopping the discovery.
 */
#include "hwaccess/cpu/discovery/CPU_DiscoveryAlgorithm.h"

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/cpu/discovery/ProcessorProperties.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "support/RecordingFacade.h"
#include "support/TextFileInMemory.h"

namespace cpu {
namespace {

// Product entries depend on the vendor: with AMD_VENDOR_ID a package gets
// hyperTransportLinkFrequency but not model. The group fantasy is expected to come back as
// UNSUPPORTED=0 instead of being dropped.
const char PROPERTIES[] = R"(
<DevicePropertiesAndTestsList>
  <TestComponent name="cpu">
    <Device type="processorPackage">
      <Property name="packageID" Survey="1"/>
      <PropertyGroup name="fantasy"/>
      <Product name="AuthenticAMD"><Property name="hyperTransportLinkFrequency" Survey="1"/></Product>
      <Product name="GenuineIntel"><Property name="model" Survey="1"/></Product>
    </Device>
    <Device type="processorSubsystem"><Property name="systemL1_CacheSize" Survey="1"/></Device>
  </TestComponent>
</DevicePropertiesAndTestsList>)";

struct FoundPackages : DiscoveryOperations {
    EventStatus findProcessorPackages(ProcessorPackageHandles& packages) override {
        packages = found;
        return Evt::smbiosProcessorPackageCountMismatch;
    }
    ProcessorPackageHandles found;
};

struct FailingPlatform : Tavo::Tavo_OperationsFactory {
    FailingPlatform() : Tavo_OperationsFactory(false) {}
    struct Operations : Tavo::Tavo_Operations {
        Operations() : Tavo_Operations(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, true) {}
        EventStatus isPexa100(bool&) override { return Evt::unexpectedSystemError; }
    };
    Tavo::Tavo_OperationsPtr create() override { return boost::make_shared<Operations>(); }
};

class CPU_DiscoveryAlgorithmTest : public testing::Test {
protected:
    // Members are initialised in the order of their declaration, and the initialisers use earlier
    // members: names needs fileReader, reporter needs names, algorithm needs reporter.
    // getFactory() is already called here, so a test body that adds table records comes too late.
    CPU_DiscoveryAlgorithmTest()
        : fileReader(boost::make_shared<TextFileInMemory>(PROPERTIES), diagConfig, "cpu"),
          names(fileReader),
          reporter(identifiers, processor.getFactory(), names),
          algorithm(packages, repository, reporter, *diagConfig, platform) {}

    std::string describe(const std::string& identifier) {
        std::string text;
        for (const Property& property : repository.getDiscoveredDevice(identifier).getProperties())
            text += property.getName() + "=" + property.getValue() + " ";
        return text;
    }

    ProcessorProperties processor{AMD_VENDOR_ID};
    DiagConfigFileReaderPtr diagConfig =
        boost::make_shared<DiagConfigFileReader>(boost::make_shared<TextFileInMemory>("<diagconfig/>"));
    DevicePropertiesAndTestsFileReader fileReader;
    DeviceIdentifierGenerator identifiers;
    CPU_ReportedPropertyNamesFactory names;
    CPU_DeviceReporter reporter;
    boost::shared_ptr<FoundPackages> packages = boost::make_shared<FoundPackages>();
    DiscoveryRepositoryImpl repository;
    FailingPlatform platform;
    RecordingFacade facade;
    CPU_DiscoveryAlgorithm algorithm;
};

TEST_F(CPU_DiscoveryAlgorithmTest, StoresThePackagesAndThenTheSubsystem) {
    packages->found = {{0, 0xFFFF, {0}}, {1, 0xFFFF, {1}}};
    algorithm.run(facade);
    EXPECT_EQ(repository.getAllDevices(),
              (DeviceIdentifierList{"processorPackage1", "processorPackage2", "processorSubsystem1"}));
    // Identifiers count from 1 and these package IDs from 0, so processorPackage2 has packageID 1.
    EXPECT_EQ(describe("processorPackage2"),
              "UNSUPPORTED=0 hyperTransportLinkFrequency=" + Property::INVALID + " packageID=1 ");
    EXPECT_EQ(describe("processorSubsystem1"), "systemL1_CacheSize=" + Property::NOT_AVAILABLE + " ");
    // This event is kept in the device's own status; the facade's list below does not contain it.
    EXPECT_TRUE(repository.getDiscoveredDevice("processorPackage1")
                    .getEventStatus()
                    .hasEventWithKeyOf(Evt::unexpectedHardwareProblem));
    EXPECT_EQ(facade.events.getAllEvents(),
              (std::vector<Event>{Evt::smbiosProcessorPackageCountMismatch, Evt::unexpectedSystemError}));
    EXPECT_EQ(facade.calls, 1u);

    // The generator goes on counting, so the second run stores its two packages as 3 and 4.
    algorithm.run(facade);
    EXPECT_TRUE(repository.hasDiscoveredDevice("processorPackage4"));
}

TEST_F(CPU_DiscoveryAlgorithmTest, WithoutPackagesThereIsNoSubsystem) {
    algorithm.run(facade);
    EXPECT_TRUE(repository.getAllDevices().empty());
    // Without packages no device is stored, yet both events are still passed on.
    EXPECT_EQ(facade.events.getEventCount(), 2u);
}

}  // namespace
}  // namespace cpu
