// Makes the algorithms of the processor tests.
#pragma once

#include <boost/noncopyable.hpp>

#include "datafiles/SysConfFileReader.h"
#include "files/FileSystemOperations.h"
#include "hwaccess/IPMI/IPMI_OperationsFactory.h"
#include "hwaccess/cpu/DeviceOperations/DeviceOperationsFactory.h"
#include "hwaccess/cpu/tests/ConcurrentTestHelper.h"
#include "hwaccess/cpu/tests/OwedSettings.h"
#include "hwaccess/cpu/tests/StressAlgorithm.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"
#include "mgmt/Tavo_OperationsFactory.h"
#include "os/ShellTransport.h"
#include "smbios/SMBIOS_Operations.h"

namespace cpu {

/// Errors are std::invalid_argument.
class TestAlgorithmFactory : boost::noncopyable {
public:
    TestAlgorithmFactory(const boost::shared_ptr<TimeOperations>& timeOperations,
                         const boost::shared_ptr<ThreadOperations>& threadOperations,
                         DeviceOperationsFactory& deviceOperationsFactory,
                         Tavo::Tavo_OperationsFactory& tavoOperationsFactory,
                         const SMBIOS_OperationsPtr& smbiosOperations,
                         const SysConfFileReaderPtr& sysConfFileReader,
                         IPMI::IPMI_OperationsFactory& ipmiOperationsFactory,
                         const FileSystemOperationsPtr& fileSystemOperations,
                         const boost::shared_ptr<shell::ShellTransport>& shellTransport,
                         OwedSettings& owedSettings)
        : timeOperations(timeOperations),
          threadOperations(threadOperations),
          deviceOperationsFactory(deviceOperationsFactory),
          tavoOperationsFactory(tavoOperationsFactory),
          smbiosOperations(smbiosOperations),
          sysConfFileReader(sysConfFileReader),
          ipmiOperationsFactory(ipmiOperationsFactory),
          fileSystemOperations(fileSystemOperations),
          shellTransport(shellTransport),
          owedSettings(owedSettings) {}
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

    // PowerTestCreators.cpp: one algorithm for all processors of a device.
    virtual TestAlgorithmPtr createPowerStateSwitching(const TestParameters& parameters);
    virtual TestAlgorithmPtr createThrottleCheck(const TestParameters& parameters);
    virtual TestAlgorithmPtr createForcePowerReduction(LogicalProcessorDeviceOperationsMap deviceOperations,
                                                       const TestParameters& parameters);

private:
    StressAlgorithmPtr createStressAlgorithm(const LogicalProcessorSet& processors) const;
    /// Whether the management processor is of the kind that leaves the processors' speed to the kernel.
    bool isSTavo() const;

    boost::shared_ptr<TimeOperations> timeOperations;
    boost::shared_ptr<ThreadOperations> threadOperations;
    DeviceOperationsFactory& deviceOperationsFactory;
    Tavo::Tavo_OperationsFactory& tavoOperationsFactory;
    SMBIOS_OperationsPtr smbiosOperations;
    SysConfFileReaderPtr sysConfFileReader;
    IPMI::IPMI_OperationsFactory& ipmiOperationsFactory;
    FileSystemOperationsPtr fileSystemOperations;
    boost::shared_ptr<shell::ShellTransport> shellTransport;
    OwedSettings& owedSettings;
};

}  // namespace cpu
