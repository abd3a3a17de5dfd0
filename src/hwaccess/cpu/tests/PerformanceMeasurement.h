// Whether a fixed amount of work takes each processor longer when they are slowed down.
#pragma once

#include "events/UI_Facade.h"
#include "hwaccess/cpu/tests/StressAlgorithm.h"

namespace cpu {

/// Makes the processors fast or slow. False when that failed.
typedef boost::function<bool(bool isFast)> SpeedSwitch;
/// Does the work and tells how long it took each processor.
typedef boost::function<StressAlgorithm::Durations(UINT64 loops)> Exercise;

/// Steps 2 to 7 of a test. False when a processor didn't slow down or they couldn't be switched. `signature`
/// is for log lines.
bool measureSlowDown(UI_Facade& facade, const char* signature, UINT32 benchmarkInSeconds,
                     const SpeedSwitch& switchTo, const Exercise& exercise);

}  // namespace cpu
