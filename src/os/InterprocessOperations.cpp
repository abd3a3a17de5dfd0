#include "os/InterprocessOperations.h"

#include <boost/date_time/posix_time/posix_time.hpp>
#include <boost/interprocess/sync/named_semaphore.hpp>
#include <boost/make_shared.hpp>

#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>

#include "events/Errors.h"
#include "foundation/Debugger.h"

namespace {

using boost::interprocess::interprocess_exception;
using boost::interprocess::named_semaphore;

void logSemaphoreException() {
    dbg::info(0) << "Semaphore exception detected" << std::endl;
}

/// Any user can be the first to put something there: a semaphore that is never free, or one to cut short
/// while we use it. What root or we have made is safe, since nobody else may remove it.
named_semaphore openOrCreateSemaphore(const std::string& name) {
    const std::string path = "/dev/shm/sem." + name;
    for (int attemptsLeft = 100;; --attemptsLeft) {
        struct stat file;
        const bool exists = ::lstat(path.c_str(), &file) == 0;
        if (exists && file.st_uid != 0 && file.st_uid != ::geteuid()) {
            if (std::remove(path.c_str()) != 0 && errno != ENOENT)
                throw err::FileError("{anonymous}::openOrCreateSemaphore(const string&)",
                                     std::strerror(errno), path);
            continue;
        }
        try {
            if (exists) return named_semaphore(boost::interprocess::open_only, name.c_str());
            return named_semaphore(boost::interprocess::create_only, name.c_str(), 1);
        } catch (const interprocess_exception& error) {
            // Another process removed it, or made it, since we looked.
            if (attemptsLeft <= 0 || error.get_native_error() != (exists ? ENOENT : EEXIST)) throw;
        }
    }
}

/// The semaphore stays in the system when the last process closes it.
class UnixLikeCorvaneNamedSemaphore : public CorvaneNamedSemaphore {
public:
    explicit UnixLikeCorvaneNamedSemaphore(const std::string& lockName)
        : name("corvaneSemaphore" + lockName + "1"), semaphore(openOrCreateSemaphore(name)) {}

    void obtainLock(unsigned int timeoutSeconds) override {
        const boost::posix_time::ptime deadline =
            boost::posix_time::microsec_clock::universal_time() + boost::posix_time::seconds(timeoutSeconds);
        try {
            if (semaphore.try_wait()) return;
            logWait(timeoutSeconds);
        } catch (...) {
            // What is wrong with the semaphore, the wait finds out.
        }
        for (;;) try {
                if (timeoutSeconds != 0)
                    semaphore.timed_wait(deadline);
                else
                    semaphore.wait();
                return;
            } catch (const interprocess_exception& error) {
                if (error.get_native_error() == EINTR) continue;
                return logSemaphoreException();
            } catch (...) {
                return logSemaphoreException();
            }
    }

    void releaseLock() override {
        try {
            // The count stays 1, also when somebody who waited in vain has released the semaphore before us.
            semaphore.try_wait();
            semaphore.post();
        } catch (...) {
            logSemaphoreException();
        }
    }

private:
    void logWait(unsigned int timeoutSeconds) const {
        std::ostream& log = dbg::info(0) << "Waiting for the semaphore " << name;
        if (timeoutSeconds != 0) log << ", " << timeoutSeconds << " s at most";
        log << std::endl;
    }

    std::string name;
    named_semaphore semaphore;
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
