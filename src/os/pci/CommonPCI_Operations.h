// Slots as the SMBIOS table describes them. Knows nothing of the functions themselves.
#pragma once

#include "os/pci/PCI_Operations.h"
#include "smbios/SMBIOS_Operations.h"

class CommonPCI_Operations : public PCI_Operations {
public:
    explicit CommonPCI_Operations(const SMBIOS_OperationsPtr& smbios) : smbios(smbios) {}

    /// Throws err::SoftwareAssertionError.
    PCI::PCI_Headers getPCI_Headers(const Predicate& predicate) const override;
    /// Empty when the table is too old to tell, 0 when it has no such slot.
    Optional<UINT16> getPCI_SlotNumber(const PCI::PCI_Header& header) const override;
    /// Throws err::SoftwareAssertionError.
    PCI::PCI_ExpressCapabilityPtr getPCI_ExpressCapabilities(const PCI::PCI_Header& header) const override;
    std::string getPCI_SlotName(const PCI::PCI_Header& header) const override;

private:
    SMBIOS_OperationsPtr smbios;
};
