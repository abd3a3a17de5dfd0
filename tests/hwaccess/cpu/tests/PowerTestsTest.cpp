// The tests that change how a server works: each finds what it is for, and leaves the server as it was.
#include <gtest/gtest.h>

#include "events/Canceled.h"
#include "events/Msg.h"
#include "hwaccess/cpu/tests/ForcePowerReductionTestAlgorithm.h"
#include "hwaccess/cpu/tests/PowerStateSwitchingTestAlgorithm.h"
#include "hwaccess/cpu/tests/ThrottleCheckTestAlgorithm.h"
#include "support/FakeFileSystem.h"
#include "support/FakeThreadOperations.h"
#include "support/RecordingFacade.h"
#include "support/ServerInMemory.h"

namespace cpu {
namespace {

/// Frequency control as the kernel offers it: every "echo" sets a file.
class FrequencyFiles : public shell::ShellTransport {
public:
    explicit FrequencyFiles(ServerInMemory& server) : ShellTransport(nullptr), server(server) {
        for (const char* const processor : {"cpu0", "cpu1"}) {
            const std::string directory = std::string("/sys/devices/system/cpu/") + processor + "/cpufreq/";
            files->write(directory + "scaling_min_freq", "1\n");
            files->write(directory + "scaling_max_freq", "9\n");
            files->write(directory + "scaling_setspeed", "<unsupported>\n");
        }
        files->write(GOVERNOR[0], "performance\n");
        files->write(GOVERNOR[1], "powersave\n");
        files->write("/sys/devices/system/cpu/cpuidle/current_driver", "none\n");
    }
    int execute(const std::string& command) override {
        const std::size_t arrow = command.find(" > /sys");
        if (arrow == std::string::npos || command.rfind("echo ", 0) != 0) return 0;
        if (server.answer("echo").hasFailureEvents()) return 1;
        const std::string path = command.substr(arrow + 3);
        const std::string value = command.substr(5, arrow - 5);
        files->write(path, value + "\n");
        if (path.ends_with("setspeed")) server.frequency = static_cast<UINT32>(std::stoul(value));
        if (path.ends_with("governor") && value != "userspace") server.frequency = 0;
        return 0;
    }
    std::string getGovernors() const {
        return files->readTextFileContents(GOVERNOR[0]) + " " + files->readTextFileContents(GOVERNOR[1]);
    }

    const boost::shared_ptr<FakeFileSystemOperations> files = boost::make_shared<FakeFileSystemOperations>();

private:
    inline static const std::string GOVERNOR[] = {"/sys/devices/system/cpu/cpu0/cpufreq/scaling_governor",
                                                  "/sys/devices/system/cpu/cpu1/cpufreq/scaling_governor"};
    ServerInMemory& server;
};

/// A server and one test on it.
struct Bench {
    ServerInMemory server;
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>(1);
    boost::shared_ptr<FakeThreadOperations> threads = boost::make_shared<FakeThreadOperations>();
    boost::shared_ptr<FrequencyFiles> frequencies = boost::make_shared<FrequencyFiles>(server);
    Tavo::Tavo_OperationsPtr tavo = boost::make_shared<InMemoryTavo_Operations>(server);
    StressAlgorithmPtr stress = boost::make_shared<InMemoryStress>(server, time);
    LogicalProcessorDeviceOperationsMap processors = {{0, boost::make_shared<InMemoryProcessor>(server)},
                                                      {1, boost::make_shared<InMemoryProcessor>(server)}};
    TestAlgorithmPtr test;

    Bench() { threads->takesTurns = true; }
    bool isAsBefore() const {
        return server.powerCap == 400 && server.regulator == Tavo::Dynamic && server.frequency == 0 &&
               frequencies->getGovernors() == "performance powersave";
    }
    /// Whether the user canceled.
    bool run(RecordingFacade& facade) {
        try {
            test->run(facade);
        } catch (const Canceled&) {
            return true;
        } catch (const std::runtime_error&) {
        }
        return false;
    }
};

struct Kind {
    const char* name;
    TestAlgorithmPtr (*make)(Bench&);
    const char* writing;  // the operation that changes the server
};

const Kind THROTTLE_CHECK = {"ThrottleCheck",
                             [](Bench& bench) -> TestAlgorithmPtr {
                                 return boost::make_shared<ThrottleCheckTestAlgorithm>(
                                     boost::ref(*bench.threads), bench.stress, bench.processors, bench.tavo,
                                     boost::ref(*bench.time), 1, false);
                             },
                             "setRegulator"};
const Kind CPUFREQ = {
    "CPUFreq",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<PowerStateSwitchingTestAlgorithm>(
            boost::make_shared<PowerStateSwitchingTestAlgorithmCPUFreq>(
                boost::make_shared<ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent>(
                    bench.frequencies->files, bench.frequencies),
                bench.stress, bench.time, 10, 250));
    },
    "echo"};
const Kind QUILBO = {"Quilbo",
                     [](Bench& bench) -> TestAlgorithmPtr {
                         return boost::make_shared<PowerStateSwitchingTestAlgorithm>(
                             boost::make_shared<PowerStateSwitchingTestAlgorithmQuilbo>(
                                 boost::make_shared<LogicalProcessorDeviceOperationsMap>(bench.processors),
                                 bench.time, bench.tavo, bench.stress, bench.threads, 10, 250));
                     },
                     "setRegulator"};
const Kind PROC_HOT = {"ProcHot",
                       [](Bench& bench) -> TestAlgorithmPtr {
                           return boost::make_shared<ForcePowerReductionTestAlgorithm>(
                               boost::make_shared<ForcePowerReductionTestAlgorithmVerifierProcHot>(
                                   bench.stress, bench.processors, bench.tavo));
                       },
                       "setPowerCap"};
const Kind POWER_PIC = {"PowerPIC",
                        [](Bench& bench) -> TestAlgorithmPtr {
                            return boost::make_shared<ForcePowerReductionTestAlgorithm>(
                                boost::make_shared<ForcePowerReductionTestAlgorithmVerifierPowerPIC>(
                                    bench.stress, bench.tavo, bench.threads, bench.time));
                        },
                        "setPowerCap"};
const Kind ALL[] = {THROTTLE_CHECK, CPUFREQ, QUILBO, PROC_HOT, POWER_PIC};

TEST(PowerTestsTest, ASoundServerPassesAndIsAsBefore) {
    for (const Kind& kind : ALL) {
        SCOPED_TRACE(kind.name);
        Bench bench;
        bench.test = kind.make(bench);
        for (int attempt = 1; attempt <= 2; ++attempt) {
            RecordingFacade facade;
            EXPECT_FALSE(bench.run(facade));
            EXPECT_FALSE(facade.events.hasFailureEvents());
            EXPECT_GE(facade.completedIntervals, 4u);
            EXPECT_TRUE(bench.isAsBefore());
        }
    }
}

TEST(PowerTestsTest, EachTestFailsForItsOwnReason) {
    const struct {
        const char* name;
        const Kind& kind;
        void (*misbehave)(ServerInMemory&);
        std::vector<Event> events;
    } cases[] = {
        {"Hot",
         THROTTLE_CHECK,
         [](ServerInMemory& server) { server.isHot = true; },
         {Evt::heatTriggeredProcessorThrottling}},
        {"Unwatched",
         THROTTLE_CHECK,
         [](ServerInMemory& server) { server.heatIsUnreadable = true; },
         {Evt::operationException, Evt::operationException}},
        {"FrequencyWithoutEffect",
         CPUFREQ,
         [](ServerInMemory& server) { server.ignoresPower = true; },
         {Evt::powerStateTransitionFailure}},
        {"RegulatorWithoutEffect",
         QUILBO,
         [](ServerInMemory& server) { server.ignoresPower = true; },
         {Evt::powerStateTransitionFailure}},
        {"TooHotForTheRegulator",
         QUILBO,
         [](ServerInMemory& server) { server.ignoresPower = server.isHot = true; },
         {Evt::heatTriggeredProcessorThrottling}},
        {"RegulatorWithoutName",
         QUILBO,
         [](ServerInMemory& server) { server.regulator = Tavo::NoSetting; },
         {Evt::risInterfaceException}},
        {"CapWithoutEffect",
         PROC_HOT,
         [](ServerInMemory& server) { server.ignoresPower = true; },
         {Evt::processorThrottleStressTestFailed, Evt::processorThrottleStressTestFailed}},
        {"ThrottledBeforeTheCap",
         PROC_HOT,
         [](ServerInMemory& server) { server.throttlesAlways = true; },
         {Evt::heatTriggeredPrematureProcessorThrottling, Evt::heatTriggeredPrematureProcessorThrottling}},
        {"CounterWithoutEffect",
         POWER_PIC,
         [](ServerInMemory& server) { server.ignoresPower = true; },
         {Evt::processorThrottleStressTestFailed + Msg::powerControllerCountedNothing}},
        {"CounterUnreadable",
         POWER_PIC,
         [](ServerInMemory& server) { server.refused["getCounters"] = 1 << 30; },
         {Evt::risInterfaceException, Evt::risInterfaceException, Evt::risInterfaceException}},
        {"CapUnreadable",
         PROC_HOT,
         [](ServerInMemory& server) { server.refused["getPowerCap"] = 1; },
         {Evt::risInterfaceException}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        row.misbehave(bench.server);
        const Tavo::ProcessorPowerRegulatorSetting regulator = bench.server.regulator;
        bench.test = row.kind.make(bench);
        for (int attempt = 1; attempt <= 2; ++attempt) {
            bench.server.heatThresholdExceeded = false;
            RecordingFacade facade;
            bench.run(facade);
            if (attempt == 2 && row.name == std::string("CapUnreadable")) break;
            EXPECT_EQ(facade.events.getAllEvents(), row.events);
            bench.server.regulator = bench.server.regulator == regulator ? Tavo::Dynamic : Tavo::OSControl;
            EXPECT_TRUE(bench.isAsBefore());
            bench.server.regulator = regulator;
        }
    }
}

TEST(PowerTestsTest, WhateverWayATestEndsTheServerIsAsBefore) {
    for (const Kind& kind : ALL) {
        SCOPED_TRACE(kind.name);
        // Canceled at each callback.
        for (unsigned int call = 1;; ++call) {
            Bench bench;
            bench.test = kind.make(bench);
            RecordingFacade facade;
            facade.cancelAtCall = call;
            const bool wasCanceled = bench.run(facade);
            EXPECT_TRUE(bench.isAsBefore()) << "canceled at call " << call;
            if (!wasCanceled) {
                EXPECT_GT(call, facade.calls);
                break;
            }
        }
        // An operation fails or throws, at its first call or later.
        for (const char* const operation :
             {"stress", "setRegulator", "setPowerCap", "getMinPowerCap", "echo", "hasProcessorThrottled"}) {
            Bench bench;
            bench.test = kind.make(bench);
            RecordingFacade facade;
            bench.server.refused[operation] = 1;
            bench.run(facade);
            EXPECT_TRUE(bench.isAsBefore()) << operation << " fails once";

            Bench throwing;
            throwing.test = kind.make(throwing);
            if (operation == std::string(kind.writing))
                continue;  // then nothing could be written back either
            throwing.server.throwing = operation;
            throwing.run(facade);
            EXPECT_TRUE(throwing.isAsBefore()) << operation << " throws";
        }
    }
}

TEST(PowerTestsTest, WhatCouldNotBeWrittenBackIsReportedAndWrittenBackByTheNextRun) {
    for (const Kind& kind : ALL) {
        SCOPED_TRACE(kind.name);
        Bench count;
        count.test = kind.make(count);
        RecordingFacade unused;
        count.run(unused);
        const int writes = count.server.calls[kind.writing];

        // The last writes of a run are those that put the server back.
        Bench bench;
        bench.test = kind.make(bench);
        RecordingFacade first;
        struct FailingAtTheEnd : RecordingFacade {
            void reportProgress(unsigned int completed) override {
                RecordingFacade::reportProgress(completed);
                if (server->calls[writing] >= before) server->refused[writing] = 1 << 30;
            }
            ServerInMemory* server;
            const char* writing;
            int before;
        } failing;
        failing.server = &bench.server;
        failing.writing = kind.writing;
        failing.before = writes - (kind.writing == std::string("echo") ? 2 : 1);
        bench.run(failing);
        EXPECT_TRUE(failing.events.hasFailureEvents());
        EXPECT_FALSE(bench.isAsBefore());

        bench.server.refused.clear();
        RecordingFacade second;
        bench.run(second);
        EXPECT_TRUE(bench.isAsBefore());
    }
}

TEST(PowerTestsTest, AGovernorThatCantBeReadIsNotReplaced) {
    Bench bench;
    bench.frequencies->files->write("/sys/devices/system/cpu/cpu1/cpufreq/scaling_governor", "\n");
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.frequencies->getGovernors(), "performance ");
}

TEST(PowerTestsTest, HeatAfterTheMonitorsLastLookCounts) {
    /// Gets hot while the host holds up the stress.
    struct HotAtTheEnd : InMemoryProcessor {
        explicit HotAtTheEnd(ServerInMemory& server) : InMemoryProcessor(server), server(server) {}
        EventStatus wasHeatThresholdExceeded(bool& exceeded) override {
            // One look before the stress, and one every 5 seconds of a minute.
            if (++looks == 1 + 12 + 1) server.heatThresholdExceeded = true;
            return InMemoryProcessor::wasHeatThresholdExceeded(exceeded);
        }
        ServerInMemory& server;
        int looks = 0;
    };
    Bench bench;
    bench.processors = {{0, boost::make_shared<HotAtTheEnd>(bench.server)}};
    bench.test = THROTTLE_CHECK.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(), std::vector<Event>{Evt::heatTriggeredProcessorThrottling});
    EXPECT_FALSE(bench.server.heatThresholdExceeded);
}

TEST(PowerTestsTest, AFailedSearchForReasonsDoesntReplaceTheVerdict) {
    Bench bench;
    bench.server.ignoresPower = true;
    bench.server.refused["getProchotReasons"] = 1;
    bench.test = QUILBO.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              (std::vector<Event>{Evt::powerStateTransitionFailure, Evt::risInterfaceException}));
}

TEST(PowerTestsTest, OnlyProcessorsThatSlowDownEachTimePass) {
    const struct {
        const char* name;
        std::vector<int> seconds;  // of the runs: fast, slow, slow, fast
        bool isSignificant;
    } cases[] = {
        {"Sound", {10, 12, 13, 10}, true},
        {"AsFastAsEver", {10, 10, 10, 10}, false},
        {"BusyDuringOneSlowRun", {10, 20, 10, 10}, false},
        {"BusyFromTheMiddleOn", {10, 20, 20, 20}, false},
        {"BusyUntilTheMiddle", {20, 20, 10, 10}, false},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        std::vector<bool> switches;
        std::size_t runs = 0;
        PerformanceMeasurement measurement(
            "test", 10,
            [&](bool isFast) {
                switches.push_back(isFast);
                return true;
            },
            // The benchmark comes first.
            [&](UINT64) { return boost::posix_time::seconds(runs++ == 0 ? 1 : row.seconds.at(runs - 2)); });
        RecordingFacade facade;
        EXPECT_TRUE(measurement.execute(facade));
        EXPECT_EQ(measurement.isDifferenceSignificant(), row.isSignificant);
        EXPECT_EQ(switches, (std::vector<bool>{true, false, true}));
    }
}

TEST(PowerTestsTest, ShortMeasurementsAreRepeatedWithMoreWork) {
    std::vector<UINT64> loops;
    PerformanceMeasurement measurement(
        "test", 10, [](bool) { return true; },
        [&](UINT64 count) {
            loops.push_back(count);
            // Starting the threads takes 50 ms, a loop 1 µs.
            return boost::posix_time::microseconds(50000 + count);
        });
    RecordingFacade facade;
    measurement.execute(facade);
    ASSERT_EQ(loops.size(), 6u);
    EXPECT_LT(loops[1], 5000000u);
    EXPECT_GT(loops[2], 9000000u);
    EXPECT_EQ(loops, (std::vector<UINT64>{25000, loops[1], loops[2], loops[2], loops[2], loops[2]}));

    using boost::posix_time::milliseconds;
    EXPECT_TRUE(isDifferenceSignificant("test", milliseconds(12000), milliseconds(10000)));
    EXPECT_FALSE(isDifferenceSignificant("test", milliseconds(11900), milliseconds(10000)));
    EXPECT_FALSE(isDifferenceSignificant("test", milliseconds(7000), milliseconds(10000)));
    EXPECT_FALSE(isDifferenceSignificant("test", milliseconds(0), milliseconds(0)));
    EXPECT_FALSE(isDifferenceSignificant("test", milliseconds(10000), milliseconds(0)));
}

}  // namespace
}  // namespace cpu
