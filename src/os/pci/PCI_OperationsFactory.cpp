/*
 * Puts the Linux PCI service together: a CommonPCI_Operations, built on the SMBIOS service,
 * answers for slots, and a file system service gives access to sysfs. Each create() makes a new
 * pair.
 */
#include "os/pci/PCI_OperationsFactory.h"

#include <boost/make_shared.hpp>

#include "os/pci/CommonPCI_Operations.h"
#include "os/pci/LinuxPCI_Operations.h"

PCI_OperationsFactory::PCI_OperationsFactory()
    : smbiosOperationsFactory(boost::make_shared<SMBIOS_OperationsFactory>()),
      fileSystemOperationsFactory(boost::make_shared<FileSystemOperationsFactory>()) {}

PCI_OperationsPtr PCI_OperationsFactory::create() const {
    return boost::make_shared<LinuxPCI_Operations>(
        boost::make_shared<CommonPCI_Operations>(smbiosOperationsFactory->create()),
        fileSystemOperationsFactory->create());
}
