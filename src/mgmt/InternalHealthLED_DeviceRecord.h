#pragma once

#include "foundation/Types.h"

namespace powercooling {

/// How the server's health LED hangs on the management processor's outputs.
struct InternalHealthLED_DeviceRecord {
    UINT8 unused = 0;
    UINT8 gpoIndex = 0;  // the byte of outputs
    UINT8 criticalMask = 0;
    bool criticalActiveHigh = false;
    UINT8 cautionMask = 0;
    bool cautionActiveHigh = false;
};

}  // namespace powercooling
