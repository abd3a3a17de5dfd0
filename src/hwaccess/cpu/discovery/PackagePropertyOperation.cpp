#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "smbios/SMBIOS_Table.h"

namespace cpu {

ProcessorInformation getProcessorRecord(SMBIOS_Operations& smbiosOperations,
                                        const ProcessorPackageHandle& package) {
    const SMBIOS_StructureHandle handle = package.getSMBIOS_StructureHandle();
    if (handle == SMBIOS_StructureHandle()) return ProcessorInformation();
    const SMBIOS_TablePtr table = smbiosOperations.createSMBIOS_Table();
    const Optional<ProcessorInformation> record =
        table->findStructureTypeByHandle<ProcessorInformation>(handle);
    return record.valid() ? record.get() : ProcessorInformation();
}

std::string formatMegahertz(UINT64 megahertz) {
    return Utility::applyMetricPrefix(megahertz * 1000000, Utility::HERTZ, 2);
}

PackagePropertyOperation::PackagePropertyOperation(const std::string& constructor,
                                                   const ProcessorPackageHandle& package)
    : package(package), logicalProcessors(package.getLogicalProcessors()) {
    if (logicalProcessors.empty())
        throw err::SoftwareAssertionError(constructor,
                                          "Invalid ProcessorPackageHandle (no logical processors)");
}

}  // namespace cpu
