// Plain files that behave like the processors' registers.
#include <fnmatch.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "simulator/management_processor/State.h"
#include "simulator/server/ThermalLogs.h"
#include "simulator/server/preload/Preloaded.h"

namespace {

bool matches(const char* files, const std::string& path) {
    return ::fnmatch(files, path.c_str(), 0) == 0;
}

off_t getPlace(const std::string& path, off_t offset) {
    return matches(REGISTER_FILES, path) ? offset * static_cast<off_t>(REGISTER_DISTANCE) : offset;
}

/// The logs that an access is about, or none.
const ThermalLogs* findLogs(const std::string& path, off_t place, size_t size) {
    const auto* const found =
        std::find_if(std::begin(THERMAL_LOGS), std::end(THERMAL_LOGS), [&](const ThermalLogs& logs) {
            return place == static_cast<off_t>(logs.offset) && size <= sizeof(std::uint64_t) &&
                   matches(logs.files, path);
        });
    return found == std::end(THERMAL_LOGS) ? nullptr : found;
}

/// All else in these registers is only read.
std::uint64_t clearLogs(const ThermalLogs& logs, std::uint64_t present, std::uint64_t written) {
    return present & ~((logs.heatLog | logs.processorHotLog) & (logs.isClearedByOne ? written : ~written));
}

}  // namespace

REPLACEMENT ssize_t pread(int file, void* buffer, size_t size, off_t offset) {
    const std::string path = getPathOnServer(file);
    const off_t place = getPlace(path, offset);
    const ssize_t count = ORIGINAL(pread)(file, buffer, size, place);
    const ThermalLogs* const logs = findLogs(path, place, size);
    // The server looks at its processors from time to time: it may not have seen yet that they are throttled.
    if (count > 0 && logs && simulator::isThrottled(simulator::State()))
        *static_cast<std::uint8_t*>(buffer) |= static_cast<std::uint8_t>(logs->processorHotLog);
    return count;
}

REPLACEMENT ssize_t pwrite(int file, const void* buffer, size_t size, off_t offset) {
    const std::string path = getPathOnServer(file);
    const off_t place = getPlace(path, offset);
    std::uint64_t value = 0;
    if (const ThermalLogs* const logs = findLogs(path, place, size)) {
        if (simulator::State().getNumber(simulator::SECURE_BOOT)) {
            errno = EPERM;
            return -1;
        }
        std::uint64_t written = 0;
        std::memcpy(&written, buffer, size);
        if (ORIGINAL(pread)(file, &value, size, place) < 0) return -1;
        value = clearLogs(*logs, value, written);
        buffer = &value;
    }
    return ORIGINAL(pwrite)(file, buffer, size, place);
}

REPLACEMENT ssize_t pread64(int file, void* buffer, size_t size, off64_t offset) {
    return pread(file, buffer, size, offset);
}

REPLACEMENT ssize_t pwrite64(int file, const void* buffer, size_t size, off64_t offset) {
    return pwrite(file, buffer, size, offset);
}
