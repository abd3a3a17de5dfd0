// Heat under load is found whenever it comes, and never forgotten.
#include <gtest/gtest.h>

#include "hwaccess/cpu/tests/PowerTestsBench.h"
#include "support/TemporaryDirectory.h"

namespace cpu {
namespace {

TEST(ThrottleCheckTestAlgorithmTest, EachSocketThatIsHotBeforeTheStressIsNamedOnce) {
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

TEST(ThrottleCheckTestAlgorithmTest, HeatAfterTheMonitorsLastLookCounts) {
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

TEST(ThrottleCheckTestAlgorithmTest, HeatUnderLoadIsNotForgivenWhenTheNextAttemptStaysCool) {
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

TEST(ThrottleCheckTestAlgorithmTest, HeatIsToldWhateverEndsTheStress) {
    for (const bool isCanceled : {true, false}) {
        Bench bench;
        bench.server.isHot = true;
        bench.server.onCall = [&](const std::string& operation) {
            if (operation != "stress" || bench.server.calls[operation] == 1) return;
            if (isCanceled) throw Canceled();
            throw std::runtime_error(operation);
        };
        bench.test = THROTTLE_CHECK.make(bench);
        RecordingFacade facade;
        EXPECT_EQ(bench.run(facade), isCanceled);
        EXPECT_EQ(facade.events.getAllEvents(),
                  std::vector<Event>{Evt::heatTriggeredProcessorThrottling + FIRST_SOCKET});
    }
}

TEST(ThrottleCheckTestAlgorithmTest, HeatIsToldAgainThoughTheNextAttemptIsRefused) {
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

TEST(ThrottleCheckTestAlgorithmTest, ProcessorsWithoutARecordOfHeatPassWithAWarning) {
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

/// As with a limit on the host's processor time.
TEST(ThrottleCheckTestAlgorithmTest, ProcessorsThatRestMeanwhilePassWithAWarning) {
    struct IdleProcessors : FakeTimeOperations {
        boost::posix_time::time_duration getIdleTime(const std::set<UINT64>&) const override {
            return boost::posix_time::seconds(seconds += 15);  // from one look to the next
        }
        mutable int seconds = 0;
    };
    Bench bench;
    bench.time = boost::make_shared<IdleProcessors>();
    bench.test = THROTTLE_CHECK.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(), std::vector<Event>{Evt::loadInterrupted});
}

}  // namespace
}  // namespace cpu
