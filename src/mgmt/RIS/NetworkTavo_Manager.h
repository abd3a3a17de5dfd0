#pragma once

#include <boost/function.hpp>

#include <string>

#include "events/EventStatus.h"
#include "mgmt/NetworkAdapter.h"
#include "mgmt/RIS/LibraryResource.h"

/// The management processor's own network interface, and the server's network adapters.
class NetworkTavo_Manager : LibraryResource {
public:
    NetworkTavo_Manager() = default;
    explicit NetworkTavo_Manager(boost::python::api::object tavo);

    // Of the management processor. Empty texts are values that it doesn't have.
    virtual EventStatus getMAC_Address(std::string& address);
    virtual EventStatus getDNS_Name(std::string& name);
    virtual EventStatus getIPv6_Address(std::string& address);

    // Of the server's port with a MAC address. The outputs are written on success only.
    virtual bool getPortFirmwareVersion(std::string macAddress, std::string& version);
    virtual bool getPortSerialNumber(std::string macAddress, std::string& serialNumber);
    virtual bool getPortPartNumber(std::string macAddress, std::string& partNumber);
    virtual bool getNetworkProductName(std::string macAddress, std::string& productName);

    virtual ~NetworkTavo_Manager() {}

    /// Replaces what the list holds.
    virtual EventStatus getNetworkAdapterList(NetworkAdapterList& adapters);
    virtual bool getSlotNumberFirmwareVersion(int slotNumber, std::string& version);

private:
    EventStatus askActiveInterface(
        const char* signature, const boost::function<void(const boost::python::api::object&)>& read) const;
};
