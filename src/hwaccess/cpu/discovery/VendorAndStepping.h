// Who made a processor, and which stepping of its model it is.
#pragma once

#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"
#include "os/ThreadOperations.h"

namespace cpu {

/// The vendor's own text. It also selects the properties that are reported for a package.
class VendorID_PropertyOperation : public PackagePropertyOperation {
public:
    VendorID_PropertyOperation(ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
                               const ProcessorPackageHandle& package);
    Property getProperty() override;

private:
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
};

/// From the SMBIOS record, as far as the processor knows CPUID.
class SteppingID_PropertyOperation : public PackagePropertyOperation {
public:
    SteppingID_PropertyOperation(const ProcessorPackageHandle& package, SMBIOS_Operations& smbiosOperations,
                                 CPUID::CommandFactory& cpuidCommands);
    Property getProperty() override;

private:
    SMBIOS_Operations& smbiosOperations;
    CPUID::CommandFactory& cpuidCommands;
};

}  // namespace cpu
