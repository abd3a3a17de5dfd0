#include "hwaccess/cpu/discovery/ProcessorPackageInformationFinder.h"

#include "foundation/Debugger.h"
#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"

namespace cpu {

std::string ProcessorPackageInformationFinderImpl::getLogicalProcessorSlotDesignation(
    UINT64 logicalProcessor) {
    std::string designation;
    ProcessorPackageHandle package;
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
