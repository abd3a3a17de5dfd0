#include "simulator/server/Processors.h"

#include <glob.h>

#include <fstream>

#include "simulator/server/ThermalLogs.h"

namespace {

namespace fs = std::filesystem;
typedef TestedProcess::Milliseconds Milliseconds;

// Slow processors: a fifth of their speed. On a busy machine shorter parts would hardly show, since whoever
// wakes up comes first.
constexpr Milliseconds RUNNING(40);
constexpr Milliseconds SUSPENDED(160);
/// Fast ones are only looked at.
constexpr Milliseconds BETWEEN_LOOKS(80);

/// Found at work so many times in a row: a stress is, the answer to a command isn't.
constexpr unsigned int HARD_WORK = 2;
/// Of the time: on a busy machine even a stress gets little more.
constexpr double LEAST_SHARE = 0.1;

std::vector<fs::path> findFiles(const std::string& pattern) {
    glob_t found = {};
    std::vector<fs::path> files;
    if (::glob(pattern.c_str(), 0, nullptr, &found) == 0)
        files.assign(found.gl_pathv, found.gl_pathv + found.gl_pathc);
    ::globfree(&found);
    return files;
}

void setBits(const fs::path& path, std::uint64_t offset, std::uint32_t bits) {
    std::fstream file(path, std::ios_base::in | std::ios_base::out | std::ios_base::binary);
    std::uint32_t value = 0;
    file.seekg(static_cast<std::streamoff>(offset)).read(reinterpret_cast<char*>(&value), sizeof value);
    if ((value & bits) == bits) return;
    value |= bits;
    file.seekp(static_cast<std::streamoff>(offset))
        .write(reinterpret_cast<const char*>(&value), sizeof value);
}

template <typename Value>
Value read(const fs::path& path, Value otherwise) {
    Value value;
    return std::ifstream(path) >> value ? value : otherwise;
}

}  // namespace

void Processors::execute(TestedProcess& process) {
    Milliseconds part = BETWEEN_LOOKS;
    Milliseconds before(0);
    for (unsigned int timesAtWork = 0; process.runFor(part);) {
        const Milliseconds now = process.getProcessorTime();
        timesAtWork = now - before > part * LEAST_SHARE ? timesAtWork + 1 : 0;
        before = now;
        if (timesAtWork >= HARD_WORK) recordWork();
        const bool isSlow = areSlow();
        if (isSlow) process.suspendFor(SUSPENDED);
        part = isSlow ? RUNNING : BETWEEN_LOOKS;
    }
}

bool Processors::shouldBeSlow() const {
    if (simulator::isSlowed(state)) return true;
    if (state.getNumber(simulator::NEVER_SLOWED)) return false;
    for (const fs::path& cpufreq : findFiles(serverDirectory / "sys/devices/system/cpu/cpu[0-9]*/cpufreq"))
        if (isAtLowestFrequency(cpufreq)) return true;
    return false;
}

bool Processors::isAtLowestFrequency(const fs::path& cpufreq) const {
    const std::string governor = read<std::string>(cpufreq / "scaling_governor", "");
    if (governor == "powersave") return true;
    const bool isChosen = governor == "userspace";
    const long chosen = isChosen ? read(cpufreq / "scaling_setspeed", HIGHEST_FREQUENCY) : HIGHEST_FREQUENCY;
    return std::min(chosen, read(cpufreq / "scaling_max_freq", HIGHEST_FREQUENCY)) <= LOWEST_FREQUENCY;
}

void Processors::recordWork() const {
    simulator::countDutyCycle(state);
    const bool areHot = state.getNumber(simulator::TOO_HOT);
    if (!areHot && !simulator::isThrottled(state)) return;
    for (const ThermalLogs& logs : THERMAL_LOGS)
        for (const fs::path& file : findFiles(serverDirectory.string() + logs.files))
            setBits(file, logs.offset, logs.processorHotLog | (areHot ? logs.heatLog : 0));
}
