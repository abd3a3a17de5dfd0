// Sizes and line sizes of the caches.
//
// A package's values are meant for people ("1.3 MB"). The subsystem's are bytes in decimal: tests calculate
// with them.
#pragma once

#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"
#include "os/ThreadOperations.h"

namespace cpu {

enum CacheLevel { L1 = 0, L2 = 1, L3 = 2 };

/// What the SMBIOS table has as installed; empty for a disabled cache.
Optional<unsigned int> findCacheSizeInBytes(SMBIOS_Operations& smbiosOperations,
                                            const ProcessorPackageHandle& package, CacheLevel level);

/// How a device reports the size.
struct CacheSizeForm {
    const char* operation;  // its name in the log
    const PropertyName& l1;
    const PropertyName& l2;
    const PropertyName& l3;
    std::string (*format)(UINT64 bytes);
};

class CacheSizePropertyOperation : public PackagePropertyOperation {
public:
    CacheSizePropertyOperation(const CacheSizeForm& form, SMBIOS_Operations& smbiosOperations,
                               const ProcessorPackageHandle& package, CacheLevel level);
    Property getProperty() override;

private:
    const CacheSizeForm& form;
    SMBIOS_Operations& smbiosOperations;
    CacheLevel level;
};

namespace CacheSizeForms {
extern const CacheSizeForm PACKAGE, SUBSYSTEM;
}

class LxCacheLineSizePropertyOperation : public PackagePropertyOperation {
public:
    LxCacheLineSizePropertyOperation(ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
                                     const ProcessorPackageHandle& package, CacheLevel level);
    Property getProperty() override;

private:
    Optional<unsigned short> getCacheLineSize_Intel(EventStatus& status);
    Optional<unsigned short> getCacheLineSize_AMD(EventStatus& status);

    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    CacheLevel level;
};

/// The line size of all caches together: what CLFLUSH writes back.
class CompositeCacheLineSizePropertyOperation : public PackagePropertyOperation {
public:
    CompositeCacheLineSizePropertyOperation(ThreadOperations& threadOperations,
                                            CPUID::CommandFactory& cpuidCommands,
                                            const ProcessorPackageHandle& package);
    Property getProperty() override;

private:
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
};

}  // namespace cpu
