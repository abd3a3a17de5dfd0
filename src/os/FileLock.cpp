#include "os/FileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

bool FileLock::take() {
    if (descriptor != -1 && owner.isThisOne()) return true;
    release();
    owner = OwningProcess();
    descriptor = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor == -1 || ::flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return true;
    ::close(descriptor);
    descriptor = -1;
    return false;
}

void FileLock::release() {
    if (descriptor == -1) return;
    // A forked child shares the lock: closing isn't enough while it lives, and only the parent may end it.
    if (owner.isThisOne()) ::flock(descriptor, LOCK_UN);
    ::close(descriptor);
    descriptor = -1;
}
