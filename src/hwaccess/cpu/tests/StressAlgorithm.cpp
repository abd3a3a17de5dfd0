#include "hwaccess/cpu/tests/StressAlgorithm.h"

#include <boost/thread/thread.hpp>

#include <complex>
#include <cstdlib>

#include "hwaccess/cpu/tests/JoinedThreads.h"

namespace cpu {

namespace {

constexpr UINT64 BATCH = 1000;

/// The seed is the thread's own: rand() takes a lock, and processors that wait for it stay cool.
void exercise(UINT64 iterations, unsigned int& seed) {
    std::complex<double> sum;
    for (UINT64 ii = 0; ii < iterations; ++ii) {
        const double imaginary = rand_r(&seed);
        const double real = rand_r(&seed);
        sum += std::sqrt(std::complex<double>(real, imaginary));
    }
    // Somebody must want the result, or the compiler drops the work.
    [[maybe_unused]] volatile double used = sum.real() + sum.imag();
}

}  // namespace

void SimpleStressAlgorithm::foregroundStress(Duration duration) {
    const auto context = threadOperations->createThreadPriorityContext(priority);
    const auto timer = timeOperations->createElapsedTimer();
    unsigned int seed = 1;
    while (timer->getElapsedDuration() < duration) {
        boost::this_thread::yield();
        exercise(BATCH, seed);
    }
}

StressAlgorithm::Durations SimpleStressAlgorithm::performTimedExercise(UINT64 iterations) {
    const auto context = threadOperations->createThreadPriorityContext(priority);
    unsigned int seed = 1;
    const Duration start = timeOperations->getThreadProcessorTime();
    exercise(iterations, seed);
    return {timeOperations->getThreadProcessorTime() - start};
}

void MultiThreadedStressAlgorithm::foregroundStress(Duration duration) {
    runOnAll([&](std::size_t) { inner->foregroundStress(duration); });
}

StressAlgorithm::Durations MultiThreadedStressAlgorithm::performTimedExercise(UINT64 iterations) {
    Durations durations(processors.size());
    runOnAll([&](std::size_t index) { durations[index] = inner->performTimedExercise(iterations).front(); });
    return durations;
}

void MultiThreadedStressAlgorithm::runOnAll(const boost::function<void(std::size_t index)>& job) {
    JoinedThreads threads(*threadOperations);
    std::size_t index = 0;
    for (const UINT64 processor : processors) {
        threads.launch([&job, index] { job(index); }, processor);
        ++index;
    }
    threads.join();
}

}  // namespace cpu
