#include "hwaccess/cpu/discovery/HandleProperties.h"

#include "foundation/Errors.h"
#include "foundation/Utility.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

PackageID_PropertyOperation::PackageID_PropertyOperation(const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          "cpu::PackageID_PropertyOperation::PackageID_PropertyOperation(const cpu::ProcessorPackageHandle&)",
          package) {}

Property PackageID_PropertyOperation::getProperty() {
    return Property(DevicePropertyNames::PACKAGE_ID, std::to_string(package.getPackageID()));
}

LogicalProcessorSetPropertyOperation::LogicalProcessorSetPropertyOperation(
    const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          "cpu::LogicalProcessorSetPropertyOperation::"
          "LogicalProcessorSetPropertyOperation(const cpu::ProcessorPackageHandle&)",
          package) {}

Property LogicalProcessorSetPropertyOperation::getProperty() {
    return Property(DevicePropertyNames::LOGICAL_PROCESSOR_SET, Utility::stringify(logicalProcessors));
}

SMBIOS_StructureHandlePropertyOperation::SMBIOS_StructureHandlePropertyOperation(
    const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          "cpu::SMBIOS_StructureHandlePropertyOperation::"
          "SMBIOS_StructureHandlePropertyOperation(const cpu::ProcessorPackageHandle&)",
          package) {}

Property SMBIOS_StructureHandlePropertyOperation::getProperty() {
    const UINT16 handle = package.getSMBIOS_StructureHandle().getValue();
    return Property(DevicePropertyNames::SMBIOS_STRUCTURE_HANDLE, Utility::hexify(handle, false) + "h");
}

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
