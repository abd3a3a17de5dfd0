// Real threads that are pinned in name only: any machine has as many processors as a test wants.
#pragma once

#include <boost/make_shared.hpp>
#include <boost/thread/lock_guard.hpp>
#include <boost/thread/mutex.hpp>

#include <limits>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "events/Errors.h"
#include "os/ThreadOperations.h"

class FakeThreadOperations : public ThreadOperations {
public:
    UINT32 logicalProcessorCount = 4;
    /// Processors that no thread may use.
    std::set<LogicalProcessorIndex> refused;
    static constexpr LogicalProcessorIndex ANYWHERE = ~0u;
    /// Called by each thread that is pinned, and with ANYWHERE when it no longer is.
    boost::function<void(LogicalProcessorIndex)> onPinning;
    /// Launches that succeed before one throws std::runtime_error.
    int launchesLeft = std::numeric_limits<int>::max();
    /// Threads that aren't pinned run one after the other: no test depends on who is faster.
    bool takesTurns = false;

    /// Every processor that a thread was pinned to, in order.
    std::vector<LogicalProcessorIndex> takePinned() {
        boost::lock_guard<boost::mutex> lock(mutex);
        return std::exchange(pinned, {});
    }

    UINT32 getSystemLogicalProcessorCount() override { return logicalProcessorCount; }
    boost::shared_ptr<ThreadAffinityContext> createThreadAffinityContext(
        LogicalProcessorIndex index) override {
        if (refused.count(index))
            throw err::SoftwareInvalidArgument("FakeThreadOperations::createThreadAffinityContext()",
                                               "no such processor", "index", std::to_string(index));
        boost::lock_guard<boost::mutex> lock(mutex);
        pinned.push_back(index);
        if (!onPinning) return boost::make_shared<ThreadAffinityContext>();
        onPinning(index);
        return {new ThreadAffinityContext, [this](ThreadAffinityContext* context) {
                    onPinning(ANYWHERE);
                    delete context;
                }};
    }
    ThreadGroupPtr createThreadGroup() override { return boost::make_shared<Group>(*this); }

private:
    class Group : public ThreadGroup {
    public:
        explicit Group(FakeThreadOperations& operations) : ThreadGroup(operations), operations(operations) {}
        void launchThread(const Job& job) override {
            countLaunch();
            ThreadGroup::launchThread(job);
            if (operations.takesTurns) joinAll();
        }
        void launchThreadOnLogicalProcessor(const Job& job, LogicalProcessorIndex index) override {
            countLaunch();
            ThreadGroup::launchThreadOnLogicalProcessor(job, index);
        }

    private:
        void countLaunch() {
            if (operations.launchesLeft-- <= 0) throw std::runtime_error("no more threads");
        }

        FakeThreadOperations& operations;
    };

    boost::mutex mutex;
    std::vector<LogicalProcessorIndex> pinned;
};
