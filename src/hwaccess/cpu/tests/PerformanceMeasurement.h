// Whether a fixed amount of work takes longer when the processors are slowed down.
#pragma once

#include "events/UI_Facade.h"
#include "hwaccess/cpu/tests/StressAlgorithm.h"

namespace cpu {

/// Makes the processors fast or slow. False when that failed.
typedef boost::function<bool(bool isFast)> SpeedSwitch;
/// Does the work and tells how long it took.
typedef boost::function<StressAlgorithm::Duration(UINT64 loops)> Exercise;

/// Steps 2 to 7 of a test. False when the processors didn't slow down or couldn't be switched. `signature` is
/// for log lines.
bool measureSlowDown(UI_Facade& facade, const char* signature, UINT32 benchmarkInSeconds,
                     const SpeedSwitch& switchTo, const Exercise& exercise);

}  // namespace cpu
