// The properties that repeat what identifies a package. Tests get them back as parameters.
#pragma once

#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"

namespace cpu {

class PackageID_PropertyOperation : public PackagePropertyOperation {
public:
    explicit PackageID_PropertyOperation(const ProcessorPackageHandle& package);
    Property getProperty() override;
};

class LogicalProcessorSetPropertyOperation : public PackagePropertyOperation {
public:
    explicit LogicalProcessorSetPropertyOperation(const ProcessorPackageHandle& package);
    Property getProperty() override;
};

class SMBIOS_StructureHandlePropertyOperation : public PackagePropertyOperation {
public:
    explicit SMBIOS_StructureHandlePropertyOperation(const ProcessorPackageHandle& package);
    /// Such as "00C5h".
    Property getProperty() override;
};

/// Of the processor subsystem.
class ProcessorPackageHandlesPropertyOperation : public DevicePropertyOperation {
public:
    /// Throws err::SoftwareAssertionError for an empty list.
    explicit ProcessorPackageHandlesPropertyOperation(const ProcessorPackageHandles& packages);
    Property getProperty() override;

private:
    ProcessorPackageHandles packages;
};

}  // namespace cpu
