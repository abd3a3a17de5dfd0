// The SMBIOS table as the kernel exports it in sysfs.
#pragma once

#include "files/FileSystemOperations.h"
#include "smbios/SMBIOS_OperationsHelper.h"

class UnixLikeSMBIOS_OperationsHelper : public SMBIOS_OperationsHelper {
public:
    explicit UnixLikeSMBIOS_OperationsHelper(const FileSystemOperationsPtr& fileSystemOperations)
        : fileSystemOperations(fileSystemOperations) {}

    /// Throws std::domain_error for an unknown entry point, err::FileOpenError for a missing file.
    ByteVector getRawSMBIOS(UINT8& majorVersion, UINT8& minorVersion) const override;
    /// Throws std::domain_error for an unknown entry point, std::out_of_range for a short one.
    static void readVersion(const ByteVector& entryPoint, UINT8& majorVersion, UINT8& minorVersion);

    /// The physical address of the entry point: what EFI tells, else where a BIOS begins.
    virtual UINT64 getROM_BIOS_Address() const;
    /// Whether there is a table file for machines without firmware; makes it when it is missing.
    virtual bool useDummySMBIOS() const;

private:
    FileSystemOperationsPtr fileSystemOperations;
};
