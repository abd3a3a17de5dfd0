#pragma once

#include <algorithm>
#include <iterator>
#include <string>

namespace Tavo {

/// Who decides how much power the processors may use.
enum ProcessorPowerRegulatorSetting {
    NoSetting = 0,
    OSControl = 1,
    Min = 2,      // always slow
    Dynamic = 3,  // slower when idle
    Max = 4       // always fast
};

/// The management library's words, in the order of the settings.
inline constexpr const char* SETTING_NAMES[] = {"NoSetting", "OSControl", "Min", "Dynamic", "Max"};

inline const char* nameOf(ProcessorPowerRegulatorSetting setting) {
    return SETTING_NAMES[setting <= Max ? setting : NoSetting];
}

/// NoSetting for any other word.
inline ProcessorPowerRegulatorSetting settingOf(const std::string& name) {
    const auto found = std::find(std::begin(SETTING_NAMES), std::end(SETTING_NAMES), name);
    return found == std::end(SETTING_NAMES)
               ? NoSetting
               : static_cast<ProcessorPowerRegulatorSetting>(found - std::begin(SETTING_NAMES));
}

}  // namespace Tavo
