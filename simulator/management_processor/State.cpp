#include "simulator/management_processor/State.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <sstream>

namespace simulator {

namespace {

constexpr const char* POWER_CAP_SINCE = "powerCapSince";
constexpr const char* DUTY_CYCLE = "dutyCycle";  // the setting that it was counted under, and the count

void setDutyCycle(const State& state, long long since, long long count) {
    state.set(DUTY_CYCLE, std::to_string(since) + " " + std::to_string(count));
}

/// None when it hasn't started yet under this setting.
std::optional<long long> findDutyCycle(const State& state, long long since) {
    std::istringstream counted(state.get(DUTY_CYCLE));
    long long countedSince = 0;
    long long count = 0;
    counted >> countedSince >> count;
    return countedSince == since ? std::optional(count) : std::nullopt;
}

}  // namespace

State::State() {
    if (const char* const path = std::getenv(VARIABLE)) folder = path;
}

State::State(const std::filesystem::path& folder) : folder(folder) {}

std::string State::get(const std::string& name, const std::string& otherwise) const {
    if (folder.empty()) return otherwise;
    std::ifstream file(folder / name, std::ios_base::binary);
    if (!file) return otherwise;
    std::ostringstream value;
    value << file.rdbuf();
    return value.str();
}

long long State::getNumber(const std::string& name, long long otherwise) const {
    const std::string text = get(name);
    return text.empty() ? otherwise : std::stoll(text);
}

void State::set(const std::string& name, const std::string& value) const {
    if (folder.empty()) return;
    static std::atomic<unsigned int> counter;
    const std::filesystem::path draft =
        folder / ("." + name + "." + std::to_string(::getpid()) + "." + std::to_string(++counter));
    std::ofstream(draft, std::ios_base::binary) << value;
    std::filesystem::rename(draft, folder / name);
}

bool State::takeOne(const std::string& name) const {
    const long long left = getNumber(name);
    if (left <= 0) return false;
    set(name, left - 1);
    return true;
}

bool isKnown(const std::string& name) {
    static constexpr std::string_view KEYS[] = {
#define VALUE(name, key, usual) key,
#include "simulator/management_processor/Values.def"
#undef VALUE
    };
    return std::any_of(std::begin(KEYS), std::end(KEYS), [&](std::string_view key) {
        return key.ends_with('.') ? name.starts_with(key) && name.size() > key.size() : name == key;
    });
}

void setPowerCap(const State& state, long long watts) {
    state.set(POWER_CAP_SINCE, std::chrono::system_clock::now().time_since_epoch().count());
    state.set(POWER_CAP, watts);
}

long long getPresentPower(const State& state) {
    const long long cap = state.getNumber(POWER_CAP);
    const long long power = state.getNumber(PRESENT_POWER, USUAL_PRESENT_POWER);
    return cap ? std::min(cap, power) : power;
}

bool isCapped(const State& state) {
    const long long cap = state.getNumber(POWER_CAP);
    return cap != 0 && cap < state.getNumber(PRESENT_POWER, USUAL_PRESENT_POWER);
}

bool isSlowed(const State& state) {
    return isCapped(state) || state.get(REGULATOR, USUAL_REGULATOR) == "Min";
}

bool isThrottled(const State& state) {
    return isCapped(state) && !state.getNumber(NEVER_THROTTLED);
}

long long getDutyCycle(const State& state) {
    return findDutyCycle(state, state.getNumber(POWER_CAP_SINCE)).value_or(0);
}

void startDutyCycle(const State& state) {
    const long long since = state.getNumber(POWER_CAP_SINCE);
    if (!findDutyCycle(state, since)) setDutyCycle(state, since, 0);
}

void countDutyCycle(const State& state) {
    if (!isCapped(state) || state.getNumber(DUTY_CYCLE_FROZEN)) return;
    const long long since = state.getNumber(POWER_CAP_SINCE);
    if (const auto count = findDutyCycle(state, since)) setDutyCycle(state, since, *count + 1);
}

}  // namespace simulator
