// Named semaphores outlive their processes. Here each run has its own: none finds a lock that an earlier one
// left taken, and none waits for another.
#include <fcntl.h>
#include <semaphore.h>
#include <sys/mman.h>
#include <sys/stat.h>

#include <cstdarg>
#include <filesystem>
#include <string_view>

#include "simulator/server/preload/Preloaded.h"

namespace {

std::string getOwnName(const char* name) {
    return name + ("." + std::filesystem::path(getServerDirectory()).filename().string());
}

}  // namespace

REPLACEMENT sem_t* sem_open(const char* name, int flags, ...) noexcept {
    if (!(flags & O_CREAT)) return ORIGINAL(sem_open)(getOwnName(name).c_str(), flags);
    std::va_list arguments;
    va_start(arguments, flags);
    const mode_t mode = va_arg(arguments, mode_t);
    const unsigned int value = va_arg(arguments, unsigned int);
    va_end(arguments);
    return ORIGINAL(sem_open)(getOwnName(name).c_str(), flags, mode, value);
}

REPLACEMENT int sem_unlink(const char* name) noexcept {
    return ORIGINAL(sem_unlink)(getOwnName(name).c_str());
}

// The component looks at a semaphore's file before it opens the semaphore, and signs it.

REPLACEMENT int lstat(const char* path, struct stat* file) noexcept {
    const bool isSemaphore = std::string_view(path).starts_with("/dev/shm/sem.");
    return ORIGINAL(lstat)(isSemaphore ? getOwnName(path).c_str() : path, file);
}

REPLACEMENT int shm_open(const char* name, int flags, mode_t mode) {
    return ORIGINAL(shm_open)(getOwnName(name).c_str(), flags, mode);
}
