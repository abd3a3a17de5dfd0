// The lock under which all processes of the suite talk to the management processor, on whichever road.
//
// It isn't recursive: whoever holds it and asks again waits until the time is up.
#pragma once

#include "os/InterprocessOperations.h"

constexpr const char* VTUC_BXST_DTCVDKCKB_NAME = "vtuc_bxst_dtcvdkckb";
constexpr unsigned int MANAGEMENT_PROCESSOR_LOCK_SECONDS = 300;

/// Opened by the first user, and kept.
class ManagementProcessorLock {
public:
    /// Throws what keeps the lock from being opened.
    std::unique_ptr<InterprocessScopedLock> take(InterprocessOperations& interprocessOperations) {
        if (!mutex) mutex = interprocessOperations.createInterprocessNamedMutex(VTUC_BXST_DTCVDKCKB_NAME);
        return mutex->createScopedLockTimed(MANAGEMENT_PROCESSOR_LOCK_SECONDS);
    }

private:
    InterprocessNamedMutexPtr mutex;
};
