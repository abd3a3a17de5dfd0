#include "os/InterprocessOperations.h"

#include <boost/date_time/posix_time/posix_time.hpp>
#include <boost/interprocess/sync/named_semaphore.hpp>
#include <boost/make_shared.hpp>

#include <cerrno>

#include "foundation/Debugger.h"

namespace {

void logSemaphoreException() {
    dbg::info(0) << "Semaphore exception detected" << std::endl;
}

/// The semaphore stays in the system when the last process closes it.
class UnixLikeCorvaneNamedSemaphore : public CorvaneNamedSemaphore {
public:
    explicit UnixLikeCorvaneNamedSemaphore(const std::string& lockName)
        : semaphore(boost::interprocess::open_or_create, ("corvaneSemaphore" + lockName + "1").c_str(), 1) {}

    bool obtainLock(unsigned int timeoutSeconds) override {
        const boost::posix_time::ptime deadline =
            boost::posix_time::microsec_clock::universal_time() + boost::posix_time::seconds(timeoutSeconds);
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
    boost::interprocess::named_semaphore semaphore;
};

class CorvaneNamedSemaphoreScopedLock : public InterprocessScopedLock {
public:
    CorvaneNamedSemaphoreScopedLock(const boost::shared_ptr<CorvaneNamedSemaphore>& semaphore,
                                    unsigned int timeoutSeconds)
        : semaphore(semaphore), held(semaphore->obtainLock(timeoutSeconds)) {}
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
    return std::make_unique<CorvaneNamedSemaphoreScopedLock>(semaphore, timeoutSeconds);
}

InterprocessNamedMutexPtr InterprocessOperations::createInterprocessNamedMutex(const std::string& lockName) {
    return boost::make_shared<CorvaneInterprocessNamedMutex>(
        boost::make_shared<UnixLikeCorvaneNamedSemaphore>(lockName));
}
