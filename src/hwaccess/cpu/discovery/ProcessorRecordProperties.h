// The properties that come from a package's SMBIOS records.
#pragma once

#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"

namespace cpu {

/// A property that is one field of the package's type-4 record.
struct RecordField {
    const char* operation;  // its name in the log
    const PropertyName& name;
    std::string (*format)(const ProcessorInformation& record);
};

class RecordFieldPropertyOperation : public PackagePropertyOperation {
public:
    RecordFieldPropertyOperation(const RecordField& field, SMBIOS_Operations& smbiosOperations,
                                 const ProcessorPackageHandle& package);
    Property getProperty() override;

private:
    const RecordField& field;
    SMBIOS_Operations& smbiosOperations;
};

namespace RecordFields {
extern const RecordField CURRENT_SPEED, MAXIMUM_SPEED, SOCKET, SERIAL_NUMBER, PROCESSOR_ID, FAMILY;
}

/// Takes packages without logical processors, too.
class ExternalClockSpeedPropertyOperation : public DevicePropertyOperation {
public:
    ExternalClockSpeedPropertyOperation(SMBIOS_Operations& smbiosOperations,
                                        const ProcessorPackageHandle& package)
        : smbiosOperations(smbiosOperations), package(package) {}
    Property getProperty() override;

private:
    SMBIOS_Operations& smbiosOperations;
    ProcessorPackageHandle package;
};

/// "cpusocket-" and the path or number in the socket's designation.
class HardwarePathPropertyOperation : public PackagePropertyOperation {
public:
    HardwarePathPropertyOperation(SMBIOS_Operations& smbiosOperations, const ProcessorPackageHandle& package);
    Property getProperty() override;

private:
    SMBIOS_Operations& smbiosOperations;
};

/// From the maker's record of the processor (type 197).
class ProcessorUUID_PropertyOperation : public PackagePropertyOperation {
public:
    ProcessorUUID_PropertyOperation(const ProcessorPackageHandle& package,
                                    SMBIOS_Operations& smbiosOperations);
    Property getProperty() override;

private:
    SMBIOS_Operations& smbiosOperations;
};

}  // namespace cpu
