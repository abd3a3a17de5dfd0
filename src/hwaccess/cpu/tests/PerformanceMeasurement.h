// How much slower a fixed amount of work gets when the processors are slowed down.
#pragma once

#include "hwaccess/cpu/tests/StressAlgorithm.h"

namespace cpu {

/// In percent: the smallest slow-down that shows that the processors changed their speed.
constexpr float SIGNIFICANT_DIFFERENCE_PERCENTAGE = 20.0f;

class PerformanceMeasurement {
public:
    typedef StressAlgorithm::Duration Duration;
    /// Does the work and tells how long it took.
    typedef boost::function<Duration(UINT64 loops)> Exercise;

    /// `signature` is for log lines.
    PerformanceMeasurement(const char* signature, UINT32 benchmarkInSeconds, const Exercise& exercise)
        : signature(signature), benchmarkInSeconds(benchmarkInSeconds), exercise(exercise) {}

    /// Finds out how much work takes about as long as wanted at high performance.
    void benchmark();
    void runAtHighPerformance();
    void runAtLowPerformance() { lowPerformance = exercise(loops); }
    bool isDifferenceSignificant() const;

private:
    void scaleLoops(Duration elapsed);

    const char* const signature;
    const UINT32 benchmarkInSeconds;
    const Exercise exercise;
    UINT64 loops = 25000;
    Duration highPerformance;
    Duration lowPerformance;
};

/// The same rule by itself.
bool isDifferenceSignificant(const char* signature, StressAlgorithm::Duration low,
                             StressAlgorithm::Duration high);

}  // namespace cpu
