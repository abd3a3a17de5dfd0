// Locks that all processes of the diagnostics suite share, by name.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <atomic>
#include <memory>
#include <string>

/// Held until it is destroyed, unless the wait for it ran out: the owner isn't told and goes on.
class InterprocessScopedLock : boost::noncopyable {
public:
    virtual ~InterprocessScopedLock() {}
};

class InterprocessNamedMutex : boost::noncopyable {
public:
    virtual ~InterprocessNamedMutex() {}
    /// 0 waits without limit. Any thread may ask, while others hold locks of the same mutex.
    virtual std::unique_ptr<InterprocessScopedLock> createScopedLockTimed(unsigned int timeoutSeconds) = 0;
};

typedef boost::shared_ptr<InterprocessNamedMutex> InterprocessNamedMutexPtr;

class InterprocessOperations : boost::noncopyable {
public:
    virtual ~InterprocessOperations() {}
    virtual InterprocessNamedMutexPtr createInterprocessNamedMutex(const std::string& lockName);
};

typedef boost::shared_ptr<InterprocessOperations> InterprocessOperationsPtr;

/// Neither operation throws.
class CorvaneNamedSemaphore : boost::noncopyable {
public:
    virtual ~CorvaneNamedSemaphore() {}
    /// Whether the semaphore was taken: whoever took it releases it, once.
    virtual bool obtainLock(unsigned int timeoutSeconds) = 0;
    virtual void releaseLock() = 0;
};

/// A process killed while it holds a semaphore leaves it taken until the next boot. So once a wait has run
/// out, the next ones last a second at most, until the semaphore is had again.
class CorvaneInterprocessNamedMutex : public InterprocessNamedMutex {
public:
    /// All mutexes of a lock share `abandoned`, which outlives them.
    CorvaneInterprocessNamedMutex(const boost::shared_ptr<CorvaneNamedSemaphore>& semaphore,
                                  std::atomic<bool>& abandoned)
        : semaphore(semaphore), abandoned(abandoned) {}
    std::unique_ptr<InterprocessScopedLock> createScopedLockTimed(unsigned int timeoutSeconds) override;

private:
    boost::shared_ptr<CorvaneNamedSemaphore> semaphore;
    std::atomic<bool>& abandoned;
};
