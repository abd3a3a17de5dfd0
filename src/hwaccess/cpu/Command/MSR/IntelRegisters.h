// The model-specific registers of Intel processors, bit by bit from bit 0. Unnamed bits aren't interpreted.
#pragma once

#include "foundation/Types.h"

namespace cpu::MSR::Intel {

/// IA32_CLOCK_MODULATION, 0x19A.
struct ClockModulationRegister {
    UINT64 extendedDutyCycle : 1;
    UINT64 dutyCycle : 3;
    UINT64 enabled : 1;
    UINT64 : 59;
};

/// IA32_PERF_STATUS, 0x198.
struct PerformanceStatusRegister {
    UINT64 : 32;
    UINT64 voltage : 16;  // units of 1/8192 V
    UINT64 : 16;
};

/// MSR_TEMPERATURE_TARGET, 0x1A2.
struct TemperatureTargetRegister {
    UINT64 : 16;
    UINT64 target : 8;
    UINT64 : 40;
};

/// IA32_THERM_STATUS, 0x19C.
struct ThermalStatusRegister {
    UINT64 : 1;
    UINT64 thermalStatusLog : 1;
    UINT64 : 1;
    UINT64 prochotOrForceprLog : 1;
    UINT64 criticalTemperature : 1;
    UINT64 : 11;
    UINT64 digitalReadout : 7;
    UINT64 : 8;
    UINT64 readingValid : 1;
    UINT64 : 32;
};

/// IA32_PACKAGE_THERM_STATUS, 0x1B1: the core's layout without the valid bit.
struct PackageThermalStatusRegister {
    UINT64 : 1;
    UINT64 thermalStatusLog : 1;
    UINT64 : 1;
    UINT64 prochotOrForceprLog : 1;
    UINT64 criticalTemperature : 1;
    UINT64 : 11;
    UINT64 digitalReadout : 7;
    UINT64 : 41;
};

/// IA32_MISC_ENABLE, 0x1A0.
struct IA32MiscEnableRegister {
    UINT64 : 38;
    UINT64 turboModeDisabled : 1;
    UINT64 : 25;
};

}  // namespace cpu::MSR::Intel
