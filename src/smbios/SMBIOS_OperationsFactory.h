// Makes services that read the machine's SMBIOS table, each with a table of its own.
#pragma once

#include "files/FileSystemOperations.h"
#include "smbios/SMBIOS_Operations.h"

class SMBIOS_OperationsFactory : boost::noncopyable {
public:
    SMBIOS_OperationsFactory();
    explicit SMBIOS_OperationsFactory(const boost::shared_ptr<FileSystemOperationsFactory>& factory)
        : fileSystemOperationsFactory(factory) {}
    virtual ~SMBIOS_OperationsFactory() {}
    virtual SMBIOS_OperationsPtr create() const;

private:
    boost::shared_ptr<FileSystemOperationsFactory> fileSystemOperationsFactory;
};
