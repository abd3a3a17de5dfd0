/*
 * Finds how many cores a package has, how many are enabled, and whether hyperthreading is possible
 * and in use. One class serves all four: a CoreProperty constant supplies the property name and
 * the member function that finds the value, and getProperty calls it. The total count comes from
 * the SMBIOS record or else from CPUID. The hyperthreading answers rest on the topology leaf of
 * CPUID or on dividing the package's logical processors by its enabled cores.
 */
#include "hwaccess/cpu/discovery/CoreCounts.h"

#include <algorithm>

#include "events/Msg.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/Command/CPUID/AMD_Commands.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"
#include "hwaccess/cpu/VendorID.h"
#include "hwaccess/cpu/discovery/ExecutedCommand.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

namespace {

std::string formatCount(const Optional<unsigned int>& count) {
    return formatIfAvailable(count, [](unsigned int value) { return std::to_string(value); });
}

}  // namespace

const CoreProperty CoreProperties::NUMBER = {"NumberOfCoresPropertyOperation", "",
                                             DevicePropertyNames::NUMBER_OF_CORES,
                                             &CorePropertyOperation::findNumberOfCores};
const CoreProperty CoreProperties::NUMBER_ENABLED = {"NumberOfCoresEnabledPropertyOperation", "",
                                                     DevicePropertyNames::NUMBER_OF_CORES_ENABLED,
                                                     &CorePropertyOperation::findNumberOfCoresEnabled};
// The last parameter only completes the signature given to the base class; the constructor takes a
// stringifier for the other properties as well.
const CoreProperty CoreProperties::HYPERTHREADING_CAPABLE = {
    "HyperthreadingCapablePropertyOperation", ", UserMessageStringifier&",
    DevicePropertyNames::HYPERTHREADING_CAPABLE, &CorePropertyOperation::findHyperthreadingCapable};
const CoreProperty CoreProperties::HYPERTHREADING_ENABLED = {
    "HyperthreadingEnabledPropertyOperation", ", UserMessageStringifier&",
    DevicePropertyNames::HYPERTHREADING_ENABLED, &CorePropertyOperation::findHyperthreadingEnabled};

CorePropertyOperation::CorePropertyOperation(const CoreProperty& property, ThreadOperations& threadOperations,
                                             CPUID::CommandFactory& cpuidCommands,
                                             SMBIOS_Operations& smbiosOperations,
                                             const ProcessorPackageHandle& package,
                                             UserMessageStringifier& stringifier)
    : PackagePropertyOperation(
          Utility::formatText(
              "cpu::%1%::%1%(ThreadOperations&, cpu::CPUID::CommandFactory&, SMBIOS_Operations&, "
              "const cpu::ProcessorPackageHandle&%2%)",
              property.operation, property.lastParameter),
          package),
      property(property),
      threadOperations(threadOperations),
      cpuidCommands(cpuidCommands),
      smbiosOperations(smbiosOperations),
      stringifier(stringifier),
      enabledCores(threadOperations, cpuidCommands, smbiosOperations, package) {}

Property CorePropertyOperation::getProperty() {
    EventStatus status;
    // The member function also fills status, so it runs to its end before the property is built
    // from both.
    const std::string value = (this->*property.find)(status);
    return Property(property.name, value, status);
}

// The SMBIOS record wins; CPUID is asked only if the record has no count.
std::string CorePropertyOperation::findNumberOfCores(EventStatus& status) {
    const Optional<UINT8> recorded = getProcessorRecord(smbiosOperations, package).getCoreCount();
    return recorded.valid() ? std::to_string(recorded) : formatCount(findNumberOfCores__CPUID(status));
}

// Stays empty for an Intel processor without leaf 0Bh, for an AMD processor without function
// 80000008h and for other vendors.
Optional<unsigned int> CorePropertyOperation::findNumberOfCores__CPUID(EventStatus& status) {
    Optional<unsigned int> count;
    const auto context = threadOperations.createThreadAffinityContext(getFirstLogicalProcessor());
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    const std::string vendor = leaf0->getVendorID_String();
    if (vendor == INTEL_VENDOR_ID && leaf0->getHighestStandardFunction() >= 0x0B) {
        const auto topology = executed(cpuidCommands.createIntelStandardFunction000B_Command(), status);
        // Threads the package supports divided by those a core supports: 16 / 2 gives 8 cores.
        // std::max prevents a division by zero, so 16 / 0 becomes 16 / 1.
        count = topology->getPackageSupportedLogicalProcessorCount() /
                std::max(topology->getCoreSupportedLogicalProcessorCount(), 1u);
    } else if (vendor == AMD_VENDOR_ID) {
        const auto extended = executed(cpuidCommands.createExtendedFunction0000_Command(), status);
        if (extended->getHighestExtendedFunction() >= 0x80000008)
            count = executed(cpuidCommands.createAMD_ExtendedFunction0008_Command(), status)
                        ->getPhysicalCoreCount();
    }
    return count;
}

std::string CorePropertyOperation::findNumberOfCoresEnabled(EventStatus& status) {
    return formatCount(enabledCores.findEnabledCoreCount(status));
}

std::string CorePropertyOperation::findHyperthreadingCapable(EventStatus& status) {
    const auto context = threadOperations.createThreadAffinityContext(getFirstLogicalProcessor());
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    const UINT32 highestFunction = leaf0->getHighestStandardFunction();
    if (leaf0->getVendorID_String() != INTEL_VENDOR_ID) return toText(false);
    // Leaf 0Bh counts the threads a core supports, whether or not they run, so it can answer both
    // ways: 2 gives yes, 1 gives no.
    if (highestFunction >= 0x0B)
        return toText(executed(cpuidCommands.createIntelStandardFunction000B_Command(), status)
                          ->getCoreSupportedLogicalProcessorCount() > 1);
    // Without leaf 0Bh only threads that run tell that cores are capable of them.
    Optional<unsigned int> cores = enabledCores.findEnabledCoreCount__SMBIOS();
    // Tried only when SMBIOS gives no count, and still under context, which keeps the thread on
    // this package.
    if (!cores.valid() && highestFunction >= 4)
        cores = enabledCores.findEnabledCoreCount__CPUID_Intel_04_01(status);
    // Zero cores are ruled out before dividing. 16 logical processors on 8 cores give 2, so yes; 8
    // on 8 give 1, which is reported as not available, because the threads may just be switched
    // off.
    const bool runsThreads = cores.valid() && cores != 0 && logicalProcessors.size() / cores > 1;
    return runsThreads ? toText(true) : Property::NOT_AVAILABLE;
}

std::string CorePropertyOperation::findHyperthreadingEnabled(EventStatus& status) {
    const Optional<unsigned int> cores = enabledCores.findEnabledCoreCount(status);
    // Guards the division below and keeps an unknown count from being reported as a no.
    if (!cores.valid() || cores == 0) return Property::NOT_AVAILABLE;
    // Here a ratio of 1 is a real no, since the question is about threads that run: 16 / 8 gives
    // yes, 8 / 8 no. The division drops the remainder, so 12 / 8 counts as 1.
    return toText(logicalProcessors.size() / cores > 1);
}

std::string CorePropertyOperation::toText(bool answer) const {
    return stringifier.getString(answer ? Msg::yes : Msg::no);
}

}  // namespace cpu
