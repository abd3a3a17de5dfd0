// Makes the device operations that a test's parameters ask for.
#pragma once

#include "files/FileSystemOperations.h"
#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/Command/ConfigSpace/AMD_ConfigSpaceTransportFactory.h"
#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceCommandFactory.h"
#include "hwaccess/cpu/Command/MSR/MSR_CommandFactory.h"
#include "hwaccess/cpu/DeviceOperations.h"
#include "model/TestParameters.h"
#include "os/TimeOperations.h"

namespace cpu {

class DeviceOperationsFactory : boost::noncopyable {
public:
    DeviceOperationsFactory(MSR::MSR_TransportFactory& msrTransports, MSR::MSR_CommandFactory& msrCommands,
                            ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory& nodeTransports,
                            ConfigSpace::ConfigSpaceCommandFactory& nodeCommands,
                            ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
                            const TimeOperations& timeOperations,
                            const FileSystemOperations& fileSystemOperations)
        : msrTransports(msrTransports),
          msrCommands(msrCommands),
          nodeTransports(nodeTransports),
          nodeCommands(nodeCommands),
          threadOperations(threadOperations),
          cpuidCommands(cpuidCommands),
          timeOperations(timeOperations),
          fileSystemOperations(fileSystemOperations) {}
    virtual ~DeviceOperationsFactory() {}

    /// For all processors at once: does nothing, and reports success.
    virtual DeviceOperationsPtr create(const TestParameters& parameters);
    /// By "objectType" of the namespace "DeviceOperations", for AMD with its "packageID". Throws for others.
    virtual DeviceOperationsPtr create(unsigned long logicalProcessor, const TestParameters& parameters);

private:
    DeviceOperationsPtr createIntel(unsigned long logicalProcessor);
    DeviceOperationsPtr createAMD(unsigned long logicalProcessor, unsigned int package);
    DeviceOperationsPtr createX86();
    DeviceOperationsPtr createIA64();

    MSR::MSR_TransportFactory& msrTransports;
    MSR::MSR_CommandFactory& msrCommands;
    ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory& nodeTransports;
    ConfigSpace::ConfigSpaceCommandFactory& nodeCommands;
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    const TimeOperations& timeOperations;
    const FileSystemOperations& fileSystemOperations;
};

}  // namespace cpu
