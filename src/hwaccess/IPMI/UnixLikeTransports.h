// Talks to management controllers through the kernel's IPMI device.
//
// The kernel frames and checks the messages. It queues the answers to all requests of an open file, so that a
// late one can come instead of the right one: a random message ID tells them apart.
#pragma once

#include <linux/ipmi.h>

#include <string>

#include "foundation/RandomNumberGenerator.h"
#include "hwaccess/IPMI/IO_Controls.h"
#include "hwaccess/IPMI/Transport.h"
#include "os/TimeOperations.h"

namespace IPMI {

// The kernel's own blocks.
typedef ipmi_system_interface_addr IPMI_SystemInterfaceAddr;
typedef ipmi_addr IPMI_Addr;  // room for each kind of address
typedef ipmi_msg IPMI_Message;
typedef ipmi_req IPMI_Request;
typedef ipmi_recv IPMI_Recv;

constexpr int POLL_TIMEOUT = 5000;  // milliseconds

/// What both transports share. The blocks point to each other and belong to one call at a time.
class UnixLikeTransport : public Transport {
public:
    /// Repeats a request that finds the controller busy: up to five times, with 5 seconds after each.
    EventStatus execute(UINT8 netFn, UINT8 command, const ByteBuffer& request, ByteBuffer& response) override;
    virtual RandomNumberGeneratorPtr getRandomNumberGenerator() const { return messageIDs; }

protected:
    UnixLikeTransport(const std::string& className, const IPMI_Addr& address,
                      const IO_ConnectionPtr& connection, const UnixLikeIO_ControlFactoryPtr& controlFactory,
                      const RandomNumberGeneratorPtr& messageIDs, const TimeOperationsPtr& timeOperations);
    void checkServices(const char* signature, const char* constructor) const;

    const std::string className;
    IPMI_Request sent = {};
    IPMI_Recv received = {};

private:
    void checkAnswer(const char* field, UINT64 expected, UINT64 answered) const;
    bool retryOnConditionCode(UINT8 completionCode) const;

    IO_ConnectionPtr connection;
    UnixLikeIO_ControlFactoryPtr controlFactory;
    RandomNumberGeneratorPtr messageIDs;
    TimeOperationsPtr timeOperations;
    IPMI_Addr sendAddress = {};
    IPMI_Addr receiveAddress = {};
};

/// To the server's own management controller.
class UnixLikeIPMI_Transport : public UnixLikeTransport {
public:
    /// Throws err::SoftwareAssertionError for a null service.
    UnixLikeIPMI_Transport(IO_ConnectionPtr connection, UnixLikeIO_ControlFactoryPtr controlFactory,
                           RandomNumberGeneratorPtr messageIDs, TimeOperationsPtr timeOperations);
    UINT16 getResponseLength() override { return received.msg.data_len; }
    virtual const IPMI_Request& getIPMI_Request() const { return sent; }
    virtual const IPMI_Recv& getIPMI_Recv() const { return received; }
};

}  // namespace IPMI

namespace IPMB {

using IPMI::POLL_TIMEOUT;
typedef ipmi_ipmb_addr IPMB_Addr;
typedef IPMI::IPMI_Addr IPMI_Addr;
typedef IPMI::IPMI_Message IPMB_Message;
typedef IPMI::IPMI_Request IPMB_Request;
typedef IPMI::IPMI_Recv IPMB_Recv;

/// To another controller, which the server's own one passes the request on to.
class UnixLikeIPMB_Transport : public IPMI::UnixLikeTransport {
public:
    /// Throws err::SoftwareAssertionError for a null service.
    UnixLikeIPMB_Transport(IO_ConnectionPtr connection, IPMI::UnixLikeIO_ControlFactoryPtr controlFactory,
                           RandomNumberGeneratorPtr messageIDs, TimeOperationsPtr timeOperations,
                           UINT8 slaveAddress, UINT8 lun, UINT8 channel);
    EventStatus execute(UINT8 netFn, UINT8 command, const ByteBuffer& request, ByteBuffer& response) override;
    virtual const IPMB_Request& getIPMB_Request() const { return sent; }
    virtual const IPMB_Recv& getIPMB_Recv() const { return received; }
};

}  // namespace IPMB
