/*
 * Wraps each job so that an exception sets the shared flag before it travels on to JoinedThreads.
 */
#include "hwaccess/cpu/tests/CompanionThreads.h"

namespace cpu {

void CompanionThreads::launch(const ThreadGroup::Job& job) {
    threads.launch([this, job] {
        try {
            job();
        } catch (...) {
            failed = true;
            throw;
        }
    });
}

}  // namespace cpu
