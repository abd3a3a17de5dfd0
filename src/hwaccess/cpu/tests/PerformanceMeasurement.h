// How much slower a fixed amount of work gets when the processors are slowed down.
#pragma once

#include "hwaccess/cpu/tests/StressAlgorithm.h"
#include "tc/UI_Facade.h"

namespace cpu {

/// In percent: the smallest slow-down that shows that the processors changed their speed.
constexpr float SIGNIFICANT_DIFFERENCE_PERCENTAGE = 20.0f;

class PerformanceMeasurement {
public:
    typedef StressAlgorithm::Duration Duration;
    /// Makes the processors fast or slow. False when that failed.
    typedef boost::function<bool(bool isFast)> Switch;
    /// Does the work and tells how long it took.
    typedef boost::function<Duration(UINT64 loops)> Exercise;

    /// `signature` is for log lines.
    PerformanceMeasurement(const char* signature, UINT32 benchmarkInSeconds, const Switch& switchTo,
                           const Exercise& exercise)
        : signature(signature),
          benchmarkInSeconds(benchmarkInSeconds),
          switchTo(switchTo),
          exercise(exercise) {}

    /// Steps 2 to 6 of a test. False when the processors couldn't be switched.
    bool execute(UI_Facade& facade);
    bool isDifferenceSignificant() const;

private:
    /// So that the work takes about as long as wanted.
    void scaleLoops(Duration elapsed);
    void log(const char* text) const;

    const char* const signature;
    const UINT32 benchmarkInSeconds;
    const Switch switchTo;
    const Exercise exercise;
    UINT64 loops = 25000;
    Duration highPerformance;
    Duration lowPerformance;
};

/// The same rule by itself.
bool isDifferenceSignificant(const char* signature, StressAlgorithm::Duration low,
                             StressAlgorithm::Duration high);

}  // namespace cpu
