// Tells the generation of the server's management processor from its PCI function.
#pragma once

#include "events/EventStatus.h"
#include "os/pci/PCI_Operations.h"

/// The fifth and the sixth generation look the same on the PCI bus.
enum Tavo_Version {
    TAVO_1 = 1,
    TAVO_2 = 2,
    TAVO_3 = 3,
    TAVO_4 = 4,
    TAVO_5 = 5,
    TAVO_6 = 6,
    TAVO_UNKNOWN = 7
};

class Tavo_VersionGetter {
public:
    explicit Tavo_VersionGetter(const PCI_OperationsPtr& pciOperations) : pciOperations(pciOperations) {}

    /// Leaves both arguments as they are when there is no management processor, which is no error.
    EventStatus getVersion(Tavo_Version& version, PCI::PCI_Header& header);

private:
    PCI_OperationsPtr pciOperations;
};
