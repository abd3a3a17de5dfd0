// A clock that doesn't sleep: time passes only by sleeping and, if wanted, a little at each look at a timer.
#pragma once

#include <boost/make_shared.hpp>

#include <atomic>

#include "os/TimeOperations.h"

class FakeTimeOperations : public CommonTimeOperations {
public:
    /// Loops that wait by looking at a timer alone need readings that take time.
    explicit FakeTimeOperations(unsigned int millisecondsPerReading = 0)
        : clock(boost::make_shared<Clock>()), millisecondsPerReading(millisecondsPerReading) {}

    void sleepMilliseconds(unsigned int milliseconds) const override { *clock += milliseconds; }
    boost::shared_ptr<ElapsedTimer> createElapsedTimer() const override {
        return boost::make_shared<FakeElapsedTimer>(clock, millisecondsPerReading);
    }
    std::time_t getCurrentPOSIX_Time() const override { return 1000000000 + *clock / 1000; }

    /// All that has passed since the clock was made.
    long long getMilliseconds() const { return *clock; }

private:
    typedef std::atomic<long long> Clock;

    class FakeElapsedTimer : public ElapsedTimer {
    public:
        FakeElapsedTimer(const boost::shared_ptr<Clock>& clock, unsigned int millisecondsPerReading)
            : clock(clock), millisecondsPerReading(millisecondsPerReading), start(*clock) {}
        void restart() override { start = *clock; }
        boost::posix_time::time_duration getElapsedDuration() const override {
            return boost::posix_time::milliseconds((*clock += millisecondsPerReading) - start);
        }

    private:
        boost::shared_ptr<Clock> clock;
        unsigned int millisecondsPerReading;
        long long start;
    };

    boost::shared_ptr<Clock> clock;
    unsigned int millisecondsPerReading;
};
