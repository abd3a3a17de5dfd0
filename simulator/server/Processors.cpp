#include "simulator/server/Processors.h"

#include <glob.h>

#include <fstream>

#include "simulator/server/ThermalLogs.h"

namespace {

namespace fs = std::filesystem;
typedef TestedProcess::Milliseconds Milliseconds;

constexpr Milliseconds BETWEEN_LOOKS(80);
/// Found at work so many times in a row: a stress is, the answer to a command isn't.
constexpr unsigned int HARD_WORK = 2;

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

/// In place: nobody finds the file empty.
void countUp(const fs::path& path) {
    std::fstream file(path);
    unsigned long count = 0;
    file >> count;
    file.seekp(0) << count + 1 << '\n';
}

}  // namespace

void Processors::execute(const TestedProcess& process) const {
    for (unsigned int timesAtWork = 0; process.runFor(BETWEEN_LOOKS);) {
        timesAtWork = process.isAtWork() ? timesAtWork + 1 : 0;
        if (timesAtWork >= HARD_WORK) recordWork();
    }
}

void Processors::recordWork() const {
    simulator::countDutyCycle(state);
    const bool areHot = state.getNumber(simulator::TOO_HOT);
    if (!areHot && !simulator::isThrottled(state)) return;
    const bool isOnlyCounted = state.getNumber(simulator::HEAT_ONLY_COUNTED);
    if (areHot && isOnlyCounted)
        for (const fs::path& file :
             findFiles(serverDirectory.string() + "/sys/devices/system/cpu/cpu*/" + HEAT_COUNT))
            countUp(file);
    for (const ThermalLogs& logs : THERMAL_LOGS)
        for (const fs::path& file : findFiles(serverDirectory.string() + logs.files))
            setBits(file, logs.offset, logs.processorHotLog | (areHot && !isOnlyCounted ? logs.heatLog : 0));
}
