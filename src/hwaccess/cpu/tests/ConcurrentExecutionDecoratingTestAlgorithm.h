// Runs one algorithm for each logical processor, all at once.
#pragma once

#include <map>

#include "hwaccess/cpu/tests/ConcurrentTestHelper.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"

namespace cpu {

class ConcurrentExecutionDecoratingTestAlgorithm : public TestAlgorithm {
public:
    /// By logical processor number.
    typedef std::map<UINT64, TestAlgorithmPtr> Instances;

    ConcurrentExecutionDecoratingTestAlgorithm(ThreadOperations& threadOperations, const Instances& instances,
                                               const boost::shared_ptr<ConcurrentTestHelper>& helper)
        : threadOperations(threadOperations), instances(instances), helper(helper) {}

    /// When all have ended, reports the helper's events, or throws what ended one of the threads.
    void run(UI_Facade& facade) override;

private:
    ThreadOperations& threadOperations;
    Instances instances;
    boost::shared_ptr<ConcurrentTestHelper> helper;
};

}  // namespace cpu
