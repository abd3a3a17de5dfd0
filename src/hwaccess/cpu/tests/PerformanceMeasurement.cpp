#include "hwaccess/cpu/tests/PerformanceMeasurement.h"

#include <boost/date_time/posix_time/posix_time.hpp>

#include <algorithm>
#include <cmath>

#include "foundation/Debugger.h"

namespace cpu {

namespace {

typedef StressAlgorithm::Duration Duration;

constexpr UINT64 BENCHMARK_LOOPS = 25000;
/// In percent: the smallest slow-down that shows that the processors changed their speed.
constexpr float SIGNIFICANT_DIFFERENCE_PERCENTAGE = 20.0f;

bool isDifferenceSignificant(const char* signature, Duration low, Duration high) {
    const auto lowMicroseconds = low.total_microseconds();
    const auto highMicroseconds = high.total_microseconds();
    if (highMicroseconds <= 0) return false;  // nothing was measured that could be compared
    const float difference = static_cast<float>(lowMicroseconds - highMicroseconds);
    const float percentage = std::fabs(difference) / static_cast<float>(highMicroseconds) * 100.0f;
    dbg::info(0) << signature << " differencePercentage is " << percentage << std::endl;
    return percentage >= SIGNIFICANT_DIFFERENCE_PERCENTAGE && highMicroseconds < lowMicroseconds;
}

}  // namespace

bool measureSlowDown(UI_Facade& facade, const char* signature, UINT32 benchmarkInSeconds,
                     const SpeedSwitch& switchTo, const Exercise& exercise) {
    const auto log = [&](const char* text) { dbg::info(0) << signature << text << std::endl; };

    log(", Step 2: Set processor power regulator setting to high power mode.");
    if (!switchTo(true)) return false;
    facade.reportProgress(2);

    log(", Step 3: Time the duration of a stress exercise in high power mode for benchmarking.");
    // A benchmark that took no measurable time was shorter than a microsecond.
    const auto benchmark = std::max<long long>(exercise(BENCHMARK_LOOPS).total_microseconds(), 1);
    const float loops = static_cast<float>(benchmarkInSeconds) * 1e6f * static_cast<float>(BENCHMARK_LOOPS) /
                        static_cast<float>(benchmark);
    dbg::info(0) << signature << ", Loops to run for stressing is " << loops << " ." << std::endl;
    facade.reportProgress(3);

    log(", Step 4: Time the duration of a stress exercise in high performance mode.");
    const Duration high = exercise(static_cast<UINT64>(loops));
    facade.reportProgress(4);

    log(", Step 5: Set processor power regulator setting to low performance mode.");
    if (!switchTo(false)) return false;
    facade.reportProgress(5);

    log(", Step 6: Time the duration of a stress exercise in low performance mode.");
    const Duration low = exercise(static_cast<UINT64>(loops));
    facade.reportProgress(6);

    dbg::info(0) << signature
                 << ", Step 7: Verify the difference between the stress durations was significant."
                 << " lowPowerStressDuration=" << low << ", highPerformanceStressDuration=" << high
                 << std::endl;
    if (!isDifferenceSignificant(signature, low, high)) return false;
    facade.reportProgress(7);
    return true;
}

}  // namespace cpu
