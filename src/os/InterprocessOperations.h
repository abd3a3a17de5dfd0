// Locks that all processes of the diagnostics suite share, by name.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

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
    virtual void obtainLock(unsigned int timeoutSeconds) = 0;
    /// Also after a wait that ran out: nobody else releases what another program of the suite held when it
    /// was killed.
    virtual void releaseLock() = 0;
};

class CorvaneInterprocessNamedMutex : public InterprocessNamedMutex {
public:
    explicit CorvaneInterprocessNamedMutex(const boost::shared_ptr<CorvaneNamedSemaphore>& semaphore)
        : semaphore(semaphore) {}
    std::unique_ptr<InterprocessScopedLock> createScopedLockTimed(unsigned int timeoutSeconds) override;

private:
    boost::shared_ptr<CorvaneNamedSemaphore> semaphore;
};
