// Finds the management controller behind the kernel's IPMI devices.
#pragma once

#include "hwaccess/IPMI/CommandFactory.h"
#include "os/IO_ConnectionOperations.h"

namespace IPMI {

class TransportFactory : boost::noncopyable {
public:
    TransportFactory();
    /// Throws err::SoftwareAssertionError for a null factory.
    TransportFactory(boost::shared_ptr<IO_ConnectionOperationsFactory> connectionOperationsFactory,
                     CommandFactoryPtr commandFactory);
    virtual ~TransportFactory() {}

    /// To the first controller that tells its identity; empty when none does, and the status says so.
    virtual TransportPtr create();
    /// To another controller, through the device that create() has found.
    virtual TransportPtr createIPMB(UINT8 sensorOwnerID, UINT8 lun, UINT8 channel);
    /// How the last search ended; a failure before the first one.
    virtual EventStatus getEventStatus() const { return status; }

private:
    IO_ConnectionOperations& getConnectionOperations();
    template <typename Kind, typename... Address>
    TransportPtr open(const std::string& path, Address... address);
    TransportPtr createIPMI(const std::string& path);
    bool isSupported(const TransportPtr& transport);

    boost::shared_ptr<IO_ConnectionOperationsFactory> connectionOperationsFactory;
    CommandFactoryPtr commandFactory;
    boost::shared_ptr<IO_ConnectionOperations> connectionOperations;
    EventStatus status;
    std::string stringToUse;  // the path tried last
};

typedef boost::shared_ptr<TransportFactory> TransportFactoryPtr;

}  // namespace IPMI
