/*
 * Looks for caches that disagree by letting processors count in neighbouring bytes of the same
 * lines. run() checks the sizes, sorts the processors into batches and runs these one after the
 * other on a single buffer. The workers of a batch start together at a barrier, and each compares
 * its bytes with its own count. After they have ended, the calling thread reads the bytes again,
 * and reportLooks() tells at the end what only this second look has found.
 */
#include "hwaccess/cpu/tests/CacheCoherencyTestAlgorithm.h"

#include <algorithm>
#include <latch>
#include <set>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/OnScopeExit.h"
#include "hwaccess/cpu/tests/JoinedThreads.h"

namespace cpu {

namespace {

constexpr unsigned long INCREMENTS_PER_BYTE = 32;
constexpr unsigned long BYTES_PER_RUN = 0x20000000;
// The count changes from round to round, which takes at least two of them.
constexpr unsigned long MINIMUM_ROUNDS = 2;
// One alone shares no cache line with anybody.
constexpr std::size_t MINIMUM_BATCH = 2;
// Sizes come from a file: larger ones would take the machine's memory, or leave most lines untested.
constexpr unsigned long MAXIMUM_CACHE_SIZE = 1UL << 32;
constexpr unsigned long MAXIMUM_CACHE_LINE_SIZE = 4096;

void require(bool condition, const char* reason, UINT64 value) {
    if (!condition)
        throw err::UnexpectedValueError("virtual void cpu::CacheCoherencyTestAlgorithm::run(UI_Facade&)",
                                        reason, value);
}

}  // namespace

// Each processor owns the byte at its own number in every segment: number 5 with an alignment of
// 64 has bytes 5, 69, 133 and so on. The others write to the same lines meanwhile, so these must
// travel between the caches without losing anybody's bytes.
bool CacheCoherencyTestAlgorithmHelper::modifySharedData(AlignedMemoryBuffer& buffer, ThreadBarrier& barrier,
                                                         unsigned long logicalProcessor, unsigned long rounds,
                                                         unsigned long incrementsPerByte, UI_Facade& facade) {
    // Nothing that can throw comes before the barrier: the others would wait there for ever.
    barrier.wait();
    const unsigned long segments = buffer.getNumberOfSegments();
    const unsigned long alignment = buffer.getAlignment();
    const unsigned long size = buffer.getSize();
    dbg::info(0) << "CacheCoherencyTestAlgorithm; logicalProcessorID=" << logicalProcessor
                 << "; bufferSize= " << size << std::endl;

    bool failed = false;
    bool overflown = false;
    // The parity is counted from the end, so that the last round leaves exactly incrementsPerByte,
    // which lookFromOutside() expects. With 32 and three rounds the counts are 32, 33, 32.
    for (unsigned long round = 0; round < rounds; ++round) {
        // Not the number of the round before: a line that somebody has kept since then would look right.
        const unsigned long increments = incrementsPerByte + (rounds - 1 - round) % 2;
        for (unsigned long segment = 0; segment < segments; ++segment) {
            // A segment can reach past the end: with a size of 100 and an alignment of 64,
            // processor 40 would be at 104 in segment 1 and skips it.
            if (logicalProcessor + alignment * segment >= size) {
                overflown = true;
                dbg::info(0) << "Reached the end of the memory buffer, segment = " << segment
                             << " logicalProcessorID = " << logicalProcessor << " alignment = " << alignment
                             << std::endl;
                continue;
            }
            UINT8* const address = buffer.getAddressInSegment(segment, logicalProcessor);
            buffer.resetValue(address);
            for (unsigned long ii = 0; ii < increments; ++ii) buffer.incrementValue(address);
            if (buffer.getValue(address) != increments) failed = true;
        }
    }
    // One event, however many segments were skipped. A failure is left to the caller to report.
    if (overflown && !failed)
        facade.reportEvent(Evt::cacheCoherencyBufferOverflow + finder->describeSocketOf(logicalProcessor));
    return !failed;
}

Event CacheCoherencyTestAlgorithmHelper::describeFailure(unsigned long logicalProcessor) {
    return Evt::cacheCoherencyFailure + finder->describeSocketOf(logicalProcessor);
}

// The worker's thread writes isSound, and the calling thread writes looksSound after the join. The
// jobs refer to the element itself, so a batch must not grow or move while they run.
struct CacheCoherencyTestAlgorithm::Worker {
    std::size_t package;
    std::size_t thread;
    UINT64 logicalProcessor;
    bool isSound = true;  // as it sees its bytes itself
    bool looksSound = true;
};

void CacheCoherencyTestAlgorithm::run(UI_Facade& facade) {
    if (faults.reportAgain(facade)) return;
    const UINT32 logicalProcessorCount = threadOperations->getSystemLogicalProcessorCount();
    const unsigned long bufferSize = cacheSize / 2;
    const std::size_t packageCount = packages.size();
    require(packageCount != 0, "Amount of packages cannot be 0.", 0);
    require(cacheLineSize != 0 && cacheLineSize <= MAXIMUM_CACHE_LINE_SIZE,
            "No cache has lines of this size.", cacheLineSize);
    // A cache size of 0 or 1 gives a buffer size of 0, by which the rounds are divided below.
    require(bufferSize != 0 && cacheSize <= MAXIMUM_CACHE_SIZE, "No cache has this size.", cacheSize);
    require(logicalProcessorCount >= packageCount, "There are fewer logical processors than packages.",
            logicalProcessorCount);
    std::vector<Batch> batches = makeBatches(logicalProcessorCount / packageCount);
    // Each package has a processor, so there is a first batch. Only this one can be too small,
    // since makeBatches() leaves no small rest behind it.
    require(batches.front().size() >= MINIMUM_BATCH || logicalProcessorCount == 1,
            "Only one of the system's logical processors is in a package.", logicalProcessorCount);

    const boost::shared_ptr<AlignedMemoryBuffer> buffer =
        bufferFactory->create(bufferSize, getLineSize(logicalProcessorCount));
    dbg::info(0) << "CacheCoherencyTestAlgorithm: logicalProcessorCount=" << logicalProcessorCount
                 << ": AMOUNT_OF_PACKAGES=" << packageCount << std::endl;
    // All processors together sweep about BYTES_PER_RUN. A cache of 8 MiB gives a buffer of 4 MiB,
    // so 16 processors do 128 / 16 = 8 rounds.
    const unsigned long rounds = std::max(MINIMUM_ROUNDS, BYTES_PER_RUN / bufferSize / logicalProcessorCount);
    facade.setProgressTotal(static_cast<unsigned int>(batches.size()));
    UINT32 listed = 0;
    for (const Batch& batch : batches) listed += static_cast<UINT32>(batch.size());
    // Processors outside the given packages aren't tested; the run says so and goes on.
    if (listed < logicalProcessorCount)
        facade.reportEvent(Evt::valueNotAvailable + Msg::actualExpected % listed % logicalProcessorCount);
    try {
        for (Batch& batch : batches) {
            runBatch(batch, buffer, rounds, facade);
            facade.incrementProgress(1);
        }
    } catch (...) {
        // Batches finished before the exception still get their report. The others have looksSound
        // set from the start and add nothing.
        reportLooks(batches, facade);
        throw;
    }
    reportLooks(batches, facade);
}

/// Takes the packages in turn, so that each batch has processors of all of them.
std::vector<CacheCoherencyTestAlgorithm::Batch> CacheCoherencyTestAlgorithm::makeBatches(
    std::size_t threadsPerPackage) const {
    std::vector<std::vector<UINT64>> processors;
    std::size_t largest = 0;
    LogicalProcessorSet known;
    for (const ProcessorPackageHandle& package : packages) {
        const LogicalProcessorSet set = package.getLogicalProcessors();
        require(!set.empty(), "A package has no logical processors.", package.getPackageID());
        // A processor listed twice would have two workers counting in the same byte.
        for (const UINT64 processor : set)
            require(known.insert(processor).second, "A logical processor is in two packages.", processor);
        processors.emplace_back(set.begin(), set.end());
        largest = std::max(largest, set.size());
    }
    Batch workers;
    // Packages {0, 1} and {4, 5, 6} give the order 0, 4, 1, 5, 6: one that has run out is passed
    // over.
    for (std::size_t thread = 0; thread < largest; ++thread)
        for (std::size_t package = 0; package < processors.size(); ++package)
            if (thread < processors[package].size())
                workers.push_back({package, thread, processors[package][thread]});

    const std::size_t batchSize = std::max(threadsPerPackage, MINIMUM_BATCH);
    std::vector<Batch> batches;
    for (auto first = workers.begin(); first != workers.end();) {
        const std::size_t left = workers.end() - first;
        // The last batch takes the rest as well: ten workers in batches of four make 4 and 6, not
        // 4, 4 and 2.
        const auto last = left < 2 * batchSize ? workers.end() : first + batchSize;
        batches.emplace_back(first, last);
        first = last;
    }
    return batches;
}

/// Gives each processor a byte in every line. Stops at the buffer's size, which no buffer takes.
unsigned long CacheCoherencyTestAlgorithm::getLineSize(UINT32 logicalProcessorCount) const {
    // Numbers can have gaps, so the highest one matters as well as the amount: processor 130 needs
    // 131 bytes, and a line of 64 grows to 256.
    UINT64 bytesNeeded = logicalProcessorCount;
    for (const ProcessorPackageHandle& package : packages)
        for (const UINT64 processor : package.getLogicalProcessors())
            bytesNeeded = std::max(bytesNeeded, processor + 1);
    unsigned long lineSize = cacheLineSize;
    // run() has refused a line size of 0, which doubling would never change.
    while (lineSize < bytesNeeded && lineSize <= cacheSize / 2) {
        lineSize *= 2;
        dbg::info(0) << "Increasing CacheCoherencyTest buffer line size to " << lineSize << std::endl;
    }
    return lineSize;
}

void CacheCoherencyTestAlgorithm::runBatch(Batch& batch, const boost::shared_ptr<AlignedMemoryBuffer>& buffer,
                                           unsigned long rounds, UI_Facade& facade) {
    const boost::shared_ptr<ThreadBarrier> barrier =
        threadOperations->createThreadBarrier(static_cast<unsigned int>(batch.size()));
    // A worker that doesn't reach the barrier keeps the others there for ever. So nobody goes there before
    // all are on their processors.
    std::latch decision(1);
    // Written before the latch opens and read after it, so it needs no lock. It stands before
    // threads, as the latch does, because the jobs refer to both and locals are destroyed in
    // reverse order.
    bool allPinned = false;
    JoinedThreads threads(*threadOperations);
    {
        // Opens the latch even when a launch throws. Then allPinned is still false, and the
        // workers already started return without going to the barrier.
        const OnScopeExit decide([&] { decision.count_down(); });
        for (Worker& worker : batch) {
            const UINT64 processor = worker.logicalProcessor;
            dbg::info(0) << "CacheCoherencyTestAlgorithm: starting algorithm for processor=" << worker.package
                         << "; threadNo=" << worker.thread << "; logicalIndex=" << processor << std::endl;
            threads.launch(
                [&, &worker = worker] {
                    decision.wait();
                    if (!allPinned) return;
                    worker.isSound = helper->modifySharedData(*buffer, *barrier, worker.logicalProcessor,
                                                              rounds, INCREMENTS_PER_BYTE, facade);
                    if (!worker.isSound)
                        faults.report(helper->describeFailure(worker.logicalProcessor), facade);
                },
                processor);
        }
        allPinned = threads.waitForPinning();
    }
    // Has to follow the block: with the latch still closed, the workers would never end.
    threads.join();
    lookFromOutside(batch, *buffer);
}

/// The workers have read their bytes through their own caches. What others see shows whether these agree.
void CacheCoherencyTestAlgorithm::lookFromOutside(Batch& batch, const AlignedMemoryBuffer& buffer) {
    for (UINT64 segment = 0; segment < buffer.getNumberOfSegments(); ++segment)
        for (Worker& worker : batch) {
            UINT8* const address = buffer.getAddressInSegment(segment, worker.logicalProcessor);
            if (buffer.getValue(address) != INCREMENTS_PER_BYTE) worker.looksSound = false;
        }
}

/// The fault can be the looking processor's own. Then others look wrong in its socket, too, but perhaps not
/// in each batch.
void CacheCoherencyTestAlgorithm::reportLooks(const std::vector<Batch>& batches, UI_Facade& facade) {
    std::set<std::size_t> packages;
    std::vector<UINT64> unreported;
    for (const Batch& batch : batches)
        for (const Worker& worker : batch) {
            if (worker.looksSound) continue;
            packages.insert(worker.package);
            // A worker that failed by its own reading was reported in runBatch(), but its package
            // still counts.
            if (worker.isSound) unreported.push_back(worker.logicalProcessor);
        }
    // Wrong looks in several packages can't be laid to one of them, so a single event without a
    // socket stands for all. Within one package, each event names the socket.
    if (packages.size() > 1 && !unreported.empty())
        faults.report(Evt::cacheCoherencyFailure, facade);
    else
        for (const UINT64 processor : unreported) faults.report(helper->describeFailure(processor), facade);
}

}  // namespace cpu
