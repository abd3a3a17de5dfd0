// One PCI function: its address and what its configuration header says about it.
#pragma once

#include <boost/function.hpp>

#include <vector>

#include "foundation/Types.h"

namespace PCI {

// A plain value that can be copied and compared. The constructor takes the address, the ids and
// the class codes; the header type and the bus numbers of a bridge are filled in afterwards
// through setters.
class PCI_Header {
public:
    PCI_Header() = default;
    // The domain comes last, apart from the rest of the address. Integer arguments convert to one
    // another silently, so a swapped pair would still compile.
    PCI_Header(UINT8 bus, UINT8 device, UINT8 function, UINT16 vendorID, UINT16 deviceID, UINT16 subVendorID,
               UINT16 subSystemID, UINT8 revisionID, UINT8 classCode, UINT8 subClass,
               UINT8 programmingInterface, UINT16 domain)
        : bus(bus),
          device(device),
          function(function),
          vendorID(vendorID),
          deviceID(deviceID),
          subVendorID(subVendorID),
          subSystemID(subSystemID),
          revisionID(revisionID),
          classCode(classCode),
          subClass(subClass),
          programmingInterface(programmingInterface),
          domain(domain) {}

    void setHeaderType(UINT8 value) { headerType = value; }
    void setSecondaryBus(UINT8 value) { secondaryBus = value; }
    void setSubornidateBus(UINT8 value) { subordinateBus = value; }

    UINT8 getBus() const { return bus; }
    UINT8 getDevice() const { return device; }
    UINT8 getFunction() const { return function; }
    UINT16 getDomain() const { return domain; }
    UINT16 getVendorID() const { return vendorID; }
    UINT16 getDeviceID() const { return deviceID; }
    UINT16 getSubVendorID() const { return subVendorID; }
    UINT16 getSubSystemID() const { return subSystemID; }

    // Compares every field, including those filled in by setters. Two headers of one function
    // therefore differ if just one of them has had a nonzero header type set.
    bool operator==(const PCI_Header& other) const = default;

private:
    UINT8 bus = 0;
    UINT8 device = 0;
    UINT8 function = 0;
    UINT16 vendorID = 0;
    UINT16 deviceID = 0;
    UINT16 subVendorID = 0;
    UINT16 subSystemID = 0;
    UINT8 revisionID = 0;
    UINT8 classCode = 0;
    UINT8 subClass = 0;
    UINT8 programmingInterface = 0;
    // Bus numbers repeat between domains, so bus, device and function identify a function only
    // together with this.
    UINT16 domain = 0;
    // This and the two bus numbers below stay 0 until their setters are called.
    UINT8 headerType = 0;
    UINT8 subordinateBus = 0;
    UINT8 secondaryBus = 0;
};

typedef std::vector<PCI_Header> PCI_Headers;

/// Every filter of `os/pci/Filter.h` converts into it.
typedef boost::function<bool(PCI_Header)> Predicate;

}  // namespace PCI
