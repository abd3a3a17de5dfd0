#include "os/TimeOperations.h"

#include <gtest/gtest.h>

#include <cstdlib>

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
    const CommonTimeOperations time;
    const auto timer = time.createElapsedTimer();
    while (timer->getElapsedDuration() < boost::posix_time::milliseconds(2)) {
    }
    const auto before = timer->getElapsedDuration();
    EXPECT_GE(timer->getElapsedDuration(), before);
    timer->restart();
    EXPECT_LT(timer->getElapsedDuration(), boost::posix_time::seconds(60));
}

}  // namespace
