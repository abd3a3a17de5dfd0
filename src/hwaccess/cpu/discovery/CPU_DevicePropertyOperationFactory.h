// Knows which operation finds which property of a processor package and of the processor subsystem.
#pragma once

#include "events/UserMessageStringifier.h"
#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/Command/ConfigSpace/AMD_ConfigSpaceTransportFactory.h"
#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceCommandFactory.h"
#include "hwaccess/cpu/discovery/DevicePropertyOperation.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "os/ThreadOperations.h"
#include "smbios/SMBIOS_TableOperations.h"

namespace cpu {

/// Stands for a property that nobody knows how to find.
class Unsupported_PropertyOperation : public DevicePropertyOperation {
public:
    Property getProperty() override { return Property("UNSUPPORTED", "0"); }
};

/// What the operations work with.
struct PropertyServices {
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    SMBIOS_OperationsPtr smbiosOperations;
    ConfigSpace::ConfigSpaceCommandFactory& configSpaceCommands;
    ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory& configSpaceTransports;
    SMBIOS_TableOperations& smbiosTableOperations;
    UserMessageStringifier& stringifier;
};

/// Every call gives a new operation, to be asked once.
class CPU_DevicePropertyOperationFactory : boost::noncopyable {
public:
    explicit CPU_DevicePropertyOperationFactory(const PropertyServices& services) : services(services) {}
    virtual ~CPU_DevicePropertyOperationFactory() {}
    virtual DevicePropertyOperationPtr createForProcessorPackage(const FullPropertyName& name,
                                                                 const ProcessorPackageHandle& package);
    /// Properties that all packages share are those of the first. Throws err::SoftwareAssertionError for an
    /// empty list.
    virtual DevicePropertyOperationPtr createForProcessorSubsystem(const FullPropertyName& name,
                                                                   const ProcessorPackageHandles& packages);

private:
    PropertyServices services;
};

}  // namespace cpu
