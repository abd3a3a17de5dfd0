/*
 * Leads from a logical processor to the name of its socket: first to the package that contains it,
 * then to that package's SMBIOS record and the designation there. Each step that finds nothing
 * leaves the text empty, and the message for events is built from whatever text results.
 */
#include "hwaccess/cpu/discovery/ProcessorPackageInformationFinder.h"

#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"

namespace cpu {

UserMessage ProcessorPackageInformationFinder::describeSocketOf(UINT64 logicalProcessor) {
    // Declared outside the guarded call, so the message can be built even if the lookup never
    // assigns it.
    std::string designation;
    guardOperation("UserMessage cpu::ProcessorPackageInformationFinder::describeSocketOf(UINT64)",
                   [&](EventStatus&) { designation = getLogicalProcessorSlotDesignation(logicalProcessor); });
    return Msg::processorPackageN % designation;
}

std::string ProcessorPackageInformationFinderImpl::getLogicalProcessorSlotDesignation(
    UINT64 logicalProcessor) {
    std::string designation;
    ProcessorPackageHandle package;
    // For a processor in no package, the record isn't looked up at all.
    if (packages.findProcessorPackageContainingLogicalProcessor(logicalProcessor, package))
        designation = getProcessorPackageSlotDesignation(package);
    dbg::info(0) << "getLogicalProcessorSlotDesignation: logicalProcessor = " << logicalProcessor
                 << ", slotDesignation = " << designation << std::endl;
    return designation;
}

std::string ProcessorPackageInformationFinderImpl::getProcessorPackageSlotDesignation(
    const ProcessorPackageHandle& package) {
    const Optional<std::string> designation =
        getProcessorRecord(*smbiosOperations, package).getSocketDesignation();
    return designation.valid() ? designation.get() : "";
}

}  // namespace cpu
