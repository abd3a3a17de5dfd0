#include "os/ThreadOperations.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <stdexcept>
#include <vector>

#include "events/Canceled.h"
#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "support/FailingAllocations.h"
#include "support/MessageOf.h"

/// In the place of the C library's: this machine has as many processors as Linux can have, and refuses masks
/// that are too short for them.
extern "C" int sched_getaffinity(pid_t thread, std::size_t size, cpu_set_t* mask) noexcept {
    if (size >= 8192 / 8) return syscall(SYS_sched_getaffinity, thread, size, mask) < 0 ? -1 : 0;
    errno = EINVAL;
    return -1;
}

/// Refuses every processor as one that is offline.
std::atomic<bool> areProcessorsGone = false;

extern "C" int sched_setaffinity(pid_t thread, std::size_t size, const cpu_set_t* mask) noexcept {
    if (!areProcessorsGone) return syscall(SYS_sched_setaffinity, thread, size, mask) < 0 ? -1 : 0;
    errno = EINVAL;
    return -1;
}

namespace {

/// The processors that the calling thread may use.
std::vector<LogicalProcessorIndex> getAllowedProcessors() {
    AffinityMask mask = {};
    sched_getaffinity(0, sizeof mask, mask.data());
    std::vector<LogicalProcessorIndex> processors;
    for (LogicalProcessorIndex ii = 0; ii < LOGICAL_PROCESSOR_LIMIT; ++ii)
        if (CPU_ISSET_S(ii, sizeof mask, mask.data())) processors.push_back(ii);
    return processors;
}

class ThreadOperationsTest : public testing::Test {
protected:
    ThreadOperations threads;
    ThreadGroupPtr group = threads.createThreadGroup();
};

TEST_F(ThreadOperationsTest, PinnedJobsMeetAtABarrierEachOnItsProcessor) {
    const std::vector<LogicalProcessorIndex> processors = getAllowedProcessors();
    const auto barrier = threads.createThreadBarrier(processors.size());
    std::vector<std::vector<LogicalProcessorIndex>> seen(processors.size());
    std::atomic<unsigned int> arrived = 0;
    std::atomic<unsigned int> early = 0;
    for (std::size_t ii = 0; ii < processors.size(); ++ii)
        group->launchThreadOnLogicalProcessor(
            [&, ii] {
                seen[ii] = getAllowedProcessors();
                ++arrived;
                barrier->wait();
                if (arrived != processors.size()) ++early;
            },
            processors[ii]);
    group->joinAll();
    group->rethrowException();

    for (std::size_t ii = 0; ii < processors.size(); ++ii)
        EXPECT_EQ(seen[ii], std::vector<LogicalProcessorIndex>{processors[ii]});
    EXPECT_EQ(early, 0u);
}

TEST_F(ThreadOperationsTest, AffinityIsGivenBackInReverseOrder) {
    const std::vector<LogicalProcessorIndex> before = getAllowedProcessors();
    {
        const auto outer = threads.createThreadAffinityContext(before.back());
        {
            const auto inner = threads.createThreadAffinityContext(before.front());
            EXPECT_EQ(getAllowedProcessors().front(), before.front());
        }
        EXPECT_EQ(getAllowedProcessors(), std::vector<LogicalProcessorIndex>{before.back()});
    }
    EXPECT_EQ(getAllowedProcessors(), before);
}

TEST_F(ThreadOperationsTest, RefusedProcessorKeepsTheJobFromRunning) {
    const std::vector<LogicalProcessorIndex> before = getAllowedProcessors();
    EXPECT_THROW(threads.createThreadAffinityContext(LOGICAL_PROCESSOR_LIMIT), err::SoftwareInvalidArgument);
    EXPECT_EQ(getAllowedProcessors(), before);

    std::atomic<bool> ran = false;
    group->launchThreadOnLogicalProcessor([] {}, before.front());
    EXPECT_TRUE(group->waitForPinning());
    group->launchThreadOnLogicalProcessor([&] { ran = true; }, LOGICAL_PROCESSOR_LIMIT);
    EXPECT_FALSE(group->waitForPinning());
    group->joinAll();
    EXPECT_FALSE(ran);
    try {
        group->rethrowException();
        FAIL() << "nothing thrown";
    } catch (const err::SoftwareInvalidArgument& error) {
        EXPECT_EQ(error.getArgumentValue(), "8192");
        EXPECT_EQ(error.getFailureEvent(), Evt::logicalProcessorMissing + Msg::logicalProcessorN % "8192");
    }
}

TEST_F(ThreadOperationsTest, AThreadThatLeavesItsProcessorEndsWithAnException) {
    const std::vector<LogicalProcessorIndex> processors = getAllowedProcessors();
    if (processors.size() < 2) GTEST_SKIP() << "nowhere to go";
    AffinityMask all = {};
    sched_getaffinity(0, sizeof all, all.data());
    // As Linux does with the threads of a processor that goes offline.
    const auto leaveProcessor = [&](bool isGone) {
        group->launchThreadOnLogicalProcessor(
            [&] {
                sched_setaffinity(0, sizeof all, all.data());
                areProcessorsGone = isGone;
            },
            processors.back());
        group->joinAll();
        areProcessorsGone = false;
    };
    leaveProcessor(false);
    EXPECT_THROW(group->rethrowException(), err::OperatingSystemError);
    leaveProcessor(true);
    EXPECT_THROW(group->rethrowException(), err::SoftwareInvalidArgument);
}

TEST_F(ThreadOperationsTest, AFailedLaunchStartsNoThread) {
    std::atomic<int> ran = 0;
    getResultsOf([&] {
        group->launchThread([&] { ++ran; });
        return true;
    });
    group->joinAll();
    EXPECT_EQ(ran, 1);
}

TEST_F(ThreadOperationsTest, GroupKeepsTheFirstExceptionAndPrefersCancellation) {
    const auto runOne = [&](const ThreadGroup::Job& job) {
        group->launchThread(job);
        group->joinAll();
    };
    const auto fail = [](const char* text) { return [text] { throw std::runtime_error(text); }; };

    runOne(fail("first"));
    runOne(fail("second"));
    EXPECT_EQ(messageOf<std::runtime_error>([&] { group->rethrowException(); }), "first");
    EXPECT_NO_THROW(group->rethrowException());

    runOne(fail("before"));
    runOne([] { throw Canceled(); });
    runOne(fail("after"));
    EXPECT_THROW(group->rethrowException(), Canceled);
    EXPECT_NO_THROW(group->rethrowException());
}

TEST_F(ThreadOperationsTest, PriorityBelongsToTheThreadThatAsksForIt) {
    const int own = getpriority(PRIO_PROCESS, 0);
    int niceValue = 0;
    group->launchThread([&] {
        const auto context = threads.createThreadPriorityContext(LOWEST_PRIORITY);
        niceValue = getpriority(PRIO_PROCESS, 0);
    });
    group->joinAll();
    group->rethrowException();
    EXPECT_EQ(niceValue, 19);
    EXPECT_EQ(getpriority(PRIO_PROCESS, 0), own);
}

}  // namespace
