#include "hwaccess/cpu/tests/PerformanceMeasurement.h"

#include <boost/date_time/posix_time/posix_time.hpp>

#include <algorithm>
#include <cmath>
#include <numeric>

#include "foundation/Debugger.h"

namespace cpu {

namespace {

typedef StressAlgorithm::Duration Duration;
typedef StressAlgorithm::Durations Durations;

constexpr UINT64 BENCHMARK_LOOPS = 25000;
/// In percent: the smallest slow-down that shows that a processor changed its speed.
constexpr float SIGNIFICANT_DIFFERENCE_PERCENTAGE = 20.0f;

bool isDifferenceSignificant(const char* signature, Duration low, Duration high) {
    const auto lowMicroseconds = low.total_microseconds();
    const auto highMicroseconds = high.total_microseconds();
    if (highMicroseconds <= 0) return false;  // nothing was measured that could be compared
    const float difference = static_cast<float>(lowMicroseconds - highMicroseconds);
    const float percentage = std::fabs(difference) / static_cast<float>(highMicroseconds) * 100.0f;
    dbg::info(0) << signature << " lowPowerStressDuration=" << low
                 << ", highPerformanceStressDuration=" << high << ", differencePercentage is " << percentage
                 << std::endl;
    return percentage >= SIGNIFICANT_DIFFERENCE_PERCENTAGE && highMicroseconds < lowMicroseconds;
}

/// Each processor is compared with itself: a mean would hide the one that keeps its speed.
bool haveAllSlowedDown(const char* signature, const Durations& low, const Durations& high) {
    bool haveAll = !high.empty();
    for (std::size_t index = 0; index < high.size(); ++index)
        haveAll &= isDifferenceSignificant(signature, low.at(index), high[index]);
    return haveAll;
}

}  // namespace

bool measureSlowDown(UI_Facade& facade, const char* signature, UINT32 benchmarkInSeconds,
                     const SpeedSwitch& switchTo, const Exercise& exercise) {
    const auto log = [&](const char* text) { dbg::info(0) << signature << text << std::endl; };

    log(", Step 2: Set processor power regulator setting to high power mode.");
    if (!switchTo(true)) return false;
    facade.reportProgress(2);

    log(", Step 3: Time the duration of a stress exercise in high power mode for benchmarking.");
    const Durations benchmarks = exercise(BENCHMARK_LOOPS);
    const Duration sum = std::accumulate(benchmarks.begin(), benchmarks.end(), Duration());
    // A benchmark that took no measurable time was shorter than a microsecond.
    const float loops = static_cast<float>(benchmarkInSeconds) * 1e6f *
                        static_cast<float>(BENCHMARK_LOOPS * benchmarks.size()) /
                        static_cast<float>(std::max<long long>(sum.total_microseconds(), 1));
    dbg::info(0) << signature << ", Loops to run for stressing is " << loops << " ." << std::endl;
    facade.reportProgress(3);

    log(", Step 4: Time the duration of a stress exercise in high performance mode.");
    const Durations high = exercise(static_cast<UINT64>(loops));
    facade.reportProgress(4);

    log(", Step 5: Set processor power regulator setting to low performance mode.");
    if (!switchTo(false)) return false;
    facade.reportProgress(5);

    log(", Step 6: Time the duration of a stress exercise in low performance mode.");
    const Durations low = exercise(static_cast<UINT64>(loops));
    facade.reportProgress(6);

    log(", Step 7: Verify the difference between the stress durations was significant.");
    if (!haveAllSlowedDown(signature, low, high)) return false;
    facade.reportProgress(7);
    return true;
}

}  // namespace cpu
