// What the simulated management processor knows: a folder with a small text file for each value, by name.
//
// The client library, quilbo and the Python module lumra answer from it and change it; the simulated server
// acts on it. Standard library only, since libraries and tools of any kind link this.
#pragma once

#include <filesystem>
#include <string>

namespace simulator {

class State {
public:
    /// Names the folder for every process on the simulated server.
    static constexpr const char* VARIABLE = "SIMULATED_MANAGEMENT_PROCESSOR";

    /// The folder of the variable. Without one every value has its default, and changes are lost.
    State();
    explicit State(const std::filesystem::path& folder);

    std::string get(const std::string& name, const std::string& otherwise = "") const;
    long long getNumber(const std::string& name, long long otherwise = 0) const;
    /// Readers see the old value or the new one, never a part.
    void set(const std::string& name, const std::string& value) const;
    void set(const std::string& name, long long value) const { set(name, std::to_string(value)); }

    /// For faults that happen a number of times: counts the value down. False when it was 0.
    bool takeOne(const std::string& name) const;

private:
    std::filesystem::path folder;
};

// Values with a usual one: NAME is the value's name in the state, USUAL_NAME what it is until it is changed.
constexpr long long usualValue(long long number) {
    return number;
}
constexpr const char* usualValue(const char* text) {
    return text;
}
#define VALUE(name, key, usual)       \
    constexpr const char* name = key; \
    constexpr auto USUAL_##name = usualValue(usual);
#include "simulator/management_processor/Values.def"
#undef VALUE

// Power. Setting the cap starts the duty cycle's counter from 0 again: "powerCapSince" is the setting's time
// in nanoseconds, which tells one setting from the next.
constexpr const char* POWER_CAP = "powerCap";                 // watts; 0 is off
constexpr const char* DUTY_CYCLE_FROZEN = "dutyCycleFrozen";  // 1: the counter doesn't count
constexpr const char* SETTINGS_KEPT = "settingsKept";         // 1: new settings are accepted, but ignored

void setPowerCap(const State& state, long long watts);
/// In watts: what the server takes now, under a cap or without.
long long getPresentPower(const State& state);
bool isCappedAtLowest(const State& state);
/// Whether the processors are slower than they could be: static low power, or the lowest cap in force.
bool isSlowed(const State& state);
/// Whether working processors are throttled, and their logs say so.
bool isThrottled(const State& state);

// Processors, and ways in which they can be faulty.
constexpr const char* TOO_HOT = "tooHot";                    // 1: they cross their heat threshold at work
constexpr const char* NEVER_SLOWED = "neverSlowed";          // 1: nothing slows them
constexpr const char* SLOWED_BACKWARDS = "slowedBackwards";  // 1: slow and fast are exchanged
constexpr const char* NEVER_THROTTLED = "neverThrottled";    // 1: the lowest cap doesn't throttle them

/// How long the processors have worked under the lowest cap, in units of the power PIC.
long long getDutyCycle(const State& state);
/// Called when the counter is read. Until then whoever has set the cap may still be at work, which isn't a
/// load.
void startDutyCycle(const State& state);
/// Called by the simulated server while they do.
void countDutyCycle(const State& state);

}  // namespace simulator
