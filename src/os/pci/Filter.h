// Predicates that pick PCI functions out of a list.
#pragma once

#include "model/PCI_Header.h"

namespace PCI::Filter {

struct All {
    bool operator()(const PCI_Header&) const { return true; }
};

class ByVendor {
public:
    explicit ByVendor(UINT16 vendorID) : vendorID(vendorID) {}
    bool operator()(const PCI_Header& header) const { return header.getVendorID() == vendorID; }

private:
    UINT16 vendorID;
};

/// In every domain.
class ByBusDeviceFunction {
public:
    ByBusDeviceFunction(UINT8 bus, UINT8 device, UINT8 function)
        : bus(bus), device(device), function(function) {}
    bool operator()(const PCI_Header& header) const {
        return header.getBus() == bus && header.getDevice() == device && header.getFunction() == function;
    }

private:
    UINT8 bus;
    UINT8 device;
    UINT8 function;
};

class ByVendorDeviceSubvendorSubsystem {
public:
    ByVendorDeviceSubvendorSubsystem(UINT16 vendorID, UINT16 deviceID, UINT16 subVendorID, UINT16 subSystemID)
        : vendorID(vendorID), deviceID(deviceID), subVendorID(subVendorID), subSystemID(subSystemID) {}
    bool operator()(const PCI_Header& header) const {
        return header.getVendorID() == vendorID && header.getDeviceID() == deviceID &&
               header.getSubVendorID() == subVendorID && header.getSubSystemID() == subSystemID;
    }

private:
    UINT16 vendorID;
    UINT16 deviceID;
    UINT16 subVendorID;
    UINT16 subSystemID;
};

}  // namespace PCI::Filter
