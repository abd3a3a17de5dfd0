#pragma once

namespace Tavo {

/// Who decides how much power the processors may use.
enum ProcessorPowerRegulatorSetting {
    NoSetting = 0,
    OSControl = 1,
    Min = 2,      // always slow
    Dynamic = 3,  // slower when idle
    Max = 4       // always fast
};

}  // namespace Tavo
