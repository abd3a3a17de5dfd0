#include "hwaccess/cpu/tests/StressAlgorithm.h"

#include <gtest/gtest.h>

#include "support/FakeThreadOperations.h"
#include "support/FakeTimeOperations.h"

namespace cpu {
namespace {

using boost::posix_time::milliseconds;

struct RecordingThreadOperations : FakeThreadOperations {
    boost::shared_ptr<ThreadPriorityContext> createThreadPriorityContext(ThreadPriority priority) override {
        boost::lock_guard<boost::mutex> lock(priorityMutex);
        priorities.push_back(priority);
        return boost::make_shared<ThreadPriorityContext>();
    }
    boost::mutex priorityMutex;
    std::vector<ThreadPriority> priorities;
};

/// For each thread, each look at its processor time takes a time of its own.
struct ProcessorTimes : FakeTimeOperations {
    boost::posix_time::time_duration getThreadProcessorTime() const override { return used += perLook; }
    static inline thread_local boost::posix_time::time_duration used, perLook;
};

TEST(StressAlgorithmTest, LoadsEveryProcessorOfTheSet) {
    const auto threads = boost::make_shared<RecordingThreadOperations>();
    const auto time = boost::make_shared<FakeTimeOperations>(10);  // each look at a timer takes 10 ms
    const auto simple = boost::make_shared<SimpleStressAlgorithm>(threads, time);

    simple->foregroundStress(milliseconds(0));
    EXPECT_EQ(time->getMilliseconds(), 10);
    simple->foregroundStress(milliseconds(95));
    EXPECT_EQ(time->getMilliseconds(), 110);

    MultiThreadedStressAlgorithm all(threads, LogicalProcessorSet({1, 4, 6}), simple);
    all.setPriority(LOW_PRIORITY);
    all.foregroundStress(milliseconds(50));
    std::vector<LogicalProcessorIndex> pinned = threads->takePinned();
    std::sort(pinned.begin(), pinned.end());
    EXPECT_EQ(pinned, (std::vector<LogicalProcessorIndex>{1, 4, 6}));
    EXPECT_EQ(std::count(threads->priorities.begin(), threads->priorities.end(), HIGH_PRIORITY), 2);
    EXPECT_EQ(std::count(threads->priorities.begin(), threads->priorities.end(), LOW_PRIORITY), 3);

    threads->refused = {4};
    EXPECT_THROW(all.foregroundStress(milliseconds(50)), err::SoftwareInvalidArgument);
}

TEST(StressAlgorithmTest, AnExerciseTellsTheProcessorTimeOfEachThread) {
    const auto threads = boost::make_shared<RecordingThreadOperations>();
    threads->onPinning = [](LogicalProcessorIndex index) { ProcessorTimes::perLook = milliseconds(index); };
    MultiThreadedStressAlgorithm all(
        threads, LogicalProcessorSet({1, 4, 7}),
        boost::make_shared<SimpleStressAlgorithm>(threads, boost::make_shared<ProcessorTimes>()));
    StressAlgorithm::Durations elapsed;
    all.performTimedExerciseRef(10, elapsed);
    EXPECT_EQ(elapsed, (StressAlgorithm::Durations{milliseconds(1), milliseconds(4), milliseconds(7)}));

    threads->refused = {7};
    EXPECT_THROW(all.performTimedExercise(10), err::SoftwareInvalidArgument);
}

}  // namespace
}  // namespace cpu
