#include "hwaccess/cpu/tests/StressAlgorithm.h"

#include <boost/thread/thread.hpp>

#include <algorithm>
#include <atomic>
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

StressAlgorithm::Duration SimpleStressAlgorithm::performTimedExercise(UINT64 iterations) {
    const auto context = threadOperations->createThreadPriorityContext(priority);
    unsigned int seed = 1;
    const Duration start = timeOperations->getThreadProcessorTime();
    exercise(iterations, seed);
    return timeOperations->getThreadProcessorTime() - start;
}

void MultiThreadedStressAlgorithm::foregroundStress(Duration duration) {
    runOnAll([inner = inner, duration] { inner->foregroundStress(duration); });
}

StressAlgorithm::Duration MultiThreadedStressAlgorithm::performTimedExercise(UINT64 iterations) {
    std::atomic<long long> microseconds = 0;
    runOnAll([&] { microseconds += inner->performTimedExercise(iterations).total_microseconds(); });
    return boost::posix_time::microseconds(microseconds / std::max<long long>(std::ssize(processors), 1));
}

void MultiThreadedStressAlgorithm::runOnAll(const ThreadGroup::Job& job) {
    JoinedThreads threads(*threadOperations);
    for (const UINT64 processor : processors) threads.launch(job, processor);
    threads.join();
}

}  // namespace cpu
