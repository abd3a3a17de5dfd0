#include "hwaccess/cpu/tests/PinnedThreads.h"

#include <boost/make_shared.hpp>

#include <exception>
#include <future>

namespace cpu {

void PinnedThreads::launchAndAwaitPinning(const ThreadGroup::Job& job, LogicalProcessorIndex processor) {
    const auto pinning = boost::make_shared<std::promise<void>>();
    std::future<void> pinned = pinning->get_future();
    group->launchThread([&threadOperations = threadOperations, job, processor, pinning] {
        boost::shared_ptr<ThreadAffinityContext> context;
        try {
            context = threadOperations.createThreadAffinityContext(processor);
        } catch (...) {
            pinning->set_exception(std::current_exception());
            return;
        }
        pinning->set_value();
        job();
    });
    pinned.get();
}

}  // namespace cpu
