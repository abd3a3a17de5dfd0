// Counts the cores of a package that are enabled.
//
// The package's SMBIOS record is asked first, then CPUID on the package's own logical processors.
#pragma once

#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"
#include "os/ThreadOperations.h"

namespace cpu {

/// A count that no source gives is empty.
class EnabledCoreCountHelper {
public:
    EnabledCoreCountHelper(ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
                           SMBIOS_Operations& smbiosOperations, const ProcessorPackageHandle& package)
        : threadOperations(threadOperations),
          cpuidCommands(cpuidCommands),
          smbiosOperations(smbiosOperations),
          package(package) {}

    Optional<unsigned int> findEnabledCoreCount(EventStatus& status);
    Optional<unsigned int> findEnabledCoreCount__SMBIOS();
    unsigned int findEnabledCoreCount__CPUID_Intel_0B(EventStatus& status);
    /// For processors without leaf 0Bh. Throws err::HardwareError when leaf 4 lists no cache.
    unsigned int findEnabledCoreCount__CPUID_Intel_04_01(EventStatus& status);

private:
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    SMBIOS_Operations& smbiosOperations;
    ProcessorPackageHandle package;
};

}  // namespace cpu
