// The properties that repeat what identifies a package. Tests get them back as parameters.
#pragma once

#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"

namespace cpu {

/// One part of the handle.
struct HandlePart {
    const char* operation;  // its name in the log
    const PropertyName& name;
    std::string (*format)(const ProcessorPackageHandle& package);
};

class HandlePartPropertyOperation : public PackagePropertyOperation {
public:
    HandlePartPropertyOperation(const HandlePart& part, const ProcessorPackageHandle& package);
    Property getProperty() override { return Property(part.name, part.format(package)); }

private:
    const HandlePart& part;
};

namespace HandleParts {
extern const HandlePart PACKAGE_ID, LOGICAL_PROCESSORS, SMBIOS_HANDLE;
}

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
