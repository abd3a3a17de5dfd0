// The `runTest` command: runs a test on a device that an earlier `id` saved, until it passes or has no tries
// left.
#pragma once

#include "events/EventStatus.h"
#include "hwaccess/cpu/tests/Test.h"
#include "model/DiscoveredDevice.h"
#include "model/TestParameters.h"
#include "tc/CorvaneTC_Module.h"

class DeviceDescriptorManager;
class DiscoveryRepository;
class DiscoveryRepositoryDataSource;
class EventTable;
class FileSystemOperations;
class TestBuilder;
class TestCatalog;
class TestResultXMLifier;
class TimeOperations;
class UserMessageStringifier;

namespace cpu {
class OwedSettings;
}

/// Whatever fails before or during the test is an event of a normal reply, and so is what stays changed on
/// the server.
class CorvaneTC_RunTestModule : public CorvaneTC_Module {
public:
    struct RunResult {
        std::string currentState;  // "passed", "failed" or "canceled"
        std::string testTime;
        int delayTime;  // milliseconds after a failed attempt
        EventStatus events;
    };

    CorvaneTC_RunTestModule(const UserMessageStringifier& stringifier,
                            const DiscoveryRepositoryDataSource& dataSource, const TestCatalog& catalog,
                            TestBuilder& testBuilder, const TestResultXMLifier& testResultXMLifier,
                            const FileSystemOperations& fileSystemOperations,
                            const TimeOperations& timeOperations,
                            const DeviceDescriptorManager& deviceDescriptors, DiscoveryRepository& repository,
                            cpu::OwedSettings& owedSettings)
        : stringifier(stringifier),
          dataSource(dataSource),
          catalog(catalog),
          testBuilder(testBuilder),
          testResultXMLifier(testResultXMLifier),
          fileSystemOperations(fileSystemOperations),
          timeOperations(timeOperations),
          deviceDescriptors(deviceDescriptors),
          repository(repository),
          owedSettings(owedSettings) {}
    std::string run(const std::string& xmlCommand) override;
    void setCallback(HostCallback newCallback) override { callback = newCallback; }

private:
    /// Replaces what the process-wide repository holds.
    void loadDiscoveryRepository(const std::string& loadFilename);
    /// The template's parameters, each with the user's value or its default.
    TestParameters getTestParameters(const std::string& testName, const TestParameters& userParameters,
                                     const DiscoveredDevice& device) const;
    TestPtr buildTest(const TestParameters& parameters);
    RunResult runTest(const TestPtr& test, const int& delayTime, const int& retries,
                      const std::string& caption);

    HostCallback callback = nullptr;
    const UserMessageStringifier& stringifier;
    const DiscoveryRepositoryDataSource& dataSource;
    const TestCatalog& catalog;
    TestBuilder& testBuilder;
    const TestResultXMLifier& testResultXMLifier;
    const FileSystemOperations& fileSystemOperations;
    const TimeOperations& timeOperations;
    const DeviceDescriptorManager& deviceDescriptors;
    DiscoveryRepository& repository;
    cpu::OwedSettings& owedSettings;
};
