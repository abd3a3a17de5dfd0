// Makes the algorithms of the processor tests.
#pragma once

#include <boost/noncopyable.hpp>

#include "hwaccess/cpu/DeviceOperations.h"
#include "hwaccess/cpu/tests/ConcurrentTestHelper.h"
#include "model/TestParameters.h"
#include "smbios/SMBIOS_Operations.h"
#include "tc/TestAlgorithm.h"

namespace cpu {

/// Errors are std::invalid_argument.
class TestAlgorithmFactory : boost::noncopyable {
public:
    TestAlgorithmFactory(const boost::shared_ptr<ThreadOperations>& threadOperations,
                         const SMBIOS_OperationsPtr& smbiosOperations)
        : threadOperations(threadOperations), smbiosOperations(smbiosOperations) {}
    virtual ~TestAlgorithmFactory() {}

    /// For one logical processor, by "objectType" of the namespace "TestAlgorithm".
    virtual TestAlgorithmPtr create(const DeviceOperationsPtr& operations, const TestParameters& parameters,
                                    const boost::shared_ptr<ConcurrentTestHelper>& helper);
    /// For all processors of the system.
    virtual TestAlgorithmPtr createCacheCoherency(const TestParameters& parameters);
    virtual TestAlgorithmPtr createFloatingPointALU(const DeviceOperationsPtr& operations,
                                                    const TestParameters& parameters);
    virtual TestAlgorithmPtr createInteger64_Bit(const DeviceOperationsPtr& operations,
                                                 const TestParameters& parameters);
    virtual TestAlgorithmPtr createTemperatureCheck(const DeviceOperationsPtr& operations,
                                                    const TestParameters& parameters);

private:
    boost::shared_ptr<ThreadOperations> threadOperations;
    SMBIOS_OperationsPtr smbiosOperations;
};

}  // namespace cpu
