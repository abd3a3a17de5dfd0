/*
 * Answers two questions about a processor package: its vendor, from CPUID, and its stepping, from
 * the SMBIOS record. Both operations begin with CPUID leaf 0 and send the status of that command
 * out with the Property. The first takes the leaf's text, the second only its highest function
 * number, which decides whether the record is asked.
 */
#include "hwaccess/cpu/discovery/VendorAndStepping.h"

#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/discovery/ExecutedCommand.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

VendorID_PropertyOperation::VendorID_PropertyOperation(ThreadOperations& threadOperations,
                                                       CPUID::CommandFactory& cpuidCommands,
                                                       const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          "cpu::VendorID_PropertyOperation::VendorID_PropertyOperation(ThreadOperations&, "
          "cpu::CPUID::CommandFactory&, const cpu::ProcessorPackageHandle&)",
          package),
      threadOperations(threadOperations),
      cpuidCommands(cpuidCommands) {}

Property VendorID_PropertyOperation::getProperty() {
    // CPUID answers for the processor that executes it, so the thread is bound to this package
    // before the command runs.
    const auto context = threadOperations.createThreadAffinityContext(getFirstLogicalProcessor());
    EventStatus status;
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    return Property(DevicePropertyNames::VENDOR_ID, leaf0->getVendorID_String(), status);
}

SteppingID_PropertyOperation::SteppingID_PropertyOperation(const ProcessorPackageHandle& package,
                                                           SMBIOS_Operations& smbiosOperations,
                                                           CPUID::CommandFactory& cpuidCommands)
    : PackagePropertyOperation(
          "cpu::SteppingID_PropertyOperation::SteppingID_PropertyOperation(const "
          "cpu::ProcessorPackageHandle&, SMBIOS_Operations&, cpu::CPUID::CommandFactory&)",
          package),
      smbiosOperations(smbiosOperations),
      cpuidCommands(cpuidCommands) {}

Property SteppingID_PropertyOperation::getProperty() {
    EventStatus status;
    Optional<UINT64> signature;
    const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
    // The stepping is part of the signature that CPUID function 1 returns. A processor that ends
    // at function 0 has none, so the value stays unavailable.
    if (leaf0->getHighestStandardFunction() != 0)
        signature = getProcessorRecord(smbiosOperations, package).getProcessorID();
    // The low four bits are the stepping: an ID of 0x306C3 gives "3".
    const std::string value =
        formatIfAvailable(signature, [](UINT64 id) { return std::to_string(id & 0xF); });
    return Property(DevicePropertyNames::STEPPING_ID, value, status);
}

}  // namespace cpu
