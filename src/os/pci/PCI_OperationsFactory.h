// Makes the service that knows the machine's PCI functions and slots.
#pragma once

#include "files/FileSystemOperations.h"
#include "os/pci/PCI_Operations.h"
#include "smbios/SMBIOS_OperationsFactory.h"

class PCI_OperationsFactory : boost::noncopyable {
public:
    PCI_OperationsFactory();
    virtual ~PCI_OperationsFactory() {}
    virtual PCI_OperationsPtr create() const;

private:
    boost::shared_ptr<SMBIOS_OperationsFactory> smbiosOperationsFactory;
    boost::shared_ptr<FileSystemOperationsFactory> fileSystemOperationsFactory;
};
