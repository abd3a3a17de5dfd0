#pragma once

#include "foundation/Types.h"

/// How a server's fans run at low speed, as far as that is known.
struct FanPerformanceModeSettings {
    bool enabled = false;
    bool lowSpeedState = false;
    UINT16 offset = 0;
    UINT16 upperOffset = 0;
};
