// Everything that can be asked of the server's management controller over IPMI.
#pragma once

#include <boost/function.hpp>

#include "hwaccess/IPMI/TransportFactory.h"

namespace IPMI {

/// Keeps its device open. An operation that fails leaves its outputs as they were, unless said otherwise.
class IPMI_Operations : boost::noncopyable {
public:
    /// Searches the device. Throws err::SoftwareAssertionError without one, and for a null factory.
    IPMI_Operations(TransportFactoryPtr transportFactory, CommandFactoryPtr commandFactory);
    virtual ~IPMI_Operations() {}

    /// Whether the management processor is the STavo variant; false on failure.
    virtual EventStatus isSTavo(bool& isSTavo);
    virtual EventStatus getIPMI_DeviceID(UINT8& deviceID);
    virtual EventStatus getIPMI_FirmwareRevision(UINT8& major, UINT8& minor, ByteVector& auxiliary);
    virtual EventStatus getIPMI_Version(UINT8& version);
    virtual EventStatus getIPMI_ProductAndManufacturerID(UINT16& productID, UINT32& manufacturerID);
    /// Always empty: an object without a device isn't built.
    virtual EventStatus getEventStatus() const { return {}; }

private:
    EventStatus askIdentity(const std::string& operation, const std::string& parameterTypes,
                            const boost::function<void(const GetDeviceID_Command&)>& read);

    TransportFactoryPtr transportFactory;
    CommandFactoryPtr commandFactory;
    TransportPtr transport;
};

}  // namespace IPMI
