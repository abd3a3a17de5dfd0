/*
 * Answers each question with a fresh lstat of the path, so nothing is remembered between calls and
 * a symbolic link is judged as itself, not as its target. The two number getters share one helper
 * that first checks for a device node.
 */
#include "os/sysfs/Linux_DeviceProperties.h"

#include <sys/stat.h>
#include <sys/sysmacros.h>

#include <exception>

namespace {

struct stat getStatus(const std::string& path) {
    struct stat status;
    if (::lstat(path.c_str(), &status) != 0) throw std::exception();
    return status;
}

/// Some file systems fill the field for other files too.
dev_t getDeviceNumber(const std::string& path) {
    const struct stat status = getStatus(path);
    // A link to a device yields 0 as well, so 0:0 alone doesn't prove that a path is a device.
    return S_ISBLK(status.st_mode) || S_ISCHR(status.st_mode) ? status.st_rdev : 0;
}

}  // namespace

bool Linux_DeviceProperties::isBlockDevice(const std::string& path) {
    return S_ISBLK(getStatus(path).st_mode);
}

bool Linux_DeviceProperties::isCharacterDevice(const std::string& path) {
    return S_ISCHR(getStatus(path).st_mode);
}

UINT32 Linux_DeviceProperties::getDeviceMajorNumber(const std::string& path) {
    return major(getDeviceNumber(path));
}

UINT32 Linux_DeviceProperties::getDeviceMinorNumber(const std::string& path) {
    return minor(getDeviceNumber(path));
}
