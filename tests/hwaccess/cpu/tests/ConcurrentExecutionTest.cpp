#include <gtest/gtest.h>

#include "events/Evt.h"
#include "hwaccess/cpu/tests/CPU_Test.h"
#include "hwaccess/cpu/tests/ConcurrentExecutionDecoratingTestAlgorithm.h"
#include "support/FakeThreadOperations.h"
#include "support/RecordingFacade.h"

namespace cpu {
namespace {

/// Runs the same function on each of three processors.
class ConcurrentExecutionTest : public testing::Test {
protected:
    struct Instance : TestAlgorithm {
        explicit Instance(const boost::function<void(UI_Facade&)>& body) : body(body) {}
        void run(UI_Facade& facade) override { body(facade); }
        boost::function<void(UI_Facade&)> body;
    };

    ConcurrentExecutionTest()
        : helper(boost::make_shared<ConcurrentTestHelper>(threads.createThreadBarrier(3))) {}
    CPU_Test makeTest(const boost::function<void(UI_Facade&)>& body) {
        const auto instance = boost::make_shared<Instance>(body);
        return CPU_Test(boost::make_shared<ConcurrentExecutionDecoratingTestAlgorithm>(
            boost::ref(threads),
            ConcurrentExecutionDecoratingTestAlgorithm::Instances{
                {2, instance}, {5, instance}, {7, instance}},
            helper));
    }

    FakeThreadOperations threads;
    RecordingFacade facade;
    boost::shared_ptr<ConcurrentTestHelper> helper;
};

TEST_F(ConcurrentExecutionTest, RunsAllAtOnceAndReportsWhatTheyPutTogether) {
    CPU_Test test = makeTest([&](UI_Facade&) {
        helper->rendezvousThreads();  // returns only when all three run
        helper->appendEvent(Evt::badIndex);
    });
    for (const std::size_t events : {3, 6}) {  // a retry runs the same objects again
        facade.beginRun();
        EXPECT_TRUE(test.run(facade));
        EXPECT_EQ(facade.events.getEventCount(), events);
        const auto pinned = threads.takePinned();
        EXPECT_EQ(std::set<UINT64>(pinned.begin(), pinned.end()), (std::set<UINT64>{2, 5, 7}));
    }
}

TEST_F(ConcurrentExecutionTest, WhatEndsAThreadEndsTheRunWhenAllHaveEnded) {
    std::atomic<int> ended = 0;
    CPU_Test cancelled = makeTest([&](UI_Facade& user) {
        ++ended;
        user.reportEvent(Evt::badIndex);
    });
    facade.cancelAtCall = 2;
    EXPECT_FALSE(cancelled.run(facade));
    EXPECT_EQ(ended, 3);

    CPU_Test throwing = makeTest([](UI_Facade&) { throw std::domain_error("not supported5"); });
    EXPECT_THROW(throwing.run(facade), std::domain_error);

    threads.refused = {2};  // the first: those behind it run all the same
    ended = 0;
    CPU_Test refused = makeTest([&](UI_Facade&) { ++ended; });
    EXPECT_THROW(refused.run(facade), err::SoftwareInvalidArgument);
    EXPECT_EQ(ended, 2);
    facade.cancelAtCall = facade.calls + 1;
    EXPECT_FALSE(cancelled.run(facade));
}

TEST_F(ConcurrentExecutionTest, AFailedLaunchWaitsForTheThreadsThatRun) {
    std::atomic<int> ended = 0;
    CPU_Test test = makeTest([&](UI_Facade& user) {
        for (int ii = 0; ii < 1000; ++ii) user.reportEvent(Evt::badIndex);
        ++ended;
    });
    threads.launchesLeft = 2;
    EXPECT_THROW(test.run(facade), std::runtime_error);
    EXPECT_EQ(ended, 2);
}

}  // namespace
}  // namespace cpu
