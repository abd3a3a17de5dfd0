// Where processors keep that they have been hot: the simulated server sets these bits, software clears them.
#pragma once

#include <cstdint>

/// In a plain file, registers whose numbers are less than 8 apart would share bytes.
constexpr std::uint64_t REGISTER_DISTANCE = 8;
constexpr const char* REGISTER_FILES = "/dev/cpu/*/msr";

/// How often Linux found them hot.
constexpr const char* HEAT_COUNT = "thermal_throttle/core_throttle_count";

struct ThermalLogs {
    const char* files;
    std::uint64_t offset;  // in the file
    std::uint32_t heatLog;
    std::uint32_t processorHotLog;
    bool isClearedByOne;  // otherwise by 0
};

constexpr ThermalLogs THERMAL_LOGS[] = {
    {REGISTER_FILES, 0x19C * REGISTER_DISTANCE, 1 << 1, 1 << 3, false},
    {REGISTER_FILES, 0x1B1 * REGISTER_DISTANCE, 1 << 1, 1 << 3, false},
    {"/sys/devices/pci0000:00/0000:00:1[89a-f].3/config", 0x64, 1 << 5, 0, true},
};
