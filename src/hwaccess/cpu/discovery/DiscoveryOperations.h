// Finds the processor packages of the server.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "events/EventStatus.h"
#include "files/FileSystemOperations.h"
#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "os/ThreadOperations.h"
#include "smbios/SMBIOS_Operations.h"

namespace cpu {

class DiscoveryOperations : boost::noncopyable {
public:
    virtual ~DiscoveryOperations() {}
    /// Appends the packages in ascending ID. Throws std::runtime_error when a processor doesn't tell its
    /// package.
    virtual EventStatus findProcessorPackages(ProcessorPackageHandles& packages) = 0;
};

/// Asks each logical processor for its package. The packages get the populated processor records of the
/// SMBIOS table in the table's order; if there are too many, those that the BIOS has switched off come last.
class DiscoveryOperationsX86 : public DiscoveryOperations {
public:
    DiscoveryOperationsX86(ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
                           SMBIOS_Operations& smbiosOperations,
                           const FileSystemOperations& fileSystemOperations)
        : threadOperations(threadOperations),
          cpuidCommands(cpuidCommands),
          smbiosOperations(smbiosOperations),
          fileSystemOperations(fileSystemOperations) {}

    EventStatus findProcessorPackages(ProcessorPackageHandles& packages) override;
    /// Of the logical processor that the calling thread is pinned to.
    virtual PackageID getPackageID(EventStatus& status);

private:
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    SMBIOS_Operations& smbiosOperations;
    const FileSystemOperations& fileSystemOperations;
};

class DiscoveryOperationsFactory {
public:
    DiscoveryOperationsFactory(ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
                               SMBIOS_Operations& smbiosOperations,
                               const FileSystemOperations& fileSystemOperations)
        : threadOperations(threadOperations),
          cpuidCommands(cpuidCommands),
          smbiosOperations(smbiosOperations),
          fileSystemOperations(fileSystemOperations) {}
    virtual ~DiscoveryOperationsFactory() {}
    virtual boost::shared_ptr<DiscoveryOperations> create();

private:
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    SMBIOS_Operations& smbiosOperations;
    const FileSystemOperations& fileSystemOperations;
};

}  // namespace cpu
