#include "hwaccess/cpu/discovery/CoreCounts.h"

#include <algorithm>

#include "events/Msg.h"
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

/// The form of all constructors here; two of them take a stringifier, too.
std::string describeConstructor(const std::string& operation, const char* lastArgument = "") {
    return "cpu::" + operation + "::" + operation +
           "(ThreadOperations&, cpu::CPUID::CommandFactory&, SMBIOS_Operations&, const "
           "cpu::ProcessorPackageHandle&" +
           lastArgument + ")";
}

}  // namespace

CoreCountPropertyOperation::CoreCountPropertyOperation(const std::string& constructor,
                                                       ThreadOperations& threadOperations,
                                                       CPUID::CommandFactory& cpuidCommands,
                                                       SMBIOS_Operations& smbiosOperations,
                                                       const ProcessorPackageHandle& package)
    : PackagePropertyOperation(constructor, package),
      threadOperations(threadOperations),
      cpuidCommands(cpuidCommands),
      smbiosOperations(smbiosOperations),
      enabledCores(threadOperations, cpuidCommands, smbiosOperations, package) {}

NumberOfCoresPropertyOperation::NumberOfCoresPropertyOperation(ThreadOperations& threadOperations,
                                                               CPUID::CommandFactory& cpuidCommands,
                                                               SMBIOS_Operations& smbiosOperations,
                                                               const ProcessorPackageHandle& package)
    : CoreCountPropertyOperation(describeConstructor("NumberOfCoresPropertyOperation"), threadOperations,
                                 cpuidCommands, smbiosOperations, package) {}

Property NumberOfCoresPropertyOperation::getProperty() {
    EventStatus status;
    Optional<unsigned int> count;
    const Optional<UINT8> recorded = getProcessorRecord(smbiosOperations, package).getCoreCount();
    if (recorded.valid())
        count = recorded.get();
    else
        count = findNumberOfCores__CPUID(status);
    return Property(DevicePropertyNames::NUMBER_OF_CORES, formatCount(count), status);
}

Optional<unsigned int> NumberOfCoresPropertyOperation::findNumberOfCores__CPUID(EventStatus& status) {
    Optional<unsigned int> count;
    const auto context = threadOperations.createThreadAffinityContext(getFirstLogicalProcessor());
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    const std::string vendor = leaf0->getVendorID_String();
    if (vendor == INTEL_VENDOR_ID && leaf0->getHighestStandardFunction() >= 0x0B) {
        const auto topology = executed(cpuidCommands.createIntelStandardFunction000B_Command(), status);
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

NumberOfCoresEnabledPropertyOperation::NumberOfCoresEnabledPropertyOperation(
    ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
    SMBIOS_Operations& smbiosOperations, const ProcessorPackageHandle& package)
    : CoreCountPropertyOperation(describeConstructor("NumberOfCoresEnabledPropertyOperation"),
                                 threadOperations, cpuidCommands, smbiosOperations, package) {}

Property NumberOfCoresEnabledPropertyOperation::getProperty() {
    EventStatus status;
    const std::string value = formatCount(enabledCores.findEnabledCoreCount(status));
    return Property(DevicePropertyNames::NUMBER_OF_CORES_ENABLED, value, status);
}

HyperthreadingCapablePropertyOperation::HyperthreadingCapablePropertyOperation(
    ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
    SMBIOS_Operations& smbiosOperations, const ProcessorPackageHandle& package,
    UserMessageStringifier& stringifier)
    : CoreCountPropertyOperation(
          describeConstructor("HyperthreadingCapablePropertyOperation", ", UserMessageStringifier&"),
          threadOperations, cpuidCommands, smbiosOperations, package),
      stringifier(stringifier) {}

Property HyperthreadingCapablePropertyOperation::getProperty() {
    const auto context = threadOperations.createThreadAffinityContext(getFirstLogicalProcessor());
    EventStatus status;
    std::string value;
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    const UINT32 highestFunction = leaf0->getHighestStandardFunction();
    if (leaf0->getVendorID_String() != INTEL_VENDOR_ID) {
        value = stringifier.getString(Msg::no);
    } else if (highestFunction >= 0x0B) {
        const auto topology = executed(cpuidCommands.createIntelStandardFunction000B_Command(), status);
        value =
            stringifier.getString(topology->getCoreSupportedLogicalProcessorCount() > 1 ? Msg::yes : Msg::no);
    } else {
        // Without leaf 0Bh only threads that run tell that cores are capable of them.
        Optional<unsigned int> cores = enabledCores.findEnabledCoreCount__SMBIOS();
        if (!cores.valid() && highestFunction >= 4)
            cores = enabledCores.findEnabledCoreCount__CPUID_Intel_04_01(status);
        value = cores.valid() && cores != 0 && logicalProcessors.size() / cores > 1
                    ? stringifier.getString(Msg::yes)
                    : Property::NOT_AVAILABLE;
    }
    return Property(DevicePropertyNames::HYPERTHREADING_CAPABLE, value, status);
}

HyperthreadingEnabledPropertyOperation::HyperthreadingEnabledPropertyOperation(
    ThreadOperations& threadOperations, CPUID::CommandFactory& cpuidCommands,
    SMBIOS_Operations& smbiosOperations, const ProcessorPackageHandle& package,
    UserMessageStringifier& stringifier)
    : CoreCountPropertyOperation(
          describeConstructor("HyperthreadingEnabledPropertyOperation", ", UserMessageStringifier&"),
          threadOperations, cpuidCommands, smbiosOperations, package),
      stringifier(stringifier) {}

Property HyperthreadingEnabledPropertyOperation::getProperty() {
    EventStatus status;
    std::string value = Property::NOT_AVAILABLE;
    const Optional<unsigned int> cores = enabledCores.findEnabledCoreCount(status);
    if (cores.valid() && cores != 0)
        value = stringifier.getString(logicalProcessors.size() / cores > 1 ? Msg::yes : Msg::no);
    return Property(DevicePropertyNames::HYPERTHREADING_ENABLED, value, status);
}

}  // namespace cpu
