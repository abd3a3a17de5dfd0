#include "hwaccess/cpu/tests/PerformanceMeasurement.h"

#include <boost/date_time/posix_time/posix_time.hpp>

#include <algorithm>
#include <cmath>

#include "foundation/Debugger.h"

namespace cpu {

bool PerformanceMeasurement::execute(UI_Facade& facade) {
    log(", Step 2: Set processor power regulator setting to high power mode.");
    if (!switchTo(true)) return false;
    facade.reportProgress(2);

    log(", Step 3: Time the duration of a stress exercise in high power mode for benchmarking.");
    scaleLoops(exercise(loops));
    facade.reportProgress(3);

    log(", Step 4: Time the duration of a stress exercise in high performance mode.");
    Duration fast = exercise(loops);
    // The benchmark is so short that it measures the start of the threads more than the work.
    if (fast * 2 < boost::posix_time::seconds(benchmarkInSeconds)) {
        scaleLoops(fast);
        fast = exercise(loops);
    }
    facade.reportProgress(4);

    log(", Step 5: Set processor power regulator setting to low performance mode.");
    if (!switchTo(false)) return false;
    facade.reportProgress(5);

    log(", Step 6: Time the duration of a stress exercise in low performance mode.");
    const Duration slow = exercise(loops);
    lowPerformance = std::min(slow, exercise(loops));
    facade.reportProgress(6);

    // Other programs slow a run down, too. When they come or go during the test, a fast run shows it.
    log(", Repeat the stress exercise in high performance mode.");
    if (!switchTo(true)) return false;
    highPerformance = std::max(fast, exercise(loops));
    return true;
}

void PerformanceMeasurement::scaleLoops(Duration elapsed) {
    // A run that took no measurable time was shorter than a microsecond.
    const float microseconds = static_cast<float>(std::max<long long>(elapsed.total_microseconds(), 1));
    const float wanted = static_cast<float>(benchmarkInSeconds) * 1e6f;
    const float scaled = wanted * static_cast<float>(loops) / microseconds;
    dbg::info(0) << signature << ", Loops to run for stressing is " << scaled << " ." << std::endl;
    loops = static_cast<UINT64>(scaled);
}

void PerformanceMeasurement::log(const char* text) const {
    dbg::info(0) << signature << text << std::endl;
}

bool PerformanceMeasurement::isDifferenceSignificant() const {
    dbg::info(0) << signature
                 << ", Step 7: Verify the difference between the stress durations was significant."
                 << " lowPowerStressDuration=" << lowPerformance
                 << ", highPerformanceStressDuration=" << highPerformance << std::endl;
    return cpu::isDifferenceSignificant(signature, lowPerformance, highPerformance);
}

bool isDifferenceSignificant(const char* signature, StressAlgorithm::Duration low,
                             StressAlgorithm::Duration high) {
    const auto lowMicroseconds = low.total_microseconds();
    const auto highMicroseconds = high.total_microseconds();
    if (highMicroseconds <= 0) return false;  // nothing was measured that could be compared
    const float difference = static_cast<float>(lowMicroseconds - highMicroseconds);
    const float percentage = std::fabs(difference) / static_cast<float>(highMicroseconds) * 100.0f;
    dbg::info(0) << signature << " differencePercentage is " << percentage << std::endl;
    return percentage >= SIGNIFICANT_DIFFERENCE_PERCENTAGE && highMicroseconds < lowMicroseconds;
}

}  // namespace cpu
