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

/// Any user can be the first to put something there: a semaphore that is never free, or one to cut short
/// while we use it. What root or we have made is safe, since nobody else may remove it.
sem_t* openOrCreateSemaphore(const std::string& name) {
    const std::string path = "/dev/shm/sem." + name, systemName = "/" + name;
    const auto fail = [&] {
        throw err::FileError("{anonymous}::openOrCreateSemaphore(const string&)", std::strerror(errno), path);
    };
    for (int attemptsLeft = 100;; --attemptsLeft) {
        struct stat file;
        const bool exists = ::lstat(path.c_str(), &file) == 0;
        if (exists && file.st_uid != 0 && file.st_uid != ::geteuid()) {
            if (std::remove(path.c_str()) != 0 && errno != ENOENT) fail();
            continue;
        }
        sem_t* const semaphore = exists ? ::sem_open(systemName.c_str(), 0)
                                        : ::sem_open(systemName.c_str(), O_CREAT | O_EXCL, 0644, 1);
        if (semaphore != SEM_FAILED) return semaphore;
        // Another process removed it, or made it, since we looked.
        if (attemptsLeft <= 0 || errno != (exists ? ENOENT : EEXIST)) fail();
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
