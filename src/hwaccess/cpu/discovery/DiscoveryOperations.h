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

/// Asks each logical processor for its package, and the SMBIOS table for the packages' sockets.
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
