#include "hwaccess/cpu/tests/CPU_TestBuilder.h"

#include <gtest/gtest.h>

#include <boost/lexical_cast.hpp>
#include <boost/make_shared.hpp>

#include <algorithm>

#include "events/Evt.h"
#include "hwaccess/cpu/tests/CacheCoherencyTestAlgorithm.h"
#include "support/FakeFileSystem.h"
#include "support/FakeIO_Connection.h"
#include "support/FakePCI_Operations.h"
#include "support/FakeSMBIOS_Operations.h"
#include "support/FakeThreadOperations.h"
#include "support/FakeTimeOperations.h"
#include "support/MessageOf.h"
#include "support/RecordingFacade.h"
#include "support/ScriptedCPUID.h"

namespace cpu {
namespace {

class CPU_TestBuilderTest : public testing::Test {
protected:
    TestPtr build(const std::string& algorithm, const std::string& processors = "2 5 7",
                  const std::string& packages = "{0 196 0 1}",
                  const std::string& operations = "Architecture") {
        TestParameters parameters;
        const std::vector<std::vector<std::string>> rows = {
            {"TestAlgorithm", "objectType", algorithm},
            {"TestAlgorithm", "cacheSize", "65536"},
            {"TestAlgorithm", "cacheLineSize", "64"},
            {"TestAlgorithm", "processorPackageHandles", packages},
            {"TestAlgorithm", "benchmarkInSeconds", "0x1e"},
            {"TestAlgorithm", "delayInMilliseconds", "250"},
            {"TestAlgorithm", "durationInMinutes", "1"},
            {"TestAlgorithm", "isPexa100", "Yes"},
            {"DeviceOperations", "objectType", operations},
            {"DeviceOperations", "packageID", "0"},
            {"DeviceOperations", "logicalProcessorSet", processors},
        };
        for (const auto& row : rows)
            parameters.addParameter(row[0], row[1], boost::make_shared<TestParameterValue>(row[2]));
        return builder.build(parameters);
    }

    FakeIO_ConnectionOperations io;
    FakePCI_Operations pci;
    const boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>(1000);
    const boost::shared_ptr<FakeThreadOperations> threads = boost::make_shared<FakeThreadOperations>();
    MSR::MSR_TransportFactory msrTransports{io, *threads};
    MSR::MSR_CommandFactory msrCommands;
    ConfigSpace::ConfigSpaceTransportFactory configTransports{io};
    ScriptedCPUID cpuid;
    ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory nodeTransports{configTransports, pci, cpuid};
    ConfigSpace::ConfigSpaceCommandFactory nodeCommands;
    FakeFileSystemOperations files;
    DeviceOperationsFactory deviceOperationsFactory{msrTransports, msrCommands, nodeTransports, nodeCommands,
                                                    *threads,      cpuid,       *time,          files};
    Tavo::Tavo_OperationsFactory tavoOperationsFactory{false};
    IPMI::IPMI_OperationsFactory ipmiOperationsFactory;
    OwedSettings owedSettings{time, [] {}, boost::make_shared<FileLock>("")};
    TestAlgorithmFactory algorithmFactory{time,
                                          threads,
                                          deviceOperationsFactory,
                                          tavoOperationsFactory,
                                          boost::make_shared<FakeSMBIOS_Operations>(SMBIOS_TableBuilder()),
                                          nullptr,
                                          ipmiOperationsFactory,
                                          nullptr,
                                          nullptr,
                                          owedSettings};
    CPU_TestBuilder builder{deviceOperationsFactory, algorithmFactory, *threads};
};

TEST_F(CPU_TestBuilderTest, ArithmeticRunsOnEachProcessorOfThePackage) {
    for (const std::string algorithm : {"FloatingPointALU", "UINT64_ALU"}) {
        SCOPED_TRACE(algorithm);
        RecordingFacade facade;
        const TestPtr test = build(algorithm);
        threads->takePinned();
        EXPECT_TRUE(test->run(facade));
        EXPECT_EQ(facade.events.getEventCount(), 0u);
        std::vector<LogicalProcessorIndex> pinned = threads->takePinned();
        std::sort(pinned.begin(), pinned.end());
        EXPECT_EQ(pinned, (std::vector<LogicalProcessorIndex>{2, 5, 7}));
    }
    for (const std::string processors : {"", "2 5 x 7", "2 5 99999999999999999999"})
        EXPECT_ANY_THROW(build("UINT64_ALU", processors)) << processors;
}

TEST_F(CPU_TestBuilderTest, CoherencyIsTestedForTheWholeSystem) {
    EXPECT_NE(dynamic_cast<CacheCoherencyTestAlgorithm*>(&build("CacheCoherency", "")->getTestAlgorithm()),
              nullptr);
    EXPECT_THROW(build("CacheCoherency", "", "{0 196 0 1"), std::invalid_argument);
    RecordingFacade facade;
    EXPECT_THROW(build("CacheCoherency", "", "")->run(facade), err::UnexpectedValueError);
}

TEST_F(CPU_TestBuilderTest, TheThrottleCheckHeatsAndWatchesEveryPackage) {
    for (const int node : {0, 1}) {
        pci.headers.push_back(PCI::PCI_Header(0, 0x18 + node, 3, 0x1022, 0, 0, 0, 0, 0, 0, 0, 0));
        io.device("/sys/bus/pci/devices/0000:00:1" + std::to_string(8 + node) + ".3/config")
            .setRegister(0x64, 0x1C0000);
        io.device("/dev/cpu/" + std::to_string(node) + "/msr");
    }
    const TestPtr test = build("ThrottleCheck", "", "{0 196 0}{1 197 1}", "AuthenticAMD");
    threads->takePinned();
    RecordingFacade facade;
    test->run(facade);
    EXPECT_EQ(facade.events.getEventCount(), 0u);
    const std::vector<LogicalProcessorIndex> pinned = threads->takePinned();
    EXPECT_EQ(std::set<UINT64>(pinned.begin(), pinned.end()), (std::set<UINT64>{0, 1}));

    io.device("/sys/bus/pci/devices/0000:00:19.3/config").setRegister(0x64, 0x1C0020);
    test->run(facade);
    EXPECT_TRUE(facade.events.hasEventWithKeyOf(Evt::heatTriggeredProcessorThrottling));
}

TEST_F(CPU_TestBuilderTest, RefusesWhatItCantRun) {
    for (const std::string algorithm : {"", "uint64_alu"})
        EXPECT_EQ(messageOf<std::invalid_argument>([&] { build(algorithm); }),
                  "objectType of " + algorithm + " is invalid");
    // Hexadecimal numbers are no times, though the command takes them.
    EXPECT_THROW(build("PowerStateSwitching"), boost::bad_lexical_cast);
}

}  // namespace
}  // namespace cpu
