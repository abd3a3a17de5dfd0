#include "os/InterprocessOperations.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <semaphore.h>
#include <unistd.h>

#include <boost/make_shared.hpp>

#include <atomic>
#include <csignal>
#include <thread>
#include <vector>

#include "support/DebugLogRecorder.h"

namespace {

/// A lock name of this process alone, and the system's own view of its semaphore.
class InterprocessOperationsTest : public testing::Test {
protected:
    ~InterprocessOperationsTest() override {
        ::sem_close(semaphore);
        ::sem_unlink(semaphoreName.c_str());
    }
    int getCount() const {
        int count = -1;
        ::sem_getvalue(semaphore, &count);
        return count;
    }

    const std::string lockName = "test" + std::to_string(::getpid());
    const std::string semaphoreName = "/corvaneSemaphore" + lockName + "1";
    InterprocessOperations operations;
    InterprocessNamedMutexPtr mutex = operations.createInterprocessNamedMutex(lockName);
    sem_t* const semaphore = ::sem_open(semaphoreName.c_str(), 0);
};

TEST_F(InterprocessOperationsTest, HoldsTheSystemsSemaphoreForTheScope) {
    ASSERT_NE(semaphore, SEM_FAILED);
    EXPECT_EQ(getCount(), 1);
    {
        const auto lock = mutex->createScopedLockTimed(300);
        EXPECT_EQ(getCount(), 0);
    }
    EXPECT_EQ(getCount(), 1);
}

TEST_F(InterprocessOperationsTest, SignalsDontEndTheWaitThatTheLogTells) {
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    static std::atomic<int> signals;
    struct sigaction action = {}, previous;
    action.sa_handler = [](int) { ++signals; };
    ::sigaction(SIGUSR1, &action, &previous);

    auto lock = mutex->createScopedLockTimed(0);
    for (const unsigned int timeoutSeconds : {0, 300}) {
        signals = 0;
        std::atomic<bool> waited = false;
        std::thread waiter([&] {
            const auto second = mutex->createScopedLockTimed(timeoutSeconds);
            waited = true;
        });
        // One after the other: signals that pend together count as one.
        for (int sent = 1; sent <= 50; ++sent) {
            ::pthread_kill(waiter.native_handle(), SIGUSR1);
            while (signals < sent && !waited) std::this_thread::yield();
        }
        EXPECT_FALSE(waited);
        lock.reset();
        waiter.join();
        EXPECT_NE(log.take().find("Waiting for the semaphore " + semaphoreName.substr(1) +
                                  (timeoutSeconds == 0 ? "\n" : ", 300 s at most\n")),
                  std::string::npos);
        lock = mutex->createScopedLockTimed(0);
    }
    ::sigaction(SIGUSR1, &previous, nullptr);
}

/// Free once, then every wait runs out.
class FakeSemaphore : public CorvaneNamedSemaphore {
public:
    bool obtainLock(unsigned int timeoutSeconds) override {
        waits.push_back(timeoutSeconds);
        return std::exchange(free, false);
    }
    void releaseLock() override { ++releases; }

    bool free = true;
    int releases = 0;
    std::vector<unsigned int> waits;
};

TEST(InterprocessScopedLockTest, OnlyTheHolderReleases) {
    const auto semaphore = boost::make_shared<FakeSemaphore>();
    std::atomic<bool> abandoned = false;
    CorvaneInterprocessNamedMutex mutex(semaphore, abandoned);
    auto holder = mutex.createScopedLockTimed(1);
    mutex.createScopedLockTimed(1).reset();
    EXPECT_EQ(semaphore->releases, 0);
    holder.reset();
    EXPECT_EQ(semaphore->releases, 1);
}

TEST(InterprocessScopedLockTest, AfterAWaitInVainTheNextOnesAreShortUntilTheLockIsHad) {
    const auto semaphore = boost::make_shared<FakeSemaphore>();
    std::atomic<bool> abandoned = false;
    CorvaneInterprocessNamedMutex mutex(semaphore, abandoned), other(semaphore, abandoned);
    semaphore->free = false;
    mutex.createScopedLockTimed(300);
    mutex.createScopedLockTimed(300);
    semaphore->free = true;
    other.createScopedLockTimed(300);
    mutex.createScopedLockTimed(300);
    EXPECT_EQ(semaphore->waits, (std::vector<unsigned int>{300, 1, 1, 300}));
}

}  // namespace
