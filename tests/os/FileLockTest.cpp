// The lock between processes: one holds it at a time, and nobody is kept from what can't be locked.
#include "os/FileLock.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "support/TemporaryDirectory.h"

namespace {

TEST(FileLockTest, OneHoldsItAtATime) {
    const TemporaryDirectory directory;
    const std::string path = directory.write("file", "");
    FileLock first(path);
    FileLock second(path);
    EXPECT_TRUE(first.take());
    // Taking it again through the same object succeeds, but a second object is refused even within
    // one process. One release() then ends both takes.
    EXPECT_TRUE(first.take());
    EXPECT_FALSE(second.take());
    first.release();
    EXPECT_TRUE(second.take());
    EXPECT_FALSE(first.take());

    FileLock missing(path + ".missing");
    EXPECT_TRUE(missing.take());
}

TEST(FileLockTest, AForkedChildNeitherHasNorKeepsNorEndsItsParentsLock) {
    const TemporaryDirectory directory;
    const std::string path = directory.write("file", "");
    FileLock lock(path);
    ASSERT_TRUE(lock.take());
    int end[2];
    ASSERT_EQ(::pipe(end), 0);
    const pid_t keeping = ::fork();
    if (keeping == 0) {
        ::close(end[1]);
        // Blocks until every write end of the pipe is closed, which is why this child closes its
        // own copy first. It thus outlives the parent's release() with the inherited descriptors
        // still open.
        char byte;
        ::_exit(static_cast<int>(::read(end[0], &byte, 1)));
    }
    const pid_t taking = ::fork();
    if (taking == 0) {
        // The exit status is 1 if the child got the lock, so the parent expects 0.
        const bool isTaken = lock.take();
        lock.release();
        ::_exit(isTaken);
    }
    int status = -1;
    ::waitpid(taking, &status, 0);
    EXPECT_EQ(status, 0);

    FileLock other(path);
    // The child's release() must not have freed the parent's lock.
    EXPECT_FALSE(other.take());
    lock.release();
    // The first child is still running here, and its inherited descriptors must not hold the lock.
    EXPECT_TRUE(other.take());
    ::close(end[1]);
    ::close(end[0]);
    ::waitpid(keeping, &status, 0);
}

}  // namespace
