#include "hwaccess/cpu/discovery/HandleProperties.h"

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

const HandlePart HandleParts::PACKAGE_ID = {
    "PackageID_PropertyOperation", DevicePropertyNames::PACKAGE_ID,
    [](const ProcessorPackageHandle& package) { return std::to_string(package.getPackageID()); }};
const HandlePart HandleParts::LOGICAL_PROCESSORS = {
    "LogicalProcessorSetPropertyOperation", DevicePropertyNames::LOGICAL_PROCESSOR_SET,
    [](const ProcessorPackageHandle& package) { return Utility::stringify(package.getLogicalProcessors()); }};
const HandlePart HandleParts::SMBIOS_HANDLE = {
    "SMBIOS_StructureHandlePropertyOperation", DevicePropertyNames::SMBIOS_STRUCTURE_HANDLE,
    [](const ProcessorPackageHandle& package) {
        return Utility::hexify(package.getSMBIOS_StructureHandle().getValue(), false) + "h";  // 00C5h
    }};

HandlePartPropertyOperation::HandlePartPropertyOperation(const HandlePart& part,
                                                         const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          Utility::formatText("cpu::%1%::%1%(const cpu::ProcessorPackageHandle&)", part.operation), package),
      part(part) {}

ProcessorPackageHandlesPropertyOperation::ProcessorPackageHandlesPropertyOperation(
    const ProcessorPackageHandles& packages)
    : packages(packages) {
    if (packages.empty())
        throw err::SoftwareAssertionError(
            "cpu::ProcessorPackageHandlesPropertyOperation::ProcessorPackageHandlesPropertyOperation(const "
            "cpu::ProcessorPackageHandles&)",
            "Empty container of ProcessorPackageHandles");
}

Property ProcessorPackageHandlesPropertyOperation::getProperty() {
    return Property(DevicePropertyNames::PROCESSOR_PACKAGE_HANDLES, Utility::stringify(packages));
}

}  // namespace cpu
