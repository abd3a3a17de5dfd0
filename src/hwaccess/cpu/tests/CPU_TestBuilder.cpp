/*
 * Chooses the algorithm by the object type in the parameters and wraps it in a CPU_Test. Three
 * types get the parameters alone, and forced power reduction also gets the device operations of
 * the chosen processors. Other types go to buildMultipleTestInstances(), which puts one decorator
 * around an instance for each processor.
 */
#include "hwaccess/cpu/tests/CPU_TestBuilder.h"

#include <boost/make_shared.hpp>

#include "foundation/Debugger.h"
#include "hwaccess/cpu/tests/CPU_Test.h"
#include "hwaccess/cpu/tests/ConcurrentExecutionDecoratingTestAlgorithm.h"
#include "hwaccess/cpu/tests/TestedProcessors.h"
#include "model/TestParameterNames.h"

namespace cpu {

namespace {

namespace Names = TestParameterNames;
namespace Types = Names::TestAlgorithm::ObjectTypeValues;

}  // namespace

TestPtr CPU_TestBuilder::build(const TestParameters& parameters) {
    const std::string type = parameters.getParameterValue(Names::TEST_ALGORITHM, Names::OBJECT_TYPE);
    if (type == Types::CACHE_COHERENCY)
        return boost::make_shared<CPU_Test>(algorithmFactory.createCacheCoherency(parameters));
    if (type == Types::THROTTLE_CHECK)
        return boost::make_shared<CPU_Test>(algorithmFactory.createThrottleCheck(parameters));
    if (type == Types::POWER_STATE_SWITCHING)
        return boost::make_shared<CPU_Test>(algorithmFactory.createPowerStateSwitching(parameters));
    if (type == Types::FORCE_POWER_REDUCTION) {
        // A single algorithm takes the whole map: processors 0 and 2 give two entries, each with
        // operations made for that number.
        LogicalProcessorDeviceOperationsMap deviceOperations;
        for (const UINT64 processor : readLogicalProcessorSet(parameters))
            deviceOperations[processor] = deviceOperationsFactory.create(processor, parameters);
        dbg::info(0) << "virtual TestPtr cpu::CPU_TestBuilder::build(const TestParameters&)"
                     << "deviceOperationsMap length:" << deviceOperations.size() << std::endl;
        return boost::make_shared<CPU_Test>(
            algorithmFactory.createForcePowerReduction(deviceOperations, parameters));
    }
    // No type is refused here, so an unknown name reaches algorithmFactory.create(), too.
    return buildMultipleTestInstances(parameters);
}

TestPtr CPU_TestBuilder::buildMultipleTestInstances(const TestParameters& parameters) {
    const LogicalProcessorSet processors = readLogicalProcessorSet(parameters);
    // The set has no duplicates, so the barrier expects exactly one thread for each instance. With
    // a larger count, threads that meet there would wait for ever.
    const auto helper = boost::make_shared<ConcurrentTestHelper>(
        threadOperations.createThreadBarrier(static_cast<unsigned int>(processors.size())));
    ConcurrentExecutionDecoratingTestAlgorithm::Instances instances;
    for (const UINT64 processor : processors) {
        const DeviceOperationsPtr operations = deviceOperationsFactory.create(processor, parameters);
        instances[processor] = algorithmFactory.create(operations, parameters, helper);
    }
    // The decorator keeps a reference to threadOperations, which must therefore outlive the test.
    return boost::make_shared<CPU_Test>(boost::make_shared<ConcurrentExecutionDecoratingTestAlgorithm>(
        boost::ref(threadOperations), instances, helper));
}

}  // namespace cpu
