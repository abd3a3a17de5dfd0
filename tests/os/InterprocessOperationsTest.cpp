#include "os/InterprocessOperations.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <semaphore.h>
#include <unistd.h>

#include <boost/make_shared.hpp>

#include <atomic>
#include <csignal>
#include <filesystem>
#include <functional>
#include <thread>
#include <utility>
#include <vector>

#include "events/Errors.h"
#include "support/DebugLogRecorder.h"

namespace {

/// A lock name of this process alone, and the system's own view of its semaphore.
class InterprocessOperationsTest : public testing::Test {
protected:
    ~InterprocessOperationsTest() override {
        ::sem_close(semaphore);
        for (const std::string& file : findFiles()) std::filesystem::remove_all(file);
    }
    /// The semaphore's, and what has changed places with it.
    std::vector<std::string> findFiles() const {
        std::vector<std::string> files;
        for (const auto& entry : std::filesystem::directory_iterator("/dev/shm"))
            if ((entry.path().string() + ".").starts_with(path + ".")) files.push_back(entry.path());
        return files;
    }
    int getCount() const {
        int count = -1;
        ::sem_getvalue(semaphore, &count);
        return count;
    }
    void expectNewSemaphore() {
        const InterprocessNamedMutexPtr next = operations.createInterprocessNamedMutex(lockName);
        ::sem_close(semaphore);
        semaphore = ::sem_open(semaphoreName.c_str(), 0);
        ASSERT_NE(semaphore, SEM_FAILED);
        EXPECT_EQ(std::filesystem::status(path).permissions(), std::filesystem::perms(0600));
        ASSERT_EQ(getCount(), 1);
        const auto lock = next->createScopedLockTimed(300);
        EXPECT_EQ(getCount(), 0);
    }

    const std::string lockName = "test" + std::to_string(::getpid());
    const std::string semaphoreName = "/corvaneSemaphore" + lockName + "1";
    const std::string path = "/dev/shm/sem." + semaphoreName.substr(1);
    InterprocessOperations operations;
    InterprocessNamedMutexPtr mutex = operations.createInterprocessNamedMutex(lockName);
    sem_t* semaphore = ::sem_open(semaphoreName.c_str(), 0);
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

TEST_F(InterprocessOperationsTest, OnlyTheHolderEndsTheWaitThatTheLogTells) {
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    static std::atomic<int> signals;
    struct sigaction action = {}, previous;
    action.sa_handler = [](int) { ++signals; };
    ::sigaction(SIGUSR1, &action, &previous);

    for (const bool isSuitesOtherProgram : {false, true}) {  // these leave no signature
        const unsigned int timeoutSeconds = isSuitesOtherProgram ? 300 : 0;
        auto lock = isSuitesOtherProgram ? nullptr : mutex->createScopedLockTimed(0);
        if (isSuitesOtherProgram) ::sem_wait(semaphore);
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
        if (isSuitesOtherProgram) ::sem_post(semaphore);
        waiter.join();
        EXPECT_EQ(log.take(), "Waiting for the semaphore " + semaphoreName.substr(1) +
                                  (timeoutSeconds == 0 ? "\n" : ", 300 s at most\n"));
    }
    ::sigaction(SIGUSR1, &previous, nullptr);
}

TEST_F(InterprocessOperationsTest, AReleaseNeverCountsBeyondOne) {
    auto lock = mutex->createScopedLockTimed(300);
    ::sem_post(semaphore);  // somebody waited in vain, went on, and is done
    lock.reset();
    EXPECT_EQ(getCount(), 1);
}

TEST_F(InterprocessOperationsTest, NobodyWaitsForAKilledHolder) {
    const auto take = [&] { return mutex->createScopedLockTimed(300); };
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    for (int holder = 1; holder <= 2; ++holder)
        EXPECT_EXIT((take().release(), ::raise(SIGKILL)), testing::KilledBySignal(SIGKILL), "");
    EXPECT_EQ(getCount(), 0);
    take().reset();
    EXPECT_NE(log.take().find("Its holder was killed\n"), std::string::npos);
    EXPECT_EQ(getCount(), 1);
}

/// Never free.
class FakeSemaphore : public CorvaneNamedSemaphore {
public:
    void obtainLock(unsigned int timeoutSeconds) override { waits.push_back(timeoutSeconds); }
    void releaseLock() override { ++releases; }

    int releases = 0;
    std::vector<unsigned int> waits;
};

TEST(InterprocessScopedLockTest, WhoeverWaitedInVainReleasesToo) {
    const auto semaphore = boost::make_shared<FakeSemaphore>();
    CorvaneInterprocessNamedMutex mutex(semaphore);
    for (int wait = 1; wait <= 2; ++wait) {
        mutex.createScopedLockTimed(300).reset();
        EXPECT_EQ(semaphore->releases, wait);
    }
    EXPECT_EQ(semaphore->waits, (std::vector<unsigned int>{300, 300}));
}

TEST_F(InterprocessOperationsTest, ReplacesWhatAnotherUserPutInItsPlace) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can give files away";
    const std::pair<const char*, std::function<void()>> kinds[] = {
        {"semaphore that is never free",
         [&] { ::sem_close(::sem_open(semaphoreName.c_str(), O_CREAT, 0666, 0)); }},
        {"link", [&] { std::filesystem::create_symlink("/etc/passwd", path); }},
        {"directory", [&] { std::filesystem::create_directory(path); }},
    };
    for (const auto& [name, create] : kinds) {
        SCOPED_TRACE(name);
        ::sem_unlink(semaphoreName.c_str());
        create();
        ASSERT_EQ(::lchown(path.c_str(), 1, 1), 0);

        ASSERT_EQ(::seteuid(2), 0);  // who may not remove it
        EXPECT_THROW(operations.createInterprocessNamedMutex(lockName), err::FileError);
        ASSERT_EQ(::seteuid(0), 0);

        expectNewSemaphore();
    }
}

TEST_F(InterprocessOperationsTest, ReplacesWhatOthersCanUse) {
    const std::pair<const char*, std::function<void()>> kinds[] = {
        {"semaphore that everybody may write",
         [&] {
             ::sem_close(::sem_open(semaphoreName.c_str(), O_CREAT, 0600, 0));
             std::filesystem::permissions(path, std::filesystem::perms(0666));
         }},
        {"link", [&] { std::filesystem::create_symlink("/etc/passwd", path); }},
        {"folder with something in it", [&] { std::filesystem::create_directories(path + "/folder"); }},
    };
    for (const auto& [name, create] : kinds) {
        SCOPED_TRACE(name);
        ::sem_unlink(semaphoreName.c_str());
        create();
        expectNewSemaphore();
    }
    EXPECT_EQ(findFiles().size(), 2u);  // the semaphore, and the folder under another name
}

}  // namespace
