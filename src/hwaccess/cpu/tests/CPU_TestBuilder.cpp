#include "hwaccess/cpu/tests/CPU_TestBuilder.h"

#include <boost/make_shared.hpp>

#include <locale>
#include <sstream>
#include <stdexcept>

#include "foundation/Utility.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "hwaccess/cpu/tests/CPU_Test.h"
#include "hwaccess/cpu/tests/ConcurrentExecutionDecoratingTestAlgorithm.h"
#include "model/TestParameterNames.h"

namespace cpu {

namespace {

namespace Names = TestParameterNames;
namespace Types = Names::TestAlgorithm::ObjectTypeValues;

LogicalProcessorSet getLogicalProcessorSetFromParameters(const TestParameters& parameters) {
    const std::string& name = Names::DeviceOperations::LOGICAL_PROCESSOR_SET;
    const std::string value = parameters.getParameterValue(Names::DEVICE_OPERATIONS, name);
    std::istringstream text(value);
    text.imbue(std::locale::classic());
    LogicalProcessorSet processors;
    text >> processors;
    // Reading ends at the first thing that isn't a number: the processors behind it would pass untested.
    if (Utility::stringify(processors) != value)
        throw std::invalid_argument(name + " of " + value + " is invalid");
    return processors;
}

}  // namespace

TestPtr CPU_TestBuilder::build(const TestParameters& parameters) {
    const std::string type = parameters.getParameterValue(Names::TEST_ALGORITHM, Names::OBJECT_TYPE);
    if (type == Types::CACHE_COHERENCY)
        return boost::make_shared<CPU_Test>(algorithmFactory.createCacheCoherency(parameters));
    // Tests that need the management processor: nothing here can run them, and the factory says so.
    for (const std::string& missing :
         {Types::FORCE_POWER_REDUCTION, Types::THROTTLE_CHECK, Types::POWER_STATE_SWITCHING})
        if (type == missing)
            return boost::make_shared<CPU_Test>(
                algorithmFactory.create(DeviceOperationsPtr(), parameters, nullptr));
    return buildMultipleTestInstances(parameters);
}

TestPtr CPU_TestBuilder::buildMultipleTestInstances(const TestParameters& parameters) {
    const LogicalProcessorSet processors = getLogicalProcessorSetFromParameters(parameters);
    const auto helper = boost::make_shared<ConcurrentTestHelper>(
        threadOperations.createThreadBarrier(static_cast<unsigned int>(processors.size())));
    ConcurrentExecutionDecoratingTestAlgorithm::Instances instances;
    for (const UINT64 processor : processors) {
        const DeviceOperationsPtr operations = deviceOperationsFactory.create(processor, parameters);
        instances[processor] = algorithmFactory.create(operations, parameters, helper);
    }
    return boost::make_shared<CPU_Test>(boost::make_shared<ConcurrentExecutionDecoratingTestAlgorithm>(
        boost::ref(threadOperations), instances, helper));
}

}  // namespace cpu
