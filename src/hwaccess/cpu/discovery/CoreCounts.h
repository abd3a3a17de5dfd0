// How many cores a package has, how many of them are enabled, and whether a core runs several threads.
//
// The package's SMBIOS record is asked first, then CPUID on the package's own logical processors.
#pragma once

#include "events/UserMessageStringifier.h"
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

class CoreCountPropertyOperation : public PackagePropertyOperation {
protected:
    CoreCountPropertyOperation(const std::string& constructor, ThreadOperations& threadOperations,
                               CPUID::CommandFactory& cpuidCommands, SMBIOS_Operations& smbiosOperations,
                               const ProcessorPackageHandle& package);

    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    SMBIOS_Operations& smbiosOperations;
    EnabledCoreCountHelper enabledCores;
};

class NumberOfCoresPropertyOperation : public CoreCountPropertyOperation {
public:
    NumberOfCoresPropertyOperation(ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
                                   SMBIOS_Operations& smbiosOperations,
                                   const ProcessorPackageHandle& package);
    Property getProperty() override;

private:
    Optional<unsigned int> findNumberOfCores__CPUID(EventStatus& status);
};

class NumberOfCoresEnabledPropertyOperation : public CoreCountPropertyOperation {
public:
    NumberOfCoresEnabledPropertyOperation(ThreadOperations& threadOperations,
                                          CPUID::CommandFactory& cpuidCommands,
                                          SMBIOS_Operations& smbiosOperations,
                                          const ProcessorPackageHandle& package);
    Property getProperty() override;
};

/// Processors of other makers than Intel aren't.
class HyperthreadingCapablePropertyOperation : public CoreCountPropertyOperation {
public:
    HyperthreadingCapablePropertyOperation(ThreadOperations& threadOperations,
                                           CPUID::CommandFactory& cpuidCommands,
                                           SMBIOS_Operations& smbiosOperations,
                                           const ProcessorPackageHandle& package,
                                           UserMessageStringifier& stringifier);
    Property getProperty() override;

private:
    UserMessageStringifier& stringifier;
};

class HyperthreadingEnabledPropertyOperation : public CoreCountPropertyOperation {
public:
    HyperthreadingEnabledPropertyOperation(ThreadOperations& threadOperations,
                                           CPUID::CommandFactory& cpuidCommands,
                                           SMBIOS_Operations& smbiosOperations,
                                           const ProcessorPackageHandle& package,
                                           UserMessageStringifier& stringifier);
    Property getProperty() override;

private:
    UserMessageStringifier& stringifier;
};

}  // namespace cpu
