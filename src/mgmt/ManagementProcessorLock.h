// The lock under which all processes of the suite talk to the management processor, on whichever road.
#pragma once

#include <signal.h>
#include <unistd.h>

#include <atomic>

#include "os/InterprocessOperations.h"

constexpr const char* VTUC_BXST_DTCVDKCKB_NAME = "vtuc_bxst_dtcvdkckb";
constexpr unsigned int MANAGEMENT_PROCESSOR_LOCK_SECONDS = 300;

/// Opened by the first user, and kept.
class ManagementProcessorLock {
public:
    /// Empty for a thread that holds the lock already: a signal handler on it may end the process, and put
    /// back what a test has changed. Throws what keeps the lock from being opened.
    std::unique_ptr<InterprocessScopedLock> take(InterprocessOperations& interprocessOperations) {
        if (hasEnded || holder == ::gettid()) return nullptr;
        if (!mutex) mutex = interprocessOperations.createInterprocessNamedMutex(VTUC_BXST_DTCVDKCKB_NAME);
        auto held = std::make_unique<Held>(mutex->createScopedLockTimed(MANAGEMENT_PROCESSOR_LOCK_SECONDS));
        if (hasEnded) return nullptr;  // meanwhile
        return held;
    }

    /// For the end of the process. The next one would wait in vain for a lock that a thread still holds then.
    static void end(InterprocessOperations& interprocessOperations) {
        hasEnded = true;
        // A forked child has a copy of the number, but not the thread.
        const bool isHeld = holder != 0 && ::tgkill(::getpid(), holder, 0) == 0;
        if (isHeld)  // whoever has waited releases the lock, also in vain
            interprocessOperations.createInterprocessNamedMutex(VTUC_BXST_DTCVDKCKB_NAME)
                ->createScopedLockTimed(1);
    }

private:
    struct Held : InterprocessScopedLock {
        explicit Held(std::unique_ptr<InterprocessScopedLock> lock) : lock(std::move(lock)) {
            holder = ::gettid();
        }
        ~Held() override { holder = 0; }
        std::unique_ptr<InterprocessScopedLock> lock;
    };

    static inline std::atomic<pid_t> holder = 0;  // a thread
    static inline std::atomic<bool> hasEnded = false;
    InterprocessNamedMutexPtr mutex;
};
