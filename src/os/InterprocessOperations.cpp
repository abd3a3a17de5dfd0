#include "os/InterprocessOperations.h"

#include <boost/date_time/posix_time/posix_time.hpp>
#include <boost/interprocess/sync/named_semaphore.hpp>
#include <boost/make_shared.hpp>

#include <algorithm>
#include <cerrno>
#include <map>
#include <mutex>

#include "foundation/Debugger.h"

namespace {

// By lock name: whether this process has waited for the lock in vain.
std::mutex abandonedLocksMutex;
std::map<std::string, std::atomic<bool>> abandonedLocks;

void logSemaphoreException() {
    dbg::info(0) << "Semaphore exception detected" << std::endl;
}

/// The semaphore stays in the system when the last process closes it.
class UnixLikeCorvaneNamedSemaphore : public CorvaneNamedSemaphore {
public:
    explicit UnixLikeCorvaneNamedSemaphore(const std::string& lockName)
        : name("corvaneSemaphore" + lockName + "1"),
          semaphore(boost::interprocess::open_or_create, name.c_str(), 1) {}

    bool obtainLock(unsigned int timeoutSeconds) override {
        const boost::posix_time::ptime deadline =
            boost::posix_time::microsec_clock::universal_time() + boost::posix_time::seconds(timeoutSeconds);
        try {
            if (semaphore.try_wait()) return true;
            logWait(timeoutSeconds);
        } catch (...) {
            // What is wrong with the semaphore, the wait finds out.
        }
        for (;;) try {
                if (timeoutSeconds != 0) return semaphore.timed_wait(deadline);
                semaphore.wait();
                return true;
            } catch (const boost::interprocess::interprocess_exception& error) {
                if (error.get_native_error() == EINTR) continue;
                logSemaphoreException();
                return false;
            } catch (...) {
                logSemaphoreException();
                return false;
            }
    }

    void releaseLock() override {
        try {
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
    boost::interprocess::named_semaphore semaphore;
};

class CorvaneNamedSemaphoreScopedLock : public InterprocessScopedLock {
public:
    CorvaneNamedSemaphoreScopedLock(const boost::shared_ptr<CorvaneNamedSemaphore>& semaphore,
                                    unsigned int timeoutSeconds)
        : semaphore(semaphore), held(semaphore->obtainLock(timeoutSeconds)) {}
    bool isHeld() const { return held; }
    ~CorvaneNamedSemaphoreScopedLock() override {
        if (held) semaphore->releaseLock();
    }

private:
    boost::shared_ptr<CorvaneNamedSemaphore> semaphore;
    bool held;
};

}  // namespace

std::unique_ptr<InterprocessScopedLock> CorvaneInterprocessNamedMutex::createScopedLockTimed(
    unsigned int timeoutSeconds) {
    auto lock = std::make_unique<CorvaneNamedSemaphoreScopedLock>(
        semaphore, abandoned ? std::min(timeoutSeconds, 1u) : timeoutSeconds);
    abandoned = !lock->isHeld();
    return lock;
}

InterprocessNamedMutexPtr InterprocessOperations::createInterprocessNamedMutex(const std::string& lockName) {
    const auto semaphore = boost::make_shared<UnixLikeCorvaneNamedSemaphore>(lockName);
    const std::lock_guard lock(abandonedLocksMutex);
    return boost::make_shared<CorvaneInterprocessNamedMutex>(semaphore, boost::ref(abandonedLocks[lockName]));
}
