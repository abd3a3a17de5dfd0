#include "mgmt/ManagementProcessorLock.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "support/FakeInterprocessOperations.h"

namespace {

TEST(ManagementProcessorLockTest, AThreadThatHoldsItHasItAgainAtOnce) {
    FakeInterprocessOperations operations;
    ManagementProcessorLock library, tool;  // two roads
    {
        const auto held = library.take(operations);
        { const auto again = tool.take(operations); }
        { const auto again = library.take(operations); }
        EXPECT_EQ(operations.held, 1);
        EXPECT_EQ(operations.waits.size(), 1u);

        std::thread([&] { const auto other = tool.take(operations); }).join();
        EXPECT_EQ(operations.waits.size(), 2u);
    }
    EXPECT_EQ(operations.held, 0);
    const auto next = tool.take(operations);
    EXPECT_EQ(operations.held, 1);
}

TEST(ManagementProcessorLockTest, AnEndingProcessLeavesItToOthers) {
    const auto end = [] {
        FakeInterprocessOperations operations;
        ManagementProcessorLock lock;
        const auto held = lock.take(operations);
        ManagementProcessorLock::end(operations);
        const bool isReleased = operations.waits == std::vector<unsigned int>{300, 1};
        std::thread([&] { const auto late = lock.take(operations); }).join();
        std::_Exit(isReleased && operations.waits.size() == 2 ? 0 : 1);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

}  // namespace
