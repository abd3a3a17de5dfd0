// The tests that change how a server works: each finds what it is for, and leaves the server as it was.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <thread>

#include "hwaccess/cpu/tests/PowerTestsBench.h"
#include "support/FailingAllocations.h"
#include "support/TemporaryDirectory.h"

namespace cpu {
namespace {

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

TEST(PowerTestsTest, AHostMayExitInASignalHandlerDuringAnyWrite) {
    const auto exitAtWrite = [](int write) {
        alarm(10);  // a lock that is taken twice would wait forever
        Bench bench;
        bench.server.onCall = [&](const std::string& operation) {
            if (operation != "echo" || bench.server.calls[operation] != write) return;
            bench.owed.payAtExit();
            std::_Exit(bench.isAsBefore() ? 0 : 1);
        };
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        bench.run(facade);
    };
    Bench bench;
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    for (int write = 1; write <= bench.server.calls["echo"] && !HasFailure(); ++write)
        EXPECT_EXIT(exitAtWrite(write), testing::ExitedWithCode(0), "") << write;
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

}  // namespace
}  // namespace cpu
