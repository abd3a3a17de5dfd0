#include "os/pci/CommonPCI_Operations.h"

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "smbios/SMBIOS_Table.h"
#include "smbios/SystemSlot.h"

PCI::PCI_Headers CommonPCI_Operations::getPCI_Headers(const Predicate&) const {
    throw err::SoftwareAssertionError(
        "virtual PCI::PCI_Headers CommonPCI_Operations::getPCI_Headers(const "
        "Predicate&) const",
        "Function not implemented");
}

Optional<UINT16> CommonPCI_Operations::getPCI_SlotNumber(const PCI::PCI_Header& header) const {
    const boost::shared_ptr<SMBIOS_Table> table = smbios->createSMBIOS_Table();
    Optional<UINT16> none;
    if (table->getSMBIOS_Version() < DecimalString("2.6")) return none;
    for (const SystemSlot& slot : table->findStructuresOfType<SystemSlot>()) {
        const Optional<UINT16> segment = slot.getSegmentGroupNumber();
        const Optional<UINT8> bus = slot.getBusNumber();
        const Optional<UINT8> device = slot.getDeviceNumber();
        const Optional<UINT8> function = slot.getFunctionNumber();
        if (!segment.valid() || !bus.valid() || !device.valid() || !function.valid()) return none;
        // A slot holds all functions of its device.
        if (segment.get() != header.getDomain() || bus.get() != header.getBus() ||
            device.get() != header.getDevice())
            continue;
        const Optional<UINT16> slotID = slot.getSlotID();
        if (slotID.assigned()) return slotID;
    }
    Optional<UINT16> notFound;
    notFound = 0;
    return notFound;
}

PCI::PCI_ExpressCapabilityPtr CommonPCI_Operations::getPCI_ExpressCapabilities(const PCI::PCI_Header&) const {
    throw err::SoftwareAssertionError(
        "virtual PCI::PCI_ExpressCapabilityPtr "
        "CommonPCI_Operations::getPCI_ExpressCapabilities(const "
        "PCI::PCI_Header&) const",
        "Function not implemented");
}

std::string CommonPCI_Operations::getPCI_SlotName(const PCI::PCI_Header& header) const {
    return Utility::hexify(header.getDomain(), true) + ":" + Utility::hexify(header.getBus(), true) + ":" +
           Utility::hexify(header.getDevice(), true) + "." + Utility::hexify(header.getFunction(), true);
}
