// Measures whether the stress heats every processor, and whether the coherency test's cache lines travel.
//
//     ProcessorLoad [seconds]

#include <sys/resource.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "events/Errors.h"
#include "hwaccess/cpu/tests/CacheCoherencyTestAlgorithm.h"
#include "hwaccess/cpu/tests/JoinedThreads.h"
#include "hwaccess/cpu/tests/StressAlgorithm.h"
#include "support/RecordingFacade.h"

namespace {

constexpr UINT64 CACHE_SIZE = 256 * 1024;
constexpr UINT64 CACHE_LINE_SIZE = 64;
constexpr unsigned long ROUNDS = 200;
constexpr unsigned long INCREMENTS_PER_BYTE = 32;

cpu::LogicalProcessorSet findProcessors(ThreadOperations& threadOperations) {
    cpu::LogicalProcessorSet processors;
    for (LogicalProcessorIndex ii = 0; ii < LOGICAL_PROCESSOR_LIMIT; ++ii) {
        try {
            threadOperations.createThreadAffinityContext(ii);
            processors.insert(ii);
        } catch (const err::SoftwareInvalidArgument&) {
            // a gap in the numbers
        }
    }
    return processors;
}

struct MachineTimes {
    MachineTimes() {
        std::ifstream file("/proc/stat");
        std::string name;
        file >> name;
        UINT64 value;
        for (int field = 0; field < 8 && file >> value; ++field) {
            total += value;
            if (field == 3 || field == 4) idle += value;  // idle, and waiting for input or output
        }
    }
    UINT64 total = 0;
    UINT64 idle = 0;
};

struct ProcessTimes {
    ProcessTimes() {
        rusage usage;
        getrusage(RUSAGE_SELF, &usage);
        user = usage.ru_utime.tv_sec + usage.ru_utime.tv_usec * 1e-6;
        system = usage.ru_stime.tv_sec + usage.ru_stime.tv_usec * 1e-6;
    }
    double user;
    double system;
};

void measureStress(const boost::shared_ptr<ThreadOperations>& threadOperations,
                   const cpu::LogicalProcessorSet& processors, int seconds) {
    cpu::MultiThreadedStressAlgorithm stress(
        threadOperations, processors,
        boost::make_shared<cpu::SimpleStressAlgorithm>(threadOperations,
                                                       boost::make_shared<CommonTimeOperations>()));
    const MachineTimes machineBefore;
    const ProcessTimes processBefore;
    stress.foregroundStress(boost::posix_time::seconds(seconds));
    const MachineTimes machine;
    const ProcessTimes process;
    const double user = process.user - processBefore.user;
    const double system = process.system - processBefore.system;
    std::printf("stress for %d s on %zu processors: idle %.2f %% (below 1), user time %.2f %% (from 97)\n",
                seconds, processors.size(),
                100.0 * (machine.idle - machineBefore.idle) / (machine.total - machineBefore.total),
                100.0 * user / (user + system));
}

struct NoFinder : cpu::ProcessorPackageInformationFinder {
    std::string getLogicalProcessorSlotDesignation(UINT64) override { return ""; }
};

/// The slowest worker's time for one visit of one segment, in nanoseconds.
double measureVisit(ThreadOperations& threadOperations, const cpu::LogicalProcessorSet& processors) {
    UINT64 lineSize = CACHE_LINE_SIZE;
    while (lineSize <= *processors.rbegin()) lineSize *= 2;
    const auto buffer = cpu::AlignedMemoryBufferFactory().create(CACHE_SIZE / 2, lineSize);
    const auto barrier = threadOperations.createThreadBarrier(static_cast<unsigned int>(processors.size()));
    cpu::CacheCoherencyTestAlgorithmHelper helper(boost::make_shared<NoFinder>());
    RecordingFacade facade;
    cpu::JoinedThreads threads(threadOperations);
    const ElapsedTimer timer;
    for (const UINT64 processor : processors)
        threads.launch(
            [&, processor] {
                helper.modifySharedData(*buffer, *barrier, processor, ROUNDS, INCREMENTS_PER_BYTE, facade);
            },
            processor);
    threads.join();
    return 1e3 * timer.getElapsedDuration().total_microseconds() / ROUNDS / buffer->getNumberOfSegments();
}

}  // namespace

int main(int argc, char** argv) {
    const auto threadOperations = boost::make_shared<ThreadOperations>();
    const cpu::LogicalProcessorSet processors = findProcessors(*threadOperations);
    measureStress(threadOperations, processors, argc > 1 ? std::atoi(argv[1]) : 10);

    const double one = measureVisit(*threadOperations, {*processors.begin()});
    const double all = measureVisit(*threadOperations, processors);
    std::printf("coherency test, visit of one segment: %.0f ns with one worker, %.0f ns with all%s\n", one,
                all, all > one ? "" : ": no cache line travels");
}
