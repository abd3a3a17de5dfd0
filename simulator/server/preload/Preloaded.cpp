#include "simulator/server/preload/Preloaded.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <climits>
#include <cstdlib>

std::string getServerDirectory() {
    const char* const directory = std::getenv("UMOCKDEV_DIR");
    return directory ? directory : "";
}

std::string getPathOnServer(int file) {
    // Without the C library, whose function is redirected itself.
    char path[PATH_MAX];
    const long length =
        ::syscall(SYS_readlink, ("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof path);
    const std::string directory = getServerDirectory();
    if (directory.empty() || length < 0) return "";
    const std::string all(path, static_cast<std::size_t>(length));
    return all.rfind(directory + "/", 0) == 0 ? all.substr(directory.size()) : "";
}
