#include "os/ThreadOperations.h"

#include <unistd.h>

#include <boost/make_shared.hpp>
#include <boost/thread/lock_guard.hpp>
#include <boost/thread/mutex.hpp>

#include <exception>
#include <future>
#include <utility>

#include "events/Canceled.h"

/// The exception that a group keeps of its threads.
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

private:
    boost::mutex mutex;
    std::exception_ptr exception;
    bool cancelled = false;
};

ThreadGroup::ThreadGroup(ThreadOperations& threadOperations)
    : threadOperations(threadOperations), outcome(boost::make_shared<Outcome>()) {}

void ThreadGroup::launchThread(const Job& job) {
    threads.create_thread([outcome = outcome, job] {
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
    const auto pinning = boost::make_shared<std::promise<void>>();
    ThreadGroup::launchThread([&threadOperations = threadOperations, job, index, pinning] {
        boost::shared_ptr<ThreadAffinityContext> context;
        try {
            context = threadOperations.createThreadAffinityContext(index);
        } catch (...) {
            pinning->set_exception(std::current_exception());
            return;
        }
        pinning->set_value();
        job();
    });
    pinning->get_future().get();
}

void ThreadGroup::joinAll() {
    threads.join_all();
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
