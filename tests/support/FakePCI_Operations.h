// A machine with the PCI functions that a test gives it.
#pragma once

#include "foundation/Utility.h"
#include "os/pci/PCI_Operations.h"

class FakePCI_Operations : public PCI_Operations {
public:
    PCI::PCI_Headers headers;

    PCI::PCI_Headers getPCI_Headers(const Predicate& predicate) const override {
        return Utility::filterContainer(headers, predicate);
    }
    Optional<UINT16> getPCI_SlotNumber(const PCI::PCI_Header&) const override { return Optional<UINT16>(); }
    PCI::PCI_ExpressCapabilityPtr getPCI_ExpressCapabilities(const PCI::PCI_Header&) const override {
        return PCI::PCI_ExpressCapabilityPtr();
    }
    std::string getPCI_SlotName(const PCI::PCI_Header&) const override { return ""; }
};
