// What the simulated management processor reports of the server's health, as values of its state.
//
// A list has a line for each thing, with "|" between the fields.
#pragma once

#include <sstream>
#include <string>
#include <vector>

namespace simulator {

// Watts.
constexpr const char* PRESENT_POWER = "presentPower";  // less when a cap is in force
constexpr long long USUAL_PRESENT_POWER = 310;
constexpr const char* MAXIMUM_POWER = "maximumPower";
constexpr long long USUAL_MAXIMUM_POWER = 420;
constexpr const char* MINIMUM_POWER = "minimumPower";
constexpr long long USUAL_MINIMUM_POWER = 150;
constexpr const char* IDLE_MAXIMUM_POWER = "idleMaximumPower";
constexpr long long USUAL_IDLE_MAXIMUM_POWER = 190;

constexpr const char* POWER_PIC_VERSION = "powerPicVersion";
constexpr const char* USUAL_POWER_PIC_VERSION = "1.0.9";

constexpr const char* FANS = "fans";  // label, zone, status, speed in percent
constexpr const char* USUAL_FANS =
    "Fan 1|System|OK|24\nFan 2|System|OK|24\nFan 3|CPU|OK|31\nFan 4|CPU|OK|31\n";

constexpr const char* POWER_SUPPLIES = "powerSupplies";  // label, present, status, capacity in watts
constexpr const char* USUAL_POWER_SUPPLIES =
    "Power Supply 1|Yes|Good, In Use|800\nPower Supply 2|Yes|Good, In Use|800\n";
constexpr const char* HIGH_EFFICIENCY_MODE = "highEfficiencyMode";
constexpr const char* USUAL_HIGH_EFFICIENCY_MODE = "Balanced";

// Severity, class, first and last update, count, description, and two hexadecimal numbers: class and code.
constexpr const char* EVENT_LOG = "eventLog";
constexpr const char* USUAL_EVENT_LOG =
    "Informational|Maintenance|01/15/2026 08:30|01/15/2026 08:30|1|Event log cleared.|0x21|0x01\n"
    "Caution|Power|02/03/2026 17:05|02/03/2026 17:12|2|Power supply 2 has lost its input.|0x0B|0xA1\n";

/// The lines of a list, each with its fields.
inline std::vector<std::vector<std::string>> readList(const std::string& text) {
    std::vector<std::vector<std::string>> list;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        list.emplace_back();
        for (std::string field; std::getline(fields, field, '|');) list.back().push_back(field);
    }
    return list;
}

}  // namespace simulator
