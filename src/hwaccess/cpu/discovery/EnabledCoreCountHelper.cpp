#include "hwaccess/cpu/discovery/EnabledCoreCountHelper.h"

#include <set>

#include "events/Errors.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"
#include "hwaccess/cpu/VendorID.h"
#include "hwaccess/cpu/discovery/ExecutedCommand.h"

namespace cpu {

Optional<unsigned int> EnabledCoreCountHelper::findEnabledCoreCount(EventStatus& status) {
    Optional<unsigned int> count = findEnabledCoreCount__SMBIOS();
    if (count.valid()) return count;
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    const std::string vendor = leaf0->getVendorID_String();
    const UINT32 highestFunction = leaf0->getHighestStandardFunction();
    if (vendor == AMD_VENDOR_ID)
        count = static_cast<unsigned int>(package.getLogicalProcessors().size());
    else if (vendor == INTEL_VENDOR_ID && highestFunction >= 0x0B)
        count = findEnabledCoreCount__CPUID_Intel_0B(status);
    else if (vendor == INTEL_VENDOR_ID && highestFunction >= 4)
        count = findEnabledCoreCount__CPUID_Intel_04_01(status);
    return count;
}

Optional<unsigned int> EnabledCoreCountHelper::findEnabledCoreCount__SMBIOS() {
    Optional<unsigned int> count;
    const Optional<UINT8> enabled = getProcessorRecord(smbiosOperations, package).getCoreEnabled();
    if (enabled.valid()) count = enabled.get();
    return count;
}

unsigned int EnabledCoreCountHelper::findEnabledCoreCount__CPUID_Intel_0B(EventStatus& status) {
    std::set<UINT32> cores;
    for (const UINT64 processor : package.getLogicalProcessors()) {
        const auto context = threadOperations.createThreadAffinityContext(processor);
        cores.insert(executed(cpuidCommands.createIntelStandardFunction000B_Command(), status)->getCoreID());
    }
    return static_cast<unsigned int>(cores.size());
}

unsigned int EnabledCoreCountHelper::findEnabledCoreCount__CPUID_Intel_04_01(EventStatus& status) {
    const auto caches = executed(cpuidCommands.createIntelStandardFunction0004_Command(), status)
                            ->getCacheParameterStructures();
    if (caches.empty())
        throw err::HardwareError(
            "Optional<unsigned int> "
            "cpu::EnabledCoreCountHelper::findEnabledCoreCount__CPUID_Intel_04_01(EventStatus&)",
            "No cache parameters returned by CPUID[04]");
    const unsigned int coresPerPackage = caches.front().getMaximumCoreIDsPerPackage();

    std::set<UINT32> cores;
    for (const UINT64 processor : package.getLogicalProcessors()) {
        const auto context = threadOperations.createThreadAffinityContext(processor);
        const auto leaf1 = executed(cpuidCommands.createStandardFunction0001_Command(), status);
        // The initial APIC ID is made of package, core and thread, from the highest bits to the lowest.
        const UINT8 threadsPerPackage = leaf1->getLogicalProcessorCount();
        const unsigned int threadBits = CPUID::getQuantityBitfieldWidth(threadsPerPackage / coresPerPackage);
        const UINT32 belowPackage = (1u << CPUID::getQuantityBitfieldWidth(threadsPerPackage)) - 1;
        cores.insert((leaf1->getInitialAPIC_ID() & belowPackage) >> threadBits);
    }
    return static_cast<unsigned int>(cores.size());
}

}  // namespace cpu
