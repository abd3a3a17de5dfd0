#include "hwaccess/cpu/tests/TestAlgorithmFactory.h"

#include <boost/make_shared.hpp>

#include <stdexcept>

#include "foundation/Utility.h"
#include "hwaccess/cpu/tests/ArithmeticTestAlgorithms.h"
#include "hwaccess/cpu/tests/CacheCoherencyTestAlgorithm.h"
#include "hwaccess/cpu/tests/TemperatureCheckTestAlgorithm.h"
#include "hwaccess/cpu/tests/TestedProcessors.h"
#include "model/TestParameterNames.h"

namespace cpu {

namespace {

namespace Names = TestParameterNames;
namespace Types = Names::TestAlgorithm::ObjectTypeValues;

}  // namespace

TestAlgorithmPtr TestAlgorithmFactory::create(const DeviceOperationsPtr& operations,
                                              const TestParameters& parameters,
                                              const boost::shared_ptr<ConcurrentTestHelper>&) {
    const std::string type = parameters.getParameterValue(Names::TEST_ALGORITHM, Names::OBJECT_TYPE);
    if (type == Types::CACHE_COHERENCY) return createCacheCoherency(parameters);
    if (type == Types::FLOATING_POINT_ALU_CHECK) return createFloatingPointALU(operations, parameters);
    if (type == Types::UINT64_ALU_CHECK) return createInteger64_Bit(operations, parameters);
    if (type == Types::TEMPERATURE_CHECK) return createTemperatureCheck(operations, parameters);
    throw std::invalid_argument(std::string(Names::OBJECT_TYPE) + " of " + type + " is invalid");
}

TestAlgorithmPtr TestAlgorithmFactory::createCacheCoherency(const TestParameters& parameters) {
    const auto valueOf = [&](const std::string& name) {
        return parameters.getParameterValue(Names::TEST_ALGORITHM, name);
    };
    const auto cacheSize =
        Utility::our_lexical_cast<unsigned long>(valueOf(Names::TestAlgorithm::CACHE_SIZE));
    const auto lineSize =
        Utility::our_lexical_cast<unsigned long>(valueOf(Names::TestAlgorithm::CACHE_LINE_SIZE));
    // A system without packages is for the test to refuse.
    ProcessorPackageHandles packages;
    if (!valueOf(Names::TestAlgorithm::PROCESSOR_PACKAGE_HANDLES).empty())
        packages = readProcessorPackageHandles(parameters);

    const auto finder = boost::make_shared<ProcessorPackageInformationFinderImpl>(smbiosOperations, packages);
    return boost::make_shared<CacheCoherencyTestAlgorithm>(
        boost::make_shared<CacheCoherencyTestAlgorithmHelper>(finder),
        boost::make_shared<AlignedMemoryBufferFactory>(), packages, cacheSize, lineSize, threadOperations);
}

TestAlgorithmPtr TestAlgorithmFactory::createFloatingPointALU(const DeviceOperationsPtr& operations,
                                                              const TestParameters&) {
    return boost::make_shared<FloatingPointALU_TestAlgorithm>(operations, FLOATING_POINT_SUM_AND_PRODUCTS);
}

TestAlgorithmPtr TestAlgorithmFactory::createInteger64_Bit(const DeviceOperationsPtr& operations,
                                                           const TestParameters&) {
    return boost::make_shared<Integer64_BitTestAlgorithm>(operations, INTEGER64_SUM_AND_PRODUCTS);
}

TestAlgorithmPtr TestAlgorithmFactory::createTemperatureCheck(const DeviceOperationsPtr& operations,
                                                              const TestParameters&) {
    return boost::make_shared<TemperatureCheckTestAlgorithm>(operations);
}

}  // namespace cpu
