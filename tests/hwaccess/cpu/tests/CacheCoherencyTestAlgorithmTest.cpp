#include "hwaccess/cpu/tests/CacheCoherencyTestAlgorithm.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "support/FailingAllocations.h"
#include "support/FakeThreadOperations.h"
#include "support/RecordingFacade.h"

namespace cpu {
namespace {

constexpr UINT64 UNREADABLE = 1;

/// Can't read the record of one processor.
struct Finder : ProcessorPackageInformationFinder {
    std::string getLogicalProcessorSlotDesignation(UINT64 processor) override {
        if (processor == UNREADABLE) throw std::runtime_error("no table");
        return "Proc " + std::to_string(processor);
    }
};

enum Fault { LOST_INCREMENT = 1, OLD_COPY = 2 };

/// Loses an increment of one processor, or shows the thread that has made it what the round before left. That
/// thread can also be blind for what some processors write.
struct FaultyBuffer : AlignedMemoryBuffer {
    FaultyBuffer(UINT64 size, UINT64 alignment, UINT64 faultyProcessor, int faults,
                 const std::set<UINT64>& unseenProcessors)
        : AlignedMemoryBuffer(size, alignment, boost::make_shared<UnixLikeAlignedMemoryAllocator>()),
          faultyByte(faultyProcessor < alignment ? getAddressInSegment(1, faultyProcessor) : nullptr),
          ownerOfCopy(faults & OLD_COPY ? boost::this_thread::get_id() : boost::thread::id()),
          lost(!(faults & LOST_INCREMENT)),
          unseenProcessors(unseenProcessors) {}
    void incrementValue(UINT8* address) const override {
        if (address == faultyByte && !lost)
            lost = true;
        else
            AlignedMemoryBuffer::incrementValue(address);
    }
    void resetValue(UINT8* address) const override {
        if (address == faultyByte) copy = *address;
        AlignedMemoryBuffer::resetValue(address);
    }
    UINT8 getValue(UINT8* address) const override {
        if (boost::this_thread::get_id() == maker &&
            unseenProcessors.count((address - getAddressInSegment(0, 0)) % getAlignment()))
            return 0;
        const bool isOld = address == faultyByte && boost::this_thread::get_id() == ownerOfCopy;
        return isOld ? copy : AlignedMemoryBuffer::getValue(address);
    }
    UINT8* faultyByte;
    boost::thread::id ownerOfCopy;
    mutable UINT8 copy = 0;
    mutable bool lost;
    const boost::thread::id maker = boost::this_thread::get_id();
    const std::set<UINT64> unseenProcessors;
};

struct BufferFactory : AlignedMemoryBufferFactory {
    boost::shared_ptr<AlignedMemoryBuffer> create(UINT64 size, UINT64 alignment) const override {
        lineSize = alignment;
        return boost::make_shared<FaultyBuffer>(size, alignment, faultyProcessor, faults, unseenProcessors);
    }
    UINT64 faultyProcessor = ~0ULL;
    int faults = LOST_INCREMENT;
    std::set<UINT64> unseenProcessors;
    mutable UINT64 lineSize = 0;
};

/// Works few rounds, and notes who works in which interval of the progress.
struct Helper : CacheCoherencyTestAlgorithmHelper {
    Helper() : CacheCoherencyTestAlgorithmHelper(boost::make_shared<Finder>()) {}
    bool modifySharedData(AlignedMemoryBuffer& buffer, ThreadBarrier& barrier, unsigned long processor,
                          unsigned long rounds, unsigned long increments, UI_Facade& facade) override {
        {
            boost::lock_guard<boost::mutex> lock(mutex);
            this->rounds = rounds;
            batches.resize(dynamic_cast<RecordingFacade&>(facade).completedIntervals + 1);
            batches.back().insert(processor);
        }
        return CacheCoherencyTestAlgorithmHelper::modifySharedData(buffer, barrier, processor, 2, increments,
                                                                   facade);
    }
    boost::mutex mutex;
    unsigned long rounds = 0;
    std::vector<std::set<UINT64>> batches;
};

class CacheCoherencyTestAlgorithmTest : public testing::Test {
protected:
    typedef std::vector<std::set<UINT64>> Sets;

    CacheCoherencyTestAlgorithm makeAlgorithm(const Sets& packages, unsigned long cacheSize = 1024,
                                              unsigned long lineSize = 64, UINT32 otherProcessors = 0) {
        ProcessorPackageHandles handles;
        threads->logicalProcessorCount = otherProcessors;
        for (const std::set<UINT64>& package : packages) {
            handles.push_back(
                ProcessorPackageHandle(0, 0xFFFF, LogicalProcessorSet(package.begin(), package.end())));
            threads->logicalProcessorCount += package.size();
        }
        return CacheCoherencyTestAlgorithm(helper, buffers, handles, cacheSize, lineSize, threads);
    }
    void run(const Sets& packages, unsigned long cacheSize = 1024, unsigned long lineSize = 64,
             UINT32 otherProcessors = 0) {
        makeAlgorithm(packages, cacheSize, lineSize, otherProcessors).run(facade);
    }
    static Event failureOf(UINT64 processor) {
        return Evt::cacheCoherencyFailure + Msg::processorPackageN % ("Proc " + std::to_string(processor));
    }

    boost::shared_ptr<FakeThreadOperations> threads = boost::make_shared<FakeThreadOperations>();
    boost::shared_ptr<Helper> helper = boost::make_shared<Helper>();
    boost::shared_ptr<BufferFactory> buffers = boost::make_shared<BufferFactory>();
    RecordingFacade facade;
};

TEST_F(CacheCoherencyTestAlgorithmTest, ProcessorsOfAllPackagesMeetInEachBatch) {
    const struct {
        const char* name;
        Sets packages;
        Sets batches;
    } cases[] = {
        {"One", {{0, 1, 2}}, {{0, 1, 2}}},
        {"Equal", {{0, 2, 4, 6}, {1, 3, 5, 7}}, {{0, 2, 1, 3}, {4, 6, 5, 7}}},
        {"Unequal", {{0, 1, 2, 3, 4}, {5}}, {{0, 5, 1}, {2, 3, 4}}},
        {"NobodyAlone", {{0}, {1}, {2}}, {{0, 1, 2}}},
        {"RestJoins", {{0, 1, 2}, {3, 4}}, {{0, 3}, {1, 4, 2}}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        helper->batches.clear();
        facade.beginRun();
        run(row.packages);
        EXPECT_EQ(helper->batches, row.batches);
        EXPECT_EQ(facade.progressTotal, row.batches.size());
        EXPECT_EQ(facade.completedIntervals, row.batches.size());
        EXPECT_EQ(facade.events.getEventCount(), 0u);
    }
}

TEST_F(CacheCoherencyTestAlgorithmTest, WrongDataNamesThePackage) {
    buffers->faultyProcessor = 3;
    for (const int faults : {+LOST_INCREMENT, +OLD_COPY, LOST_INCREMENT | OLD_COPY}) {
        buffers->faults = faults;
        facade.beginRun();
        run({{0, 1}, {2, 3}});
        EXPECT_EQ(facade.events.getAllEvents(), std::vector<Event>{failureOf(3)}) << faults;
    }

    facade.beginRun();
    buffers->faultyProcessor = UNREADABLE;
    run({{0, 1}});
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::cacheCoherencyFailure + Msg::processorPackageN % std::string()});
}

TEST_F(CacheCoherencyTestAlgorithmTest, NoSocketIsNamedWhenTheFaultMayBeTheLookingProcessors) {
    const struct {
        const char* name;
        Sets packages;
        std::set<UINT64> unseen;
        std::vector<Event> events;
        UINT64 faultyProcessor = ~0ULL;  // sees its fault itself
    } cases[] = {
        {"OneSocket", {{0, 2, 3}}, {0, 2}, {failureOf(0), failureOf(2)}},
        {"OneOfTwoSockets", {{0, 1}, {2, 3}}, {2, 3}, {failureOf(2), failureOf(3)}},
        {"AllButTheLookingProcessor", {{0, 1}, {2, 3}}, {0, 1, 3}, {Evt::cacheCoherencyFailure}},
        {"TwoOfThreeSockets", {{0}, {1}, {2}}, {0, 1}, {Evt::cacheCoherencyFailure}},
        {"OneKnowsItself", {{0, 1}, {2, 3}}, {0, 3}, {failureOf(3), Evt::cacheCoherencyFailure}, 3},
    };
    for (const auto& row : cases) {
        buffers->unseenProcessors = row.unseen;
        buffers->faultyProcessor = row.faultyProcessor;
        facade.beginRun();
        run(row.packages);
        EXPECT_EQ(facade.events.getAllEvents(), row.events) << row.name;
    }
}

TEST_F(CacheCoherencyTestAlgorithmTest, AFaultLastsHoweverItsAttemptEnds) {
    const Event warning = Evt::valueNotAvailable + Msg::actualExpected % 4u % 5u;
    for (const int faults : {+LOST_INCREMENT, +OLD_COPY, 0}) {
        SCOPED_TRACE(faults);
        const std::vector<Event> seen(faults ? 1 : 0, failureOf(0));
        CacheCoherencyTestAlgorithm algorithm = makeAlgorithm({{0, 1}, {2, 3}}, 1024, 64, 1);
        buffers->faultyProcessor = 0;
        buffers->faults = faults;
        threads->refused = {1};  // in the second batch
        facade.beginRun();
        EXPECT_THROW(algorithm.run(facade), err::SoftwareInvalidArgument);
        std::vector<Event> events = seen;
        events.insert(events.begin(), warning);
        EXPECT_EQ(facade.events.getAllEvents(), events);

        buffers->faults = 0;
        threads->refused.clear();
        facade.beginRun();
        algorithm.run(facade);
        EXPECT_EQ(facade.events.getAllEvents(), faults ? seen : std::vector<Event>{warning});
    }
}

TEST_F(CacheCoherencyTestAlgorithmTest, ProcessorsThatNoPackageListsAreAWarning) {
    run({{0, 1}}, 1024, 64, 6);
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::valueNotAvailable + Msg::actualExpected % 2u % 8u});
}

TEST_F(CacheCoherencyTestAlgorithmTest, AProcessorBeyondTheBufferIsAWarning) {
    ThreadBarrier barrier(1);
    helper->modifySharedData(*buffers->create(128, 64), barrier, 64, 2, 32, facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::cacheCoherencyBufferOverflow +
                                 Msg::processorPackageN % std::string("Proc 64")});
}

TEST_F(CacheCoherencyTestAlgorithmTest, EveryProcessorHasAByteOfItsOwnInEachLine) {
    run({{0, 64}}, 4096);  // processor 64 would write where processor 0 of the next line does
    EXPECT_EQ(buffers->lineSize, 128u);
    EXPECT_EQ(facade.events.getEventCount(), 0u);
    EXPECT_EQ(helper->rounds, 0x20000000u / 2048 / 2);
}

TEST_F(CacheCoherencyTestAlgorithmTest, RefusesWhatItCannotTest) {
    const struct {
        const char* name;
        Sets packages;
        unsigned long cacheSize = 1024;
        unsigned long lineSize = 64;
        UINT32 otherProcessors = 0;
    } cases[] = {
        {"NoPackage", {}},
        {"NoLine", {{0, 1}}, 1024, 0},
        {"LongLine", {{0, 1}}, 1UL << 20, 1UL << 19},
        {"NoCache", {{0, 1}}, 1},
        {"MoreThanTheMemory", {{0, 1}}, 1UL << 40},
        {"FewerProcessorsThanPackages", {{0}, {}}},
        {"EmptyPackage", {{0, 1}, {}}},
        {"TwiceTheSameProcessor", {{0}, {0}}},
        {"OneOfManyProcessors", {{0}}, 1024, 64, 3},
    };
    for (const auto& row : cases)
        EXPECT_THROW(run(row.packages, row.cacheSize, row.lineSize, row.otherProcessors),
                     err::UnexpectedValueError)
            << row.name;
    EXPECT_THROW(run({{0, ~0ULL - 1}}), err::SoftwareInvalidArgument);  // no line is that long
    EXPECT_EQ(facade.calls, 0u);
}

TEST_F(CacheCoherencyTestAlgorithmTest, NobodyWaitsForAWorkerThatDoesNotCome) {
    threads->refused = {3};
    EXPECT_THROW(run({{0, 1, 2, 3}}), err::SoftwareInvalidArgument);
    threads->refused.clear();
    threads->launchesLeft = 3;
    EXPECT_THROW(run({{0, 1, 2, 3}}), std::runtime_error);
    EXPECT_TRUE(helper->batches.empty());

    threads->launchesLeft = 1000;
    getResultsOf([&] {
        run({{0, 1, 2}});
        return true;
    });
}

TEST_F(CacheCoherencyTestAlgorithmTest, AWorkerReachesTheBarrierWithoutMemory) {
    struct Barrier : ThreadBarrier {
        Barrier() : ThreadBarrier(1) {}
        void wait() override { memoryWasMissed = failing.end(); }
        FailingAllocations failing;
        bool memoryWasMissed = true;
    };
    const auto buffer = buffers->create(128, 64);
    CacheCoherencyTestAlgorithmHelper worker(boost::make_shared<Finder>());
    Barrier barrier;
    worker.modifySharedData(*buffer, barrier, 0, 2, 32, facade);
    EXPECT_FALSE(barrier.memoryWasMissed);
}

}  // namespace
}  // namespace cpu
