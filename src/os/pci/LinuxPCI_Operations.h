// Lists PCI functions and reads their configuration through sysfs.
#pragma once

#include "files/FileSystemOperations.h"
#include "os/pci/PCI_Operations.h"

class LinuxPCI_Operations : public PCI_Operations {
public:
    /// `slots` answers for slot numbers and names.
    LinuxPCI_Operations(const PCI_OperationsPtr& slots, const FileSystemOperationsPtr& fileSystem)
        : slots(slots), fileSystem(fileSystem) {}

    PCI::PCI_Headers getPCI_Headers(const Predicate& predicate) const override;
    /// A function in no slot of its own is in that of the nearest bridge above it; 0 when there is none.
    Optional<UINT16> getPCI_SlotNumber(const PCI::PCI_Header& header) const override;
    PCI::PCI_ExpressCapabilityPtr getPCI_ExpressCapabilities(const PCI::PCI_Header& header) const override;
    std::string getPCI_SlotName(const PCI::PCI_Header& header) const override;

private:
    /// The directory name of the function that holds this one's, "" at the top.
    std::string findParent(const std::string& filename) const;

    PCI_OperationsPtr slots;
    FileSystemOperationsPtr fileSystem;
};
