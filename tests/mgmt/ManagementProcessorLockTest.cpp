#include "mgmt/ManagementProcessorLock.h"

#include <gtest/gtest.h>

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

}  // namespace
