#include "os/TimeOperations.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <thread>

namespace {

/// Pretends another second than the system's.
class FixedTimeOperations : public CommonTimeOperations {
public:
    std::time_t getCurrentPOSIX_Time() const override { return 86400; }
};

TEST(TimeOperationsTest, CurrentTimeIsTheLocalTimeWithoutLineEnd) {
    setenv("TZ", "ABC-1", 1);
    EXPECT_EQ(FixedTimeOperations().getCurrentTime(), "Fri Jan  2 01:00:00 1970");
    unsetenv("TZ");
    tzset();
}

TEST(TimeOperationsTest, ElapsedTimeGrowsUntilTheTimerIsRestarted) {
    const auto timer = CommonTimeOperations().createElapsedTimer();
    while (timer->getElapsedDuration() < boost::posix_time::milliseconds(20)) {
    }
    const auto beforeRestart = std::chrono::steady_clock::now();
    timer->restart();
    const std::chrono::microseconds elapsed(timer->getElapsedDuration().total_microseconds());
    EXPECT_LE(elapsed, std::chrono::steady_clock::now() - beforeRestart);
}

TEST(TimeOperationsTest, TheProcessorTimeOfOtherThreadsDoesntCount) {
    const CommonTimeOperations time;
    const boost::posix_time::milliseconds work(20);
    const auto start = time.getThreadProcessorTime();
    std::thread([&] {
        while (time.getThreadProcessorTime() < work) {
        }
    }).join();
    EXPECT_LT(time.getThreadProcessorTime() - start, work);
}

TEST(TimeOperationsTest, IdleTimeIsThatOfTheGivenProcessors) {
    const CommonTimeOperations time;
    const boost::posix_time::time_duration none;
    EXPECT_GT(time.getIdleTime({0}), none);
    EXPECT_EQ(time.getIdleTime({}), none);
}

}  // namespace
