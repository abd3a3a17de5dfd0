// The lock under which all processes of the suite talk to the management processor, on whichever road.
#pragma once

#include "os/InterprocessOperations.h"

constexpr const char* VTUC_BXST_DTCVDKCKB_NAME = "vtuc_bxst_dtcvdkckb";
constexpr unsigned int MANAGEMENT_PROCESSOR_LOCK_SECONDS = 300;

/// Opened by the first user, and kept.
class ManagementProcessorLock {
public:
    /// Empty for a thread that holds the lock already: a signal handler on it may end the process, and put
    /// back what a test has changed. Throws what keeps the lock from being opened.
    std::unique_ptr<InterprocessScopedLock> take(InterprocessOperations& interprocessOperations) {
        if (isHeldByThisThread) return nullptr;
        if (!mutex) mutex = interprocessOperations.createInterprocessNamedMutex(VTUC_BXST_DTCVDKCKB_NAME);
        return std::make_unique<Held>(mutex->createScopedLockTimed(MANAGEMENT_PROCESSOR_LOCK_SECONDS));
    }

private:
    struct Held : InterprocessScopedLock {
        explicit Held(std::unique_ptr<InterprocessScopedLock> lock) : lock(std::move(lock)) {
            isHeldByThisThread = true;
        }
        ~Held() override {
            lock.reset();
            isHeldByThisThread = false;
        }
        std::unique_ptr<InterprocessScopedLock> lock;
    };

    static inline thread_local bool isHeldByThisThread = false;
    InterprocessNamedMutexPtr mutex;
};
