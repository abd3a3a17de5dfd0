// Keeps processors busy: for a time, or with a fixed amount of work.
#pragma once

#include <boost/date_time/posix_time/posix_time_types.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <vector>

#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "os/ThreadOperations.h"
#include "os/TimeOperations.h"

namespace cpu {

/// Any number of threads may use one at once.
class StressAlgorithm : boost::noncopyable {
public:
    typedef boost::posix_time::time_duration Duration;
    typedef std::vector<Duration> Durations;

    virtual ~StressAlgorithm() {}
    /// Returns after the duration, or a moment later.
    virtual void foregroundStress(Duration duration) = 0;
    /// Returns the processor time that it took, for each processor in turn.
    virtual Durations performTimedExercise(UINT64 iterations) = 0;
    /// The same for threads, which can't return it.
    virtual void performTimedExerciseRef(UINT64 iterations, Durations& elapsed) {
        elapsed = performTimedExercise(iterations);
    }
    /// From the next call on. HIGH_PRIORITY at first.
    virtual void setPriority(ThreadPriority priority) = 0;
};

typedef boost::shared_ptr<StressAlgorithm> StressAlgorithmPtr;

/// Loads the processor that the calling thread runs on.
class SimpleStressAlgorithm : public StressAlgorithm {
public:
    SimpleStressAlgorithm(const boost::shared_ptr<ThreadOperations>& threadOperations,
                          const boost::shared_ptr<TimeOperations>& timeOperations)
        : threadOperations(threadOperations), timeOperations(timeOperations) {}

    void foregroundStress(Duration duration) override;
    Durations performTimedExercise(UINT64 iterations) override;
    void setPriority(ThreadPriority newPriority) override { priority = newPriority; }

private:
    boost::shared_ptr<ThreadOperations> threadOperations;
    boost::shared_ptr<TimeOperations> timeOperations;
    ThreadPriority priority = HIGH_PRIORITY;
};

/// Runs another algorithm on each processor of a set at once, and waits for all.
class MultiThreadedStressAlgorithm : public StressAlgorithm {
public:
    MultiThreadedStressAlgorithm(const boost::shared_ptr<ThreadOperations>& threadOperations,
                                 const LogicalProcessorSet& processors, const StressAlgorithmPtr& inner)
        : threadOperations(threadOperations), processors(processors), inner(inner) {}

    void foregroundStress(Duration duration) override;
    Durations performTimedExercise(UINT64 iterations) override;
    void setPriority(ThreadPriority priority) override { inner->setPriority(priority); }

private:
    void runOnAll(const boost::function<void(std::size_t index)>& job);

    boost::shared_ptr<ThreadOperations> threadOperations;
    LogicalProcessorSet processors;
    StressAlgorithmPtr inner;
};

}  // namespace cpu
