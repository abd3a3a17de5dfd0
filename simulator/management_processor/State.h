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

// NAME is a value's name in the state, USUAL_NAME what it is until it is changed.
constexpr long long usualValue(int number) {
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

/// Whether a value of this name can be set.
bool isKnown(const std::string& name);

/// This starts the duty cycle's counter from 0 again: "powerCapSince" is the setting's time in nanoseconds,
/// which tells one setting from the next.
void setPowerCap(const State& state, long long watts);
/// In watts: what the server takes now, under a cap or without.
long long getPresentPower(const State& state);
/// Whether a cap is in force that is less than the processors need.
bool isCapped(const State& state);
/// Whether the processors are slower than they could be: static low power, or capped.
bool isSlowed(const State& state);
/// Whether working processors are throttled, and their logs say so.
bool isThrottled(const State& state);

/// How long the processors have worked while capped, in units of the power PIC.
long long getDutyCycle(const State& state);
/// Called when the counter is read. Until then whoever has set the cap may still be at work, which isn't a
/// load.
void startDutyCycle(const State& state);
/// Called by the simulated server while they do.
void countDutyCycle(const State& state);

}  // namespace simulator
