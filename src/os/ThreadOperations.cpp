#include "os/ThreadOperations.h"

#include <unistd.h>

#include <boost/make_shared.hpp>
#include <boost/thread/condition_variable.hpp>
#include <boost/thread/lock_guard.hpp>
#include <boost/thread/mutex.hpp>

#include <exception>
#include <string>
#include <utility>

#include "events/Canceled.h"
#include "events/Errors.h"

/// What a group knows of its threads.
class ThreadGroup::Outcome {
public:
    void keepCurrentException(bool isCancellation) {
        boost::lock_guard<boost::mutex> lock(mutex);
        if (exception && (cancelled || !isCancellation)) return;
        exception = std::current_exception();
        cancelled = isCancellation;
    }
    std::exception_ptr take() {
        boost::lock_guard<boost::mutex> lock(mutex);
        cancelled = false;
        return std::exchange(exception, nullptr);
    }

    void endPinning(bool succeeded) {
        boost::lock_guard<boost::mutex> lock(mutex);
        ++endedPinnings;
        if (!succeeded) refused = true;
        pinningEnded.notify_all();
    }
    bool waitForPinnings(UINT32 count) {
        boost::unique_lock<boost::mutex> lock(mutex);
        pinningEnded.wait(lock, [&] { return endedPinnings == count; });
        return !refused;
    }

private:
    boost::mutex mutex;
    std::exception_ptr exception;
    bool cancelled = false;
    boost::condition_variable pinningEnded;
    UINT32 endedPinnings = 0;
    bool refused = false;
};

ThreadGroup::ThreadGroup(ThreadOperations& threadOperations)
    : threadOperations(threadOperations), outcome(boost::make_shared<Outcome>()) {}

void ThreadGroup::launchThread(const Job& job) {
    // A thread that runs must have its place already: without one nobody could join it.
    threads.emplace_back();
    threads.back() = boost::thread([outcome = outcome, job] {
        try {
            job();
        } catch (const Canceled&) {
            outcome->keepCurrentException(true);
        } catch (...) {
            outcome->keepCurrentException(false);
        }
    });
}

void ThreadGroup::launchThreadOnLogicalProcessor(const Job& job, LogicalProcessorIndex index) {
    ThreadGroup::launchThread([&threadOperations = threadOperations, outcome = outcome, job, index] {
        boost::shared_ptr<ThreadAffinityContext> context;
        try {
            context = threadOperations.createThreadAffinityContext(index);
        } catch (...) {
            outcome->endPinning(false);
            throw;
        }
        outcome->endPinning(true);
        job();
        if (context->isStillPinned()) return;
        threadOperations.createThreadAffinityContext(index);  // throws for a processor that is gone
        throw err::OperatingSystemError(
            "virtual void ThreadGroup::launchThreadOnLogicalProcessor(const Job&, LogicalProcessorIndex)",
            "The thread had to leave logical processor " + std::to_string(index));
    });
    ++pinnedThreads;
}

bool ThreadGroup::waitForPinning() {
    return outcome->waitForPinnings(pinnedThreads);
}

void ThreadGroup::joinAll() {
    for (boost::thread& thread : threads)
        if (thread.joinable()) thread.join();
    threads.clear();
}

void ThreadGroup::rethrowException() {
    if (const std::exception_ptr exception = outcome->take()) std::rethrow_exception(exception);
}

UINT32 ThreadOperations::getSystemLogicalProcessorCount() {
    const long count = sysconf(_SC_NPROCESSORS_ONLN);
    return count > 0 ? static_cast<UINT32>(count) : 0;
}

boost::shared_ptr<ThreadAffinityContext> ThreadOperations::createThreadAffinityContext(
    LogicalProcessorIndex index) {
    return boost::make_shared<LinuxThreadAffinityContext>(index);
}

boost::shared_ptr<ThreadPriorityContext> ThreadOperations::createThreadPriorityContext(
    ThreadPriority priority) {
    return boost::make_shared<UnixLikeThreadPriorityContext>(priority);
}

boost::shared_ptr<ThreadBarrier> ThreadOperations::createThreadBarrier(unsigned int count) {
    return boost::make_shared<ThreadBarrier>(count);
}

ThreadGroupPtr ThreadOperations::createThreadGroup() {
    return boost::make_shared<ThreadGroup>(*this);
}
