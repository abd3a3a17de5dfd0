// The lock under which all processes of the suite talk to the management processor, on whichever road.
#pragma once

#include <atomic>
#include <thread>

#include "os/InterprocessOperations.h"

constexpr const char* VTUC_BXST_DTCVDKCKB_NAME = "vtuc_bxst_dtcvdkckb";
constexpr unsigned int MANAGEMENT_PROCESSOR_LOCK_SECONDS = 300;

/// Opened by the first user, and kept.
class ManagementProcessorLock {
public:
    /// Empty for a thread that holds the lock already: a signal handler on it may end the process, and put
    /// back what a test has changed. Throws what keeps the lock from being opened.
    std::unique_ptr<InterprocessScopedLock> take(InterprocessOperations& interprocessOperations) {
        if (owner == std::this_thread::get_id()) return nullptr;
        if (!mutex) mutex = interprocessOperations.createInterprocessNamedMutex(VTUC_BXST_DTCVDKCKB_NAME);
        return std::make_unique<Held>(mutex->createScopedLockTimed(MANAGEMENT_PROCESSOR_LOCK_SECONDS));
    }

private:
    struct Held : InterprocessScopedLock {
        explicit Held(std::unique_ptr<InterprocessScopedLock> lock) : lock(std::move(lock)) {
            owner = std::this_thread::get_id();
        }
        ~Held() override { owner = std::thread::id(); }
        std::unique_ptr<InterprocessScopedLock> lock;
    };

    static inline std::atomic<std::thread::id> owner;
    InterprocessNamedMutexPtr mutex;
};
