// The tests that change how a server works: each finds what it is for, and leaves the server as it was.
#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "events/Canceled.h"
#include "events/Msg.h"
#include "hwaccess/cpu/tests/ForcePowerReductionTestAlgorithm.h"
#include "hwaccess/cpu/tests/PowerStateSwitchingTestAlgorithm.h"
#include "hwaccess/cpu/tests/ThrottleCheckTestAlgorithm.h"
#include "support/FailingAllocations.h"
#include "support/FakeFileSystem.h"
#include "support/FakeThreadOperations.h"
#include "support/RecordingFacade.h"
#include "support/ServerInMemory.h"
#include "support/TemporaryDirectory.h"

namespace cpu {
namespace {

/// Frequency control as the kernel offers it: every "echo" sets a file. The limits that it shows are those in
/// force: a new one is seen after the next governor, or some time later.
class FrequencyFiles : public shell::ShellTransport {
public:
    explicit FrequencyFiles(ServerInMemory& server) : ShellTransport(nullptr), server(server) {
        write("cpuinfo_min_freq", "1");
        write("scaling_min_freq", "1");
        write("scaling_max_freq", "9");
        write("scaling_setspeed", "<unsupported>");
        write("scaling_available_governors", "performance powersave userspace");
        files->write(GOVERNOR[0], "performance\n");
        files->write(GOVERNOR[1], "powersave\n");
        files->write("/sys/devices/system/cpu/cpuidle/current_driver", "none\n");
    }
    int execute(const std::string& command) override {
        if (command.find("lsmod") != std::string::npos) return !isLoaded;
        if (command == "rmmod cpufreq_userspace") isLoaded = false;
        if (command == "modprobe cpufreq_userspace") {
            isLoaded = true;
            if (hasModule) write("scaling_available_governors", "powersave userspace performance");
        }
        const std::size_t arrow = command.find(" > /sys");
        if (arrow == std::string::npos || command.rfind("echo ", 0) != 0) return 0;
        const std::string path = command.substr(arrow + 3);
        const std::string value = command.substr(5, arrow - 5);
        const std::string directory = path.substr(0, path.rfind('/'));
        applyLimits(directory + "/scaling_");
        if (server.answer("echo").hasFailureEvents()) return 1;
        const auto read = [&](const std::string& name) {
            return files->readTextFileContents(directory + "/scaling_" + name);
        };
        if (files->readTextFileContents(path.substr(0, path.find("/cpufreq")) + "/online") == "0") return 1;
        if (path.ends_with("setspeed") && read("governor") != "userspace") return 1;
        if (path.ends_with("governor") && read("available_governors").find(value) == std::string::npos)
            return 1;
        if (path.ends_with("max_freq") && value.size() == 1 && value < read("min_freq")) return 1;
        if (path.ends_with("_freq"))
            chosenLimits[path] = value.size() > 1 ? "9" : value;
        else
            files->write(path, value + "\n");
        if (path.ends_with("governor")) applyLimits(directory + "/scaling_");
        const std::string chosen = read("governor") == "userspace"   ? read("setspeed")
                                   : read("governor") == "powersave" ? "0"
                                                                     : "9";
        const std::string minimum = std::min(std::max(read("min_freq"), minimumOfDriver), read("max_freq"));
        server.frequency = std::max(std::min(chosen, read("max_freq")), minimum)[0] - '0';
        return 0;
    }
    /// Writes a file of both processors.
    void write(const std::string& name, const std::string& text) {
        for (const char* const processor : {"cpu0", "cpu1"})
            files->write(std::string("/sys/devices/system/cpu/") + processor + "/cpufreq/" + name,
                         text + "\n");
    }
    /// Somebody's own choice for the second processor.
    void choose(const std::string& governor, const std::string& frequency) {
        files->write(GOVERNOR[1], governor + "\n");
        files->write(FREQUENCY, frequency + "\n");
    }
    std::string getGovernors() const {
        return files->readTextFileContents(GOVERNOR[0]) + " " + files->readTextFileContents(GOVERNOR[1]);
    }
    std::string getLimits() const {
        std::string limits;
        for (const char* const file : {"cpu0/cpufreq/scaling_min_freq", "cpu0/cpufreq/scaling_max_freq",
                                       "cpu1/cpufreq/scaling_min_freq", "cpu1/cpufreq/scaling_max_freq"})
            limits += files->readTextFileContents(std::string("/sys/devices/system/cpu/") + file);
        return limits;
    }

    inline static const std::string GOVERNOR[] = {"/sys/devices/system/cpu/cpu0/cpufreq/scaling_governor",
                                                  "/sys/devices/system/cpu/cpu1/cpufreq/scaling_governor"};
    static constexpr char FREQUENCY[] = "/sys/devices/system/cpu/cpu1/cpufreq/scaling_setspeed";
    static constexpr char MAXIMUM[] = "/sys/devices/system/cpu/cpu0/cpufreq/scaling_max_freq";
    const boost::shared_ptr<FakeFileSystemOperations> files = boost::make_shared<FakeFileSystemOperations>();
    std::string highest = "9";  // what heat, or the firmware, allows
    bool hasModule = true;      // with the governor "userspace"
    bool isLoaded = false;
    std::string minimumOfDriver = "1";

private:
    void applyLimits(const std::string& prefix) {
        const auto update = [&](const std::string& name, const std::string& value) {
            files->write(prefix + name, value + "\n");
            return value;
        };
        const auto read = [&](const std::string& name) {
            const auto chosen = chosenLimits.find(prefix + name);
            return chosen != chosenLimits.end() ? chosen->second : files->readTextFileContents(prefix + name);
        };
        const std::string maximum = update("max_freq", std::min(read("max_freq"), highest));
        const std::string minimum = update("min_freq", std::min(read("min_freq"), maximum));
        const std::string speed = files->readTextFileContents(prefix + "setspeed");
        if (speed.size() == 1) update("setspeed", std::clamp(speed, minimum, maximum));
    }

    ServerInMemory& server;
    std::map<std::string, std::string> chosenLimits;
};

/// Sockets of two processors each.
struct Sockets : ProcessorPackageInformationFinder {
    std::string getLogicalProcessorSlotDesignation(UINT64 processor) override {
        return std::to_string(processor / 2);
    }
};
const UserMessage FIRST_SOCKET = Msg::processorPackageN % std::string("0");
const UserMessage SECOND_SOCKET = Msg::processorPackageN % std::string("1");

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
    std::string lockedFile;
    OwedSettings owed{time, [this] { ++exitHandlers; }, boost::make_shared<FileLock>(lockedFile)};
    int exitHandlers = 0;
    TestAlgorithmPtr test;

    explicit Bench(const std::string& lockedFile = "") : lockedFile(lockedFile) {
        threads->takesTurns = true;
    }
    /// All that tests change.
    auto getSettings() const {
        return std::tuple(server.powerCap, server.regulator, frequencies->getGovernors(),
                          frequencies->getLimits());
    }
    bool isAsBefore() const {
        return getSettings() == std::tuple(400u, Tavo::Dynamic, "performance powersave", "1919");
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
};

const Kind THROTTLE_CHECK = {
    "ThrottleCheck",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<ThrottleCheckTestAlgorithm>(
            boost::ref(*bench.threads), bench.stress, bench.processors, boost::make_shared<Sockets>(),
            bench.tavo, boost::ref(*bench.time), boost::ref(bench.owed), 1, false);
    },
};
const Kind CPUFREQ = {
    "CPUFreq",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<PowerStateSwitchingTestAlgorithm>(
            boost::make_shared<PowerStateSwitchingTestAlgorithmCPUFreq>(
                boost::make_shared<ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent>(
                    bench.frequencies->files, bench.frequencies, boost::ref(bench.owed)),
                bench.stress, bench.time, boost::ref(bench.owed), 10, 250));
    },
};
const Kind QUILBO = {
    "Quilbo",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<PowerStateSwitchingTestAlgorithm>(
            boost::make_shared<PowerStateSwitchingTestAlgorithmQuilbo>(
                boost::make_shared<LogicalProcessorDeviceOperationsMap>(bench.processors), bench.time,
                bench.tavo, bench.stress, bench.threads, boost::ref(bench.owed), 10, 250));
    },
};
const Kind PROC_HOT = {
    "ProcHot",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<ForcePowerReductionTestAlgorithm>(
            boost::make_shared<ForcePowerReductionTestAlgorithmVerifierProcHot>(
                bench.stress, bench.processors, bench.tavo, boost::ref(bench.owed)));
    },
};
const Kind POWER_PIC = {
    "PowerPIC",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<ForcePowerReductionTestAlgorithm>(
            boost::make_shared<ForcePowerReductionTestAlgorithmVerifierPowerPIC>(
                bench.stress, bench.tavo, bench.threads, bench.time, boost::ref(bench.owed)));
    },
};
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
         {Evt::heatTriggeredProcessorThrottling + FIRST_SOCKET}},
        {"Unwatched",
         THROTTLE_CHECK,
         [](ServerInMemory& server) { server.heatIsUnreadable = true; },
         {Evt::operationException, Evt::operationException}},
        {"HeatLogsRefused",
         THROTTLE_CHECK,
         [](ServerInMemory& server) { server.refused["resetHeatThresholdStatus"] = 1 << 30; },
         {Evt::risInterfaceException}},
        {"FrequencyWithoutEffect",
         CPUFREQ,
         [](ServerInMemory& server) { server.ignoresPower = true; },
         {Evt::powerStateTransitionFailure}},
        {"GovernorsRefused",
         CPUFREQ,
         [](ServerInMemory& server) { server.refused["echo"] = 1 << 30; },
         {Evt::shellCommandFailure + Msg::actualExpected % 1 % 0 +
          Msg::command % (std::string("echo userspace > ") + FrequencyFiles::GOVERNOR[0])}},
        {"RegulatorWithoutEffect",
         QUILBO,
         [](ServerInMemory& server) {
             server.ignoresPower = true;
             server.heatThresholdExceeded = true;  // long ago
             server.refused["resetHeatThresholdStatus"] = 1 << 30;
         },
         {Evt::powerStateTransitionFailure}},
        {"TooHotForTheRegulator",
         QUILBO,
         [](ServerInMemory& server) { server.ignoresPower = server.isHot = true; },
         {Evt::heatTriggeredProcessorThrottling}},
        {"RegulatorWithoutName",
         QUILBO,
         [](ServerInMemory& server) { server.regulator = Tavo::NoSetting; },
         {Evt::powerSettingNotRead + Msg::powerRegulator, Evt::didNotReceiveValidResponse}},
        {"CapWithoutEffect",
         PROC_HOT,
         [](ServerInMemory& server) { server.ignoresPower = true; },
         {Evt::processorThrottleStressTestFailed, Evt::processorThrottleStressTestFailed}},
        {"ThrottledBeforeTheCap",
         PROC_HOT,
         [](ServerInMemory& server) { server.throttlesAlways = true; },
         {Evt::heatTriggeredPrematureProcessorThrottling, Evt::heatTriggeredPrematureProcessorThrottling}},
        {"ThrottledBeforeTheCapUnderALockedKernel",
         PROC_HOT,
         [](ServerInMemory& server) {
             server.throttlesAlways = true;
             server.onCall = [&](const std::string& operation) {
                 if (operation == "resetProcessorThrottledStatus")
                     server.refused[operation] = server.isThrottled;
             };
         },
         {Evt::heatTriggeredPrematureProcessorThrottling, Evt::heatTriggeredPrematureProcessorThrottling}},
        {"CounterWithoutEffect",
         POWER_PIC,
         [](ServerInMemory& server) { server.ignoresPower = true; },
         {Evt::processorThrottleStressTestFailed + Msg::powerControllerCountedNothing}},
        {"CapNeverInForce",
         PROC_HOT,
         [](ServerInMemory& server) { server.keepsPowerCap = true; },
         {Evt::powerSettingNotChanged + Msg::powerCap, Evt::powerCapWithoutEffect}},
        {"CapNeverInForceNorCounted",
         POWER_PIC,
         [](ServerInMemory& server) { server.keepsPowerCap = true; },
         {Evt::powerSettingNotChanged + Msg::powerCap, Evt::powerCapWithoutEffect}},
        {"NoLowestCap",
         PROC_HOT,
         [](ServerInMemory& server) { server.offeredPowerCap = 0; },
         {Evt::powerSettingNotRead + Msg::lowestPowerCap, Evt::didNotReceiveValidResponse}},
        {"ThrottledWhenIdle",
         POWER_PIC,
         [](ServerInMemory& server) { server.onCall = [&](const std::string&) { server.dutyCycle = 1; }; },
         {Evt::averagePowerCapDutyCycleResetFailed}},
        {"CounterUnreadable",
         POWER_PIC,
         [](ServerInMemory& server) { server.refused["getCounters"] = 1 << 30; },
         {Evt::powerCountersNotRead, Evt::risInterfaceException}},
        {"ThrottlingLogsRefused",
         PROC_HOT,
         [](ServerInMemory& server) { server.refused["resetProcessorThrottledStatus"] = 1 << 30; },
         {Evt::risInterfaceException}},
        {"CapUnreadable",
         PROC_HOT,
         [](ServerInMemory& server) { server.refused["getPowerCap"] = 1 << 30; },
         {Evt::powerSettingNotRead + Msg::powerCap, Evt::risInterfaceException}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        row.misbehave(bench.server);
        const auto settings = bench.getSettings();
        bench.test = row.kind.make(bench);
        for (int attempt = 1; attempt <= 2; ++attempt) {
            RecordingFacade facade;
            bench.run(facade);
            EXPECT_EQ(facade.events.getAllEvents(), row.events);
            EXPECT_EQ(bench.getSettings(), settings);
        }
    }
}

TEST(PowerTestsTest, ACounterMayAnswerLateWhenAnotherProgramHoldsItUp) {
    Bench bench;
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "getCounters" && bench.server.calls[operation] == 1)
            bench.time->sleepMilliseconds(40000);
    };
    bench.test = POWER_PIC.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_FALSE(facade.events.hasFailureEvents());
}

TEST(PowerTestsTest, ACounterMayFollowTheServerLate) {
    Bench bench;
    long long stressed = 0;
    bench.server.onCall = [&](const std::string& operation) {
        const long long now = bench.time->getMilliseconds();
        if (operation == "stress") stressed = now;
        if (operation == "getCounters")
            bench.server.dutyCycle = stressed ? now > stressed + 12500 : bench.server.calls[operation] < 9;
    };
    bench.test = POWER_PIC.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_FALSE(facade.events.hasFailureEvents());
}

TEST(PowerTestsTest, ASettingThatOnlyAWriteMakesReadableIsPutBack) {
    Bench bench;
    // The management library isn't believed after it has refused a change, until one works.
    bool isBelieved = true;
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "setRegulator") isBelieved = bench.server.calls[operation] != 3;
        if (operation.ends_with("Regulator")) bench.server.refused[operation] = !isBelieved;
    };
    bench.test = QUILBO.make(bench);
    for (const bool isPutBack : {false, true}) {
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_EQ(bench.isAsBefore(), isPutBack);
        EXPECT_EQ(facade.events.hasFailureEvents(), !isPutBack);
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
            EXPECT_TRUE(call > 1 || bench.time->getMilliseconds() < 10000) << "goes on";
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
            throwing.server.throwing = operation;
            throwing.run(facade);
            EXPECT_TRUE(throwing.isAsBefore()) << operation << " throws";
        }
    }
}

TEST(PowerTestsTest, WhatStaysChangedIsReportedAndPutBackByTheNextTest) {
    const struct {
        const char* name;
        void (*begin)(ServerInMemory&, const std::string& operation);
    } ways[] = {
        {"is refused",
         [](ServerInMemory& server, const std::string& operation) { server.refused[operation] = 1 << 30; }},
        {"throws", [](ServerInMemory& server, const std::string& operation) { server.throwing = operation; }},
        {"loses its answers",
         [](ServerInMemory& server, const std::string& operation) { server.losingAnswers = operation; }},
    };
    int owed = 0;
    for (const Kind& kind : ALL)
        for (const char* const operation : {"setRegulator", "setPowerCap", "echo"})
            for (const auto& way : ways)
                for (int first = 1;; ++first) {  // from this call on
                    SCOPED_TRACE(std::string(kind.name) + ": " + operation + " " + way.name + " from call " +
                                 std::to_string(first));
                    Bench bench;
                    bench.server.onCall = [&](const std::string& called) {
                        if (called == operation && bench.server.calls[called] == first)
                            way.begin(bench.server, called);
                    };
                    bench.test = kind.make(bench);
                    RecordingFacade facade;
                    bench.run(facade);
                    if (bench.server.calls[operation] < first) break;
                    const bool isOwed = bench.owed.getReport().getEventCount() != 0;
                    EXPECT_NE(bench.isAsBefore(), isOwed);
                    // Told once, though it may also keep the setting from being put back.
                    EXPECT_LE(facade.events.getEventsByKeyOf(Evt::powerSettingNotChanged).size(), 1u);
                    if (isOwed) {
                        ++owed;
                        EXPECT_TRUE(facade.events.hasFailureEvents());
                    }

                    bench.server.onCall = nullptr;
                    bench.server.refused.clear();
                    bench.server.throwing = bench.server.losingAnswers = "";
                    bench.test = PROC_HOT.make(bench);
                    RecordingFacade next;
                    bench.run(next);
                    EXPECT_FALSE(next.events.hasFailureEvents());
                    EXPECT_TRUE(bench.isAsBefore());
                }
    EXPECT_GT(owed, 10);
}

/// Lets a run end with the lowest cap in force, which nobody could take back, nor even read.
void leaveCapped(Bench& bench, bool isReadable = true) {
    bench.server.onCall = [&, isReadable](const std::string& operation) {
        if (operation != "setPowerCap") return;
        if (bench.server.powerCap < 400) bench.server.refused[operation] = 3;
        if (!isReadable) bench.server.refused["getPowerCap"] = 1;
    };
    bench.test = PROC_HOT.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    bench.server.onCall = nullptr;
    bench.server.refused.clear();
    ASSERT_EQ(bench.server.powerCap, ServerInMemory::LOWEST_POWER_CAP);
}

TEST(PowerTestsTest, ATestDoesNothingAsLongAsAnEarlierOneOwes) {
    Bench bench;
    leaveCapped(bench);
    bench.server.refused["setPowerCap"] = 1 << 30;
    bench.server.calls.clear();
    bench.test = QUILBO.make(bench);
    RecordingFacade facade;
    const long long start = bench.time->getMilliseconds();
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              (std::vector<Event>{Evt::powerSettingNotChanged + Msg::powerCap, Evt::risInterfaceException}));
    EXPECT_EQ(bench.server.calls["setPowerCap"], 3);
    EXPECT_EQ(bench.time->getMilliseconds() - start, 4000);
    EXPECT_EQ(bench.server.calls["getRegulator"] + bench.server.calls["stress"], 0);
    EXPECT_EQ(bench.owed.getReport().getAllEvents(),
              std::vector<Event>{Evt::serverStaysChanged +
                                 Msg::powerCapStays % std::string("180") % std::string("400")});
}

TEST(PowerTestsTest, WhatSomebodyHasChosenSinceStays) {
    // Where nobody could read what the server had made of the lowest cap, that is taken for it.
    for (const auto& [isReadable, expected] : {std::pair(true, 184u), {false, 400u}}) {
        Bench bench;
        leaveCapped(bench, isReadable);
        bench.server.powerCap = 184;
        bench.test = THROTTLE_CHECK.make(bench);
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_FALSE(facade.events.hasFailureEvents());
        EXPECT_EQ(bench.server.powerCap, expected);
    }
}

TEST(PowerTestsTest, NothingIsOwedForASettingThatWasWantedAnyway) {
    Bench bench;
    bench.server.regulator = Tavo::Max;
    bench.server.refused["setRegulator"] = 1 << 30;
    bench.test = THROTTLE_CHECK.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_FALSE(facade.events.hasFailureEvents());
}

TEST(PowerTestsTest, AHostThatExitsInTheMiddleLeavesTheServerAsItWas) {
    struct ExitingHost : RecordingFacade {
        explicit ExitingHost(Bench& bench) : bench(bench) {}
        void reportProgress(unsigned int) override {
            if (bench.isAsBefore()) return;
            EXPECT_GT(bench.exitHandlers, 0);
            bench.owed.payAtExit();
        }
        Bench& bench;
    };
    for (const Kind& kind : ALL) {
        SCOPED_TRACE(kind.name);
        Bench bench;
        bench.test = kind.make(bench);
        ExitingHost facade(bench);
        EXPECT_TRUE(bench.run(facade));
        EXPECT_TRUE(bench.isAsBefore());
    }
}

TEST(PowerTestsTest, AHostThatExitsOnAnotherThreadWaitsForTheChangeInProgress) {
    struct Host : RecordingFacade {
        void reportProgress(unsigned int) override {
            if (exit.joinable()) exit.join();
        }
        std::thread exit;
    };
    Bench bench;
    Host host;
    bench.server.onCall = [&](const std::string& operation) {
        if (operation != "setPowerCap" || host.exit.joinable()) return;
        EXPECT_GT(bench.exitHandlers, 0);
        host.exit = std::thread([&] { bench.owed.payAtExit(); });
        const ServerSetting powerCap = powerCapOf(bench.tavo);
        EXPECT_THROW(while (true) bench.owed.save(powerCap), Canceled);
    };
    bench.test = PROC_HOT.make(bench);
    EXPECT_TRUE(bench.run(host));
    EXPECT_TRUE(bench.isAsBefore());
}

TEST(PowerTestsTest, AForkedChildThatExitsPaysNothing) {
    Bench bench;
    leaveCapped(bench);
    bench.server.calls.clear();
    EXPECT_EXIT(
        {
            bench.owed.payAtExit();
            std::_Exit(bench.server.calls["setPowerCap"]);
        },
        testing::ExitedWithCode(0), "");
    bench.owed.payAtExit();
    EXPECT_TRUE(bench.isAsBefore());
}

TEST(PowerTestsTest, NoTestPassesOnAServerThatStaysChanged) {
    for (const Kind& kind : ALL) {
        const auto results = getResultsOf([&] {
            Bench bench;
            bench.test = kind.make(bench);
            RecordingFacade facade;
            const bool wasCanceled = bench.run(facade);
            const bool hasPassed = !wasCanceled && !facade.events.hasFailureEvents();
            // Looking needs memory, too.
            return std::pair(hasPassed, bench.isAsBefore() || bench.isAsBefore());
        });
        EXPECT_TRUE(results.count({true, true}));
        EXPECT_FALSE(results.count({true, false})) << kind.name;
    }
}

TEST(PowerTestsTest, GovernorsAreChangedOnlyWhenAllCanBePutBack) {
    const std::string processor = "/sys/devices/system/cpu/cpu2/";
    const struct {
        const char* name;
        std::map<std::string, std::string> files;
        bool passes;
    } cases[] = {
        {"SwitchedOff", {{"online", "0\n"}}, true},
        {"Missing", {{"online", "1\n"}}, false},
        {"Empty", {{"cpufreq/scaling_governor", "\n"}}, false},
        {"NoWord", {{"cpufreq/scaling_governor", "performance; reboot\n"}}, false},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        for (const auto& [name, contents] : row.files)
            bench.frequencies->files->write(processor + name, contents);
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_EQ(facade.events.hasFailureEvents(), !row.passes);
        EXPECT_EQ(bench.server.calls["echo"] != 0, row.passes);
        EXPECT_TRUE(bench.isAsBefore());
    }
}

TEST(PowerTestsTest, FrequenciesChangeOnEveryDriverAndWithEveryLimit) {
    const struct {
        const char* name;
        const char* governors;
        bool hasModule;
        const char* minimum;
        const char* minimumOfDriver;
    } cases[] = {
        {"MinimumRaised", "performance powersave userspace", true, "9", "1"},
        {"MinimumOfDriverRaised", "performance powersave userspace", true, "1", "9"},
        {"GovernorInAModule", "performance powersave", true, "1", "1"},
        {"NoGovernorForIt", "performance powersave", false, "1", "1"},
        {"NoGovernorForItAndMinimumRaised", "performance powersave", false, "9", "1"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        bench.frequencies->write("scaling_available_governors", row.governors);
        bench.frequencies->write("scaling_min_freq", row.minimum);
        bench.frequencies->hasModule = row.hasModule;
        bench.frequencies->minimumOfDriver = row.minimumOfDriver;
        const auto settings = bench.getSettings();
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_FALSE(facade.events.hasFailureEvents());
        EXPECT_EQ(bench.getSettings(), settings);
        EXPECT_FALSE(bench.frequencies->isLoaded);
    }
}

TEST(PowerTestsTest, AFrequencyThatTheUserHasChosenIsPutBack) {
    Bench bench;
    bench.frequencies->choose("userspace", "5");
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.frequencies->getGovernors(), "performance userspace");
    EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::FREQUENCY), "5");
}

TEST(PowerTestsTest, AFrequencyEndsWithTheGovernorThatLeftItToTheUser) {
    Bench bench;
    bench.frequencies->choose("userspace", "5");
    bench.server.onCall = [&](const std::string& operation) {
        if (bench.server.frequency == 1) bench.server.refused[operation] = 1 << 30;
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 1u);

    bench.server.onCall = nullptr;
    bench.server.refused.clear();
    bench.frequencies->choose("powersave", "<unsupported>");
    RecordingFacade next;
    bench.run(next);
    EXPECT_FALSE(next.events.hasFailureEvents());
    EXPECT_TRUE(bench.isAsBefore());
}

TEST(PowerTestsTest, AGovernorThatIsPickedDuringATestKeepsNoOtherFromRunning) {
    Bench bench;
    bench.frequencies->choose("userspace", "5");
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "stress" && bench.server.frequency == 9)
            bench.frequencies->choose("powersave", "<unsupported>");
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::shellCommandFailure + Msg::actualExpected % 1 % 0 +
                                 Msg::command % (std::string("echo 1 > ") + FrequencyFiles::FREQUENCY)});
    EXPECT_TRUE(bench.isAsBefore());

    bench.server.onCall = nullptr;
    RecordingFacade next;
    bench.run(next);
    EXPECT_FALSE(next.events.hasFailureEvents());
    EXPECT_TRUE(bench.isAsBefore());
}

TEST(PowerTestsTest, AChosenFrequencyIsPutBackByTheNextTestThoughALimitHasMovedIt) {
    Bench bench;
    bench.frequencies->write("scaling_min_freq", "3");
    bench.frequencies->choose("userspace", "5");
    bench.server.onCall = [&](const std::string& operation) {
        // From the putting back of the frequency on.
        if (bench.server.frequency == 3) bench.server.refused[operation] = 1 << 30;
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::FREQUENCY), "3");

    bench.server.onCall = nullptr;
    bench.server.refused.clear();
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::FREQUENCY), "5");
}

TEST(PowerTestsTest, OnlyALimitThatSomebodyHasChosenIsPutBack) {
    const struct {
        const char* name;
        const char* chosen;
        const char* before;  // what the server allows
        const char* during;
        const char* afterwards;
    } cases[] = {
        {"Chosen", "7", "9", "9", "7"},
        {"HotAllTheTime", "9", "6", "6", "9"},
        {"HotInBetween", "9", "9", "6", "9"},
        {"ChosenAndHotInBetween", "7", "9", "6", "7"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        bench.frequencies->highest = row.before;
        bench.frequencies->execute(std::string("echo ") + row.chosen + " > " + FrequencyFiles::MAXIMUM);
        bench.frequencies->execute(std::string("echo performance > ") + FrequencyFiles::GOVERNOR[0]);
        bench.server.onCall = [&](const std::string& operation) {
            if (operation == "stress") bench.frequencies->highest = row.during;
        };
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_FALSE(facade.events.hasFailureEvents());
        bench.frequencies->highest = "9";
        bench.frequencies->execute(std::string("echo performance > ") + FrequencyFiles::GOVERNOR[0]);
        EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::MAXIMUM), row.afterwards);
    }
}

TEST(PowerTestsTest, AProcessorThatIsSwitchedOffDuringATestHindersNoOther) {
    const std::string online = "/sys/devices/system/cpu/cpu1/online";
    Bench bench;
    bench.frequencies->files->write(online, "1\n");
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "stress" && bench.server.frequency == 1)
            bench.frequencies->files->write(online, "0\n");
    };
    bench.test = CPUFREQ.make(bench);
    const Event missing = Evt::logicalProcessorMissing + Msg::logicalProcessorN % std::string("1");
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_TRUE(facade.events.hasFailureEvents());
    for (const Event& event : facade.events) EXPECT_EQ(event, missing);

    for (const Kind& kind : ALL) {
        SCOPED_TRACE(kind.name);
        bench.test = kind.make(bench);
        RecordingFacade next;
        bench.run(next);
        EXPECT_FALSE(next.events.hasFailureEvents());
        EXPECT_EQ(bench.owed.getReport().getEventCount(), 1u);
    }
    const long long start = bench.time->getMilliseconds();
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.time->getMilliseconds(), start);

    bench.frequencies->files->write(online, "1\n");
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 0u);
    EXPECT_TRUE(bench.isAsBefore());
}

TEST(PowerTestsTest, OneHostAtATimeChangesAServer) {
    const TemporaryDirectory directory;
    const std::string path = directory.write("file", "");
    Bench bench(path);
    Bench other(path);
    const auto runOther = [&] {
        other.test = THROTTLE_CHECK.make(other);
        RecordingFacade facade;
        other.run(facade);
        return facade.events.getAllEvents();
    };
    const std::vector<Event> refused = {Evt::anotherTestChangesPower};
    bench.server.onCall = [&](const std::string& operation) {
        if (operation != "stress") return;
        EXPECT_EQ(runOther(), refused);
    };
    bench.test = THROTTLE_CHECK.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_FALSE(facade.events.hasFailureEvents());
    EXPECT_EQ(runOther(), std::vector<Event>());

    leaveCapped(bench);
    EXPECT_EQ(runOther(), refused);
    bench.owed.pay();
    EXPECT_EQ(runOther(), std::vector<Event>());
}

TEST(PowerTestsTest, EachSocketThatIsHotBeforeTheStressIsNamedOnce) {
    Bench bench;
    bench.processors[2] = boost::make_shared<InMemoryProcessor>(bench.server);
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "wasHeatThresholdExceeded") bench.server.heatThresholdExceeded = true;
    };
    bench.test = THROTTLE_CHECK.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              (std::vector<Event>{
                  Evt::heatThresholdExceededPriorToTesting + FIRST_SOCKET + SECOND_SOCKET,
                  Evt::heatTriggeredProcessorThrottling + FIRST_SOCKET + SECOND_SOCKET,
              }));
    EXPECT_EQ(bench.server.calls["stress"], 0);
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
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::heatTriggeredProcessorThrottling + FIRST_SOCKET});
    EXPECT_FALSE(bench.server.heatThresholdExceeded);
}

TEST(PowerTestsTest, HeatUnderLoadIsNotForgivenWhenTheNextAttemptStaysCool) {
    Bench bench;
    bench.test = THROTTLE_CHECK.make(bench);
    for (const bool isHot : {true, false}) {
        bench.server.isHot = isHot;
        bench.server.calls.clear();
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_EQ(facade.events.getAllEvents(),
                  std::vector<Event>{Evt::heatTriggeredProcessorThrottling + FIRST_SOCKET});
        EXPECT_EQ(bench.server.calls["stress"] != 0, isHot);
    }
}

TEST(PowerTestsTest, ProcessorsWithoutARecordOfHeatPassWithAWarning) {
    struct WithoutRecord : InMemoryProcessor {
        using InMemoryProcessor::InMemoryProcessor;
        EventStatus wasHeatThresholdExceeded(bool&) override { return Evt::heatNotRecorded; }
    };
    Bench bench;
    for (const UINT64 processor : {1, 2, 3})
        bench.processors[processor] = boost::make_shared<WithoutRecord>(bench.server);
    bench.test = THROTTLE_CHECK.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::heatNotRecorded + FIRST_SOCKET + SECOND_SOCKET});
    EXPECT_FALSE(facade.events.hasFailureEvents());
    EXPECT_GE(bench.time->getMilliseconds(), 120000);  // a minute of stress, and one of looks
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

TEST(PowerTestsTest, TheSameWorkMustTakeAFifthLongerOnEachSlowProcessor) {
    using boost::posix_time::milliseconds;
    const struct {
        int fast;  // in milliseconds, beside a processor that gets three times as slow
        int slow;
        bool isSlowDown;
    } cases[] = {
        {10000, 12000, true}, {10000, 11900, false}, {10000, 7000, false}, {0, 0, false}, {0, 10000, false},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::to_string(row.fast) + " and " + std::to_string(row.slow));
        bool isFast = false;
        std::vector<UINT64> loops;
        RecordingFacade facade;
        const bool isSlowDown = measureSlowDown(
            facade, "test", 10,
            [&](bool newState) {
                isFast = newState;
                return true;
            },
            [&](UINT64 count) -> StressAlgorithm::Durations {
                loops.push_back(count);
                if (loops.size() == 1) return {milliseconds(200), milliseconds(800)};
                if (isFast) return {milliseconds(5000), milliseconds(row.fast)};
                return {milliseconds(15000), milliseconds(row.slow)};
            });
        EXPECT_EQ(isSlowDown, row.isSlowDown);
        EXPECT_EQ(loops, (std::vector<UINT64>{25000, 500000, 500000}));
    }
}

TEST(PowerTestsTest, ALimitThatNobodyHasChosenEndsWithItsReason) {
    const struct {
        const char* name;
        const char* before;
        const char* afterHighPhase;
        unsigned int cancelAtCall;
    } cases[] = {
        {"HotAndCanceledInTheFastHalf", "6", "6", 3},
        {"LimitedToTheLowest", "1", "1", 0},
        {"HotAtTheStartOnly", "6", "9", 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        bench.frequencies->highest = row.before;
        bench.frequencies->execute(std::string("echo 2147483647 > ") + FrequencyFiles::MAXIMUM);
        bench.frequencies->execute(std::string("echo performance > ") + FrequencyFiles::GOVERNOR[0]);
        bench.server.onCall = [&](const std::string& operation) {
            if (operation == "stress") bench.frequencies->highest = row.afterHighPhase;
        };
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        facade.cancelAtCall = row.cancelAtCall;
        bench.run(facade);
        bench.frequencies->highest = "9";
        bench.frequencies->execute(std::string("echo performance > ") + FrequencyFiles::GOVERNOR[0]);
        EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::MAXIMUM), "9");
    }
}

TEST(PowerTestsTest, HeatIsToldAgainThoughTheRegulatorCantBePutBack) {
    Bench bench;
    bench.server.isHot = true;
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "stress") bench.server.refused["setRegulator"] = 1 << 30;
    };
    bench.test = THROTTLE_CHECK.make(bench);
    for (int attempt = 1; attempt <= 2; ++attempt) {
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_TRUE(facade.events.hasEventWithKeyOf(Evt::heatTriggeredProcessorThrottling)) << attempt;
    }
}

TEST(PowerTestsTest, HeatIsToldAgainThoughAnotherHostTests) {
    const TemporaryDirectory directory;
    const std::string path = directory.write("file", "");
    Bench bench(path);
    FileLock other(path);
    bench.server.isHot = true;
    bench.test = THROTTLE_CHECK.make(bench);
    for (int attempt = 1; attempt <= 2; ++attempt) {
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_TRUE(facade.events.hasEventWithKeyOf(Evt::heatTriggeredProcessorThrottling)) << attempt;
        EXPECT_TRUE(other.take());
    }
}

TEST(PowerTestsTest, AMinimumIsPutBackThoughHeatHidesIt) {
    const std::string online = "/sys/devices/system/cpu/cpu1/online";
    Bench bench;
    bench.frequencies->files->write(online, "1\n");
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "stress" && bench.server.frequency == 9)
            bench.frequencies->files->write(online, "0\n");
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 1u);
    bench.server.onCall = nullptr;
    bench.frequencies->files->write(online, "1\n");
    bench.frequencies->highest = "6";
    bench.frequencies->execute("echo userspace > " + FrequencyFiles::GOVERNOR[1]);
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 0u);
    bench.frequencies->highest = "9";
    bench.frequencies->execute("echo powersave > " + FrequencyFiles::GOVERNOR[1]);
    bench.frequencies->execute("echo performance > " + FrequencyFiles::GOVERNOR[0]);
    EXPECT_EQ(bench.frequencies->getLimits(), "1919");
}

}  // namespace
}  // namespace cpu
