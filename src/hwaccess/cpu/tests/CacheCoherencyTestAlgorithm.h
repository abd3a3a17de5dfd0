// Lets processors write to the same cache lines at once, each to a byte of its own, and read it back.
#pragma once

#include <vector>

#include "hwaccess/cpu/AlignedMemoryBuffer.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "hwaccess/cpu/discovery/ProcessorPackageInformationFinder.h"
#include "hwaccess/cpu/tests/SeenFaults.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"
#include "os/ThreadOperations.h"

namespace cpu {

/// What each processor does.
class CacheCoherencyTestAlgorithmHelper : boost::noncopyable {
public:
    explicit CacheCoherencyTestAlgorithmHelper(
        const boost::shared_ptr<ProcessorPackageInformationFinder>& finder)
        : finder(finder) {}
    virtual ~CacheCoherencyTestAlgorithmHelper() {}
    /// Runs on that logical processor and begins when all of the barrier have come. Leaves the number of
    /// increments in each of its bytes; false when it has read another one there.
    virtual bool modifySharedData(AlignedMemoryBuffer& buffer, ThreadBarrier& barrier,
                                  unsigned long logicalProcessor, unsigned long rounds,
                                  unsigned long incrementsPerByte, UI_Facade& facade);
    Event describeFailure(unsigned long logicalProcessor);

private:
    boost::shared_ptr<ProcessorPackageInformationFinder> finder;
};

/// Processors of all packages work together, as many at a time as a package has.
class CacheCoherencyTestAlgorithm : public TestAlgorithm {
public:
    /// Sizes are in bytes.
    CacheCoherencyTestAlgorithm(const boost::shared_ptr<CacheCoherencyTestAlgorithmHelper>& helper,
                                const boost::shared_ptr<AlignedMemoryBufferFactory>& bufferFactory,
                                const ProcessorPackageHandles& packages, unsigned long cacheSize,
                                unsigned long cacheLineSize,
                                const boost::shared_ptr<ThreadOperations>& threadOperations)
        : helper(helper),
          bufferFactory(bufferFactory),
          packages(packages),
          cacheSize(cacheSize),
          cacheLineSize(cacheLineSize),
          threadOperations(threadOperations) {}

    /// Throws err::UnexpectedValueError for sizes and packages that can't be tested.
    void run(UI_Facade& facade) override;

private:
    struct Worker;
    typedef std::vector<Worker> Batch;

    std::vector<Batch> makeBatches(std::size_t threadsPerPackage) const;
    unsigned long getLineSize(UINT32 logicalProcessorCount) const;
    void runBatch(Batch& batch, const boost::shared_ptr<AlignedMemoryBuffer>& buffer, unsigned long rounds,
                  UI_Facade& facade);
    static void lookFromOutside(Batch& batch, const AlignedMemoryBuffer& buffer);
    void reportLooks(const std::vector<Batch>& batches, UI_Facade& facade);

    boost::shared_ptr<CacheCoherencyTestAlgorithmHelper> helper;
    boost::shared_ptr<AlignedMemoryBufferFactory> bufferFactory;
    ProcessorPackageHandles packages;
    unsigned long cacheSize;
    unsigned long cacheLineSize;
    boost::shared_ptr<ThreadOperations> threadOperations;
    SeenFaults faults;
};

}  // namespace cpu
