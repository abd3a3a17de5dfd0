// What the properties of a processor package share.
#pragma once

#include <string>

#include "foundation/Optional.h"
#include "hwaccess/cpu/discovery/DevicePropertyOperation.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "smbios/ProcessorInformation.h"
#include "smbios/SMBIOS_Operations.h"

namespace cpu {

/// The package's SMBIOS record; one without any field when it has none.
ProcessorInformation getProcessorRecord(SMBIOS_Operations& smbiosOperations,
                                        const ProcessorPackageHandle& package);

/// 2400: "2.40 GHz".
std::string formatMegahertz(UINT64 megahertz);

/// The value as `format` writes it, or Property::NOT_AVAILABLE.
template <typename T, typename Format>
std::string formatIfAvailable(const Optional<T>& value, const Format& format) {
    return value.valid() ? format(value.get()) : Property::NOT_AVAILABLE;
}

class PackagePropertyOperation : public DevicePropertyOperation {
protected:
    /// Throws err::SoftwareAssertionError for a package without logical processors.
    PackagePropertyOperation(const std::string& constructor, const ProcessorPackageHandle& package);

    UINT64 getFirstLogicalProcessor() const { return *logicalProcessors.begin(); }

    const ProcessorPackageHandle package;
    const LogicalProcessorSet logicalProcessors;
};

}  // namespace cpu
