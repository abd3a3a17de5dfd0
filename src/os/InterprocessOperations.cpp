#include "os/InterprocessOperations.h"

#include <boost/make_shared.hpp>

#include <fcntl.h>
#include <semaphore.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <ctime>

#include "events/Errors.h"
#include "foundation/Debugger.h"

namespace {

void logSemaphoreException() {
    dbg::info(0) << "Semaphore exception detected" << std::endl;
}

/// Where the C library keeps a semaphore.
std::string getPath(const std::string& name) {
    return "/dev/shm/sem." + name;
}

/// Any user can be the first to put something there: a semaphore that is never free, or one to cut short
/// while we use it. What only root or we may write is safe, since nobody else may remove it either.
bool isSafe(const struct stat& file) {
    return S_ISREG(file.st_mode) && (file.st_uid == 0 || file.st_uid == ::geteuid()) &&
           (file.st_mode & (S_IWGRP | S_IWOTH)) == 0;
}

/// Whoever can read a semaphore can wait for it, and take the wake-ups of those who use it.
sem_t* createSemaphore(const std::string& name) {
    return ::sem_open(("/" + name).c_str(), O_CREAT | O_EXCL, 0600, 1);
}

/// A new semaphore changes places with what is there, in one step: nobody can put something else between.
sem_t* replaceBySemaphore(const std::string& name) {
    unsigned int number;  // so that nobody else can take the name first
    if (::getentropy(&number, sizeof number) != 0) return SEM_FAILED;
    const std::string newName = name + "." + std::to_string(number), path = getPath(newName);
    sem_t* const semaphore = createSemaphore(newName);
    if (semaphore == SEM_FAILED) return SEM_FAILED;
    const auto exchange = [&] {
        return ::renameat2(AT_FDCWD, path.c_str(), AT_FDCWD, getPath(name).c_str(), RENAME_EXCHANGE) == 0;
    };
    int error = exchange() ? 0 : errno;
    struct stat replaced;
    if (error == 0 && ::lstat(path.c_str(), &replaced) == 0 && isSafe(replaced)) {
        exchange();  // another process of the suite was faster: its semaphore stays
        error = EEXIST;
    }
    // A folder with something in it stays, under this name: its owner may fill it faster than we empty it.
    std::remove(path.c_str());
    if (error == 0) return semaphore;
    ::sem_close(semaphore);
    errno = error;
    return SEM_FAILED;
}

sem_t* openOrCreateSemaphore(const std::string& name) {
    const std::string path = getPath(name);
    for (int attemptsLeft = 100;; --attemptsLeft) {
        struct stat file;
        const bool exists = ::lstat(path.c_str(), &file) == 0;
        sem_t* const semaphore = !exists        ? createSemaphore(name)
                                 : isSafe(file) ? ::sem_open(("/" + name).c_str(), 0)
                                                : replaceBySemaphore(name);
        if (semaphore != SEM_FAILED) return semaphore;
        // Somebody removed it, or made it, since we looked.
        if (attemptsLeft <= 0 || (errno != ENOENT && errno != EEXIST))
            throw err::FileError("{anonymous}::openOrCreateSemaphore(const string&)", std::strerror(errno),
                                 path);
    }
}

/// The semaphore stays in the system when the last process closes it.
class UnixLikeCorvaneNamedSemaphore : public CorvaneNamedSemaphore {
public:
    explicit UnixLikeCorvaneNamedSemaphore(const std::string& lockName)
        : name("corvaneSemaphore" + lockName + "1"), semaphore(openOrCreateSemaphore(name)) {}
    ~UnixLikeCorvaneNamedSemaphore() override { ::sem_close(semaphore); }

    void obtainLock(unsigned int timeoutSeconds) override {
        // Somebody may set the wall clock meanwhile.
        timespec deadline;
        ::clock_gettime(CLOCK_MONOTONIC, &deadline);
        deadline.tv_sec += timeoutSeconds;
        if (::sem_trywait(semaphore) == 0) return;
        logWait(timeoutSeconds);
        int result;
        do {
            result = timeoutSeconds == 0 ? ::sem_wait(semaphore)
                                         : ::sem_clockwait(semaphore, CLOCK_MONOTONIC, &deadline);
        } while (result != 0 && errno == EINTR);
        if (result != 0 && errno != ETIMEDOUT) logSemaphoreException();
    }

    void releaseLock() override {
        // The count stays 1, also when somebody who waited in vain has released the semaphore before us.
        ::sem_trywait(semaphore);
        if (::sem_post(semaphore) != 0) logSemaphoreException();
    }

private:
    void logWait(unsigned int timeoutSeconds) const {
        std::ostream& log = dbg::info(0) << "Waiting for the semaphore " << name;
        if (timeoutSeconds != 0) log << ", " << timeoutSeconds << " s at most";
        log << std::endl;
    }

    std::string name;
    sem_t* const semaphore;
};

class CorvaneNamedSemaphoreScopedLock : public InterprocessScopedLock {
public:
    CorvaneNamedSemaphoreScopedLock(const boost::shared_ptr<CorvaneNamedSemaphore>& semaphore,
                                    unsigned int timeoutSeconds)
        : semaphore(semaphore) {
        semaphore->obtainLock(timeoutSeconds);
    }
    ~CorvaneNamedSemaphoreScopedLock() override { semaphore->releaseLock(); }

private:
    boost::shared_ptr<CorvaneNamedSemaphore> semaphore;
};

}  // namespace

std::unique_ptr<InterprocessScopedLock> CorvaneInterprocessNamedMutex::createScopedLockTimed(
    unsigned int timeoutSeconds) {
    return std::make_unique<CorvaneNamedSemaphoreScopedLock>(semaphore, timeoutSeconds);
}

InterprocessNamedMutexPtr InterprocessOperations::createInterprocessNamedMutex(const std::string& lockName) {
    return boost::make_shared<CorvaneInterprocessNamedMutex>(
        boost::make_shared<UnixLikeCorvaneNamedSemaphore>(lockName));
}
