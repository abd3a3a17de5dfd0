/*
 * Finds the sizes and line sizes of processor caches and turns them into properties. Sizes come
 * from the SMBIOS table by way of the processor's record and its cache handle, and a CacheSizeForm
 * decides the property name and the text. Line sizes come from CPUID, so those operations first
 * bind the thread to a logical processor of the package and check the highest supported function
 * before they read a leaf with cache data.
 */
#include "hwaccess/cpu/discovery/CacheProperties.h"

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/Command/CPUID/AMD_Commands.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"
#include "hwaccess/cpu/VendorID.h"
#include "hwaccess/cpu/discovery/ExecutedCommand.h"
#include "model/DevicePropertyNames.h"
#include "smbios/CacheInformation.h"
#include "smbios/SMBIOS_Table.h"

namespace cpu {

namespace {

// Gives back one of the references passed in, so the names must outlive the result. The throw
// after the switch is reached only by a value outside the enum.
const PropertyName& chooseName(CacheLevel level, const PropertyName& l1, const PropertyName& l2,
                               const PropertyName& l3) {
    switch (level) {
        case L1:
            return l1;
        case L2:
            return l2;
        case L3:
            return l3;
    }
    throw err::SoftwareAssertionError(
        "FullPropertyName cpu::{anonymous}::getFullPropertyName(cpu::CacheLevel)",
        "Invalid CacheLevel specified");
}

// A level outside the enum gives an empty handle here, whereas chooseName throws.
Optional<SMBIOS_StructureHandle> getCacheHandle(const ProcessorInformation& record, CacheLevel level) {
    switch (level) {
        case L1:
            return record.getL1_CacheHandle();
        case L2:
            return record.getL2_CacheHandle();
        case L3:
            return record.getL3_CacheHandle();
    }
    return Optional<SMBIOS_StructureHandle>();
}

std::string formatBytes(UINT64 bytes) {
    return Utility::applyBinaryPrefix(bytes, 1);
}

}  // namespace

Optional<unsigned int> findCacheSizeInBytes(SMBIOS_Operations& smbiosOperations,
                                            const ProcessorPackageHandle& package, CacheLevel level) {
    Optional<unsigned int> result;
    const Optional<SMBIOS_StructureHandle> handle =
        getCacheHandle(getProcessorRecord(smbiosOperations, package), level);
    // A default-constructed handle counts as no cache, like a missing one, so the table isn't
    // searched for it.
    if (!handle.valid() || handle.get() == SMBIOS_StructureHandle()) return result;
    const SMBIOS_TablePtr table = smbiosOperations.createSMBIOS_Table();
    const Optional<CacheInformation> cache = table->findStructureTypeByHandle<CacheInformation>(handle);
    if (!cache.valid()) return result;
    const Optional<bool> enabled = cache.get().isEnabled();
    const Optional<UINT16> size = cache.get().getInstalledSize();
    const Optional<UINT16> granularity = cache.get().getInstalledSizeGranularity();
    // Granularity 0 stands for units of 1 KB, otherwise they are 64 KB: a size of 512 gives 512 <<
    // 10 = 524288 or 512 << 16 = 33554432 bytes. The cast to unsigned matters, since 65535 << 16 =
    // 4294901760 fits into 32 unsigned bits but not into an int. If one of the three values is
    // missing, the result stays empty.
    if (enabled.valid() && enabled && size.valid() && granularity.valid())
        result = static_cast<unsigned int>(size) << (granularity == 0 ? 10 : 16);
    return result;
}

const CacheSizeForm CacheSizeForms::PACKAGE = {
    "LxCacheSizePropertyOperation", DevicePropertyNames::L1_CACHE_SIZE, DevicePropertyNames::L2_CACHE_SIZE,
    DevicePropertyNames::L3_CACHE_SIZE, formatBytes};
const CacheSizeForm CacheSizeForms::SUBSYSTEM = {
    "SystemLxCacheSizePropertyOperation", DevicePropertyNames::SYSTEM_L1_CACHE_SIZE,
    DevicePropertyNames::SYSTEM_L2_CACHE_SIZE, DevicePropertyNames::SYSTEM_L3_CACHE_SIZE,
    [](UINT64 bytes) { return std::to_string(bytes); }};

// The form's operation name fills both %1% places, so the signature reads as if each form had its
// own class. Only a reference to the form is kept, so it must live as long as the operation.
CacheSizePropertyOperation::CacheSizePropertyOperation(const CacheSizeForm& form,
                                                       SMBIOS_Operations& smbiosOperations,
                                                       const ProcessorPackageHandle& package,
                                                       CacheLevel level)
    : PackagePropertyOperation(Utility::formatText("cpu::%1%::%1%(SMBIOS_Operations&, const "
                                                   "cpu::ProcessorPackageHandle&, cpu::CacheLevel)",
                                                   form.operation),
                               package),
      form(form),
      smbiosOperations(smbiosOperations),
      level(level) {}

Property CacheSizePropertyOperation::getProperty() {
    return Property(chooseName(level, form.l1, form.l2, form.l3),
                    formatIfAvailable(findCacheSizeInBytes(smbiosOperations, package, level), form.format));
}

LxCacheLineSizePropertyOperation::LxCacheLineSizePropertyOperation(ThreadOperations& threadOperations,
                                                                   CPUID::CommandFactory& cpuidCommands,
                                                                   const ProcessorPackageHandle& package,
                                                                   CacheLevel level)
    : PackagePropertyOperation(
          "cpu::LxCacheLineSizePropertyOperation::LxCacheLineSizePropertyOperation("
          "ThreadOperations&, cpu::CPUID::CommandFactory&, const cpu::ProcessorPackageHandle&, "
          "cpu::CacheLevel)",
          package),
      threadOperations(threadOperations),
      cpuidCommands(cpuidCommands),
      level(level) {}

Property LxCacheLineSizePropertyOperation::getProperty() {
    // Chosen first, so an invalid level throws before the thread is bound or a CPUID command runs.
    const PropertyName& name =
        chooseName(level, DevicePropertyNames::L1_CACHE_LINE_SIZE, DevicePropertyNames::L2_CACHE_LINE_SIZE,
                   DevicePropertyNames::L3_CACHE_LINE_SIZE);
    // CPUID answers for the processor it runs on, so the thread has to stay on this package;
    // context must live until the last command is done.
    const auto context = threadOperations.createThreadAffinityContext(getFirstLogicalProcessor());
    EventStatus status;
    Optional<unsigned short> size;
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    if (leaf0->getVendorID_String() == INTEL_VENDOR_ID) {
        // Intel processors answer a leaf above the highest one with the data of another leaf, so
        // without this check a wrong size could result.
        if (leaf0->getHighestStandardFunction() >= 4) size = getCacheLineSize_Intel(status);
    } else if (leaf0->getVendorID_String() == AMD_VENDOR_ID) {
        size = getCacheLineSize_AMD(status);
    }
    return Property(name, formatIfAvailable(size, formatBytes), status);
}

// CacheLevel counts from 0 and leaf 4 from 1, hence level + 1: L2 is 1 and matches the structures
// of level 2. Without a match the size stays empty.
Optional<unsigned short> LxCacheLineSizePropertyOperation::getCacheLineSize_Intel(EventStatus& status) {
    Optional<unsigned short> size;
    const auto leaf4 = executed(cpuidCommands.createIntelStandardFunction0004_Command(), status);
    // Of the data and the instruction cache of a level, the one listed last counts.
    for (const CPUID::Intel::CacheParameterStructure& cache : leaf4->getCacheParameterStructures())
        if (cache.getCacheLevel() == level + 1) size = cache.getCoherencyLineSize();
    return size;
}

Optional<unsigned short> LxCacheLineSizePropertyOperation::getCacheLineSize_AMD(EventStatus& status) {
    Optional<unsigned short> size;
    const UINT32 highestFunction =
        executed(cpuidCommands.createExtendedFunction0000_Command(), status)->getHighestExtendedFunction();
    // L1 is described by function 80000005h, L2 and L3 by 80000006h. If the highest function is
    // 80000005h, L1 gets its size while L2 and L3 stay empty.
    if (level == L1 && highestFunction >= 0x80000005) {
        size = executed(cpuidCommands.createAMD_ExtendedFunction0005_Command(), status)
                   ->getL1_DataCacheLineSize();
    } else if (level != L1 && highestFunction >= 0x80000006) {
        const auto leaf6 = executed(cpuidCommands.createAMD_ExtendedFunction0006_Command(), status);
        size = level == L2 ? leaf6->getL2_CacheLineSize() : leaf6->getL3_CacheLineSize();
    }
    return size;
}

CompositeCacheLineSizePropertyOperation::CompositeCacheLineSizePropertyOperation(
    ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
    const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          "cpu::CompositeCacheLineSizePropertyOperation::CompositeCacheLineSizePropertyOperation("
          "ThreadOperations&, cpu::CPUID::CommandFactory&, const cpu::ProcessorPackageHandle&)",
          package),
      threadOperations(threadOperations),
      cpuidCommands(cpuidCommands) {}

Property CompositeCacheLineSizePropertyOperation::getProperty() {
    const auto context = threadOperations.createThreadAffinityContext(getFirstLogicalProcessor());
    EventStatus status;
    std::string value = Property::NOT_AVAILABLE;
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    // Leaf 1 may be read only if leaf 0 says it exists. No vendor check is needed, because Intel
    // and AMD both have the CLFLUSH line size in this leaf. The value is written as a bare number,
    // unlike the line sizes of single levels, which go through formatBytes.
    if (leaf0->getHighestStandardFunction() != 0) {
        const auto leaf1 = executed(cpuidCommands.createStandardFunction0001_Command(), status);
        value = std::to_string(leaf1->getCFLUSH_CacheLineSize());
    }
    return Property(DevicePropertyNames::COMPOSITE_CACHE_LINE_SIZE, value, status);
}

}  // namespace cpu
