// The PCI functions of the machine and the slots that hold them.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

#include "foundation/Optional.h"
#include "model/PCI_Header.h"
#include "os/pci/PCI_ExpressCapability.h"

class PCI_Operations : boost::noncopyable {
public:
    typedef PCI::Predicate Predicate;

    virtual ~PCI_Operations() {}
    /// The functions that the predicate takes; one whose configuration can't be read has identifiers of 0.
    virtual PCI::PCI_Headers getPCI_Headers(const Predicate& predicate) const = 0;
    virtual Optional<UINT16> getPCI_SlotNumber(const PCI::PCI_Header& header) const = 0;
    /// Empty when the function has none.
    virtual PCI::PCI_ExpressCapabilityPtr getPCI_ExpressCapabilities(const PCI::PCI_Header& header) const = 0;
    /// The address as text: "0x0000:0x5E:0x00.0x01".
    virtual std::string getPCI_SlotName(const PCI::PCI_Header& header) const = 0;
};

typedef boost::shared_ptr<PCI_Operations> PCI_OperationsPtr;
