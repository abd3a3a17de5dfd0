#include "hwaccess/IPMI/UnixLikeTransports.h"

#include <algorithm>
#include <cstring>

#include "hwaccess/IPMI/CallConventions.h"

namespace IPMI {

namespace {

constexpr unsigned int MAXIMUM_TRIES = 5;
constexpr unsigned int PAUSE_AFTER_TRY = 5000;  // milliseconds
constexpr UINT8 DESTINATION_UNAVAILABLE = 0xD3;

template <typename Address>
IPMI_Addr overlay(const Address& address) {
    static_assert(sizeof address == 8);
    IPMI_Addr overlaid = {};
    std::memcpy(&overlaid, &address, sizeof address);
    return overlaid;
}

/// The kernel reads or fills the buffer itself.
IPMI_Message makeMessage(UINT8 netFn, UINT8 command, const ByteBuffer& data) {
    return {netFn, command, static_cast<UINT16>(data.size()), const_cast<UINT8*>(data.getArray())};
}

}  // namespace

UnixLikeTransport::UnixLikeTransport(const std::string& className, const IPMI_Addr& address,
                                     const IO_ConnectionPtr& connection,
                                     const UnixLikeIO_ControlFactoryPtr& controlFactory,
                                     const RandomNumberGeneratorPtr& messageIDs,
                                     const TimeOperationsPtr& timeOperations)
    : className(className),
      connection(connection),
      controlFactory(controlFactory),
      messageIDs(messageIDs),
      timeOperations(timeOperations),
      sendAddress(address) {
    receiveAddress.addr_type = address.addr_type;
    receiveAddress.channel = address.channel;
    sent.addr = reinterpret_cast<UINT8*>(&sendAddress);
    sent.addr_len = 8;
    received.addr = reinterpret_cast<UINT8*>(&receiveAddress);
    received.addr_len = sizeof receiveAddress;
}

void UnixLikeTransport::checkServices(const char* signature, const char* constructor) const {
    requireService(connection, signature, "IO_ConnectionPtr", constructor);
    requireService(controlFactory, signature, "UnixLikeIO_ControlFactoryPtr", constructor);
    requireService(messageIDs, signature, "RandomNumberGeneratorPtr", constructor);
}

EventStatus UnixLikeTransport::execute(UINT8 netFn, UINT8 command, const ByteBuffer& request,
                                       ByteBuffer& response) {
    const WrappingByteBuffer sentBytes(sent);
    WrappingByteBuffer receivedBytes(received);
    const ByteVector blank(response.begin(), response.end());
    bool again = true;
    for (unsigned int tries = 0; tries < MAXIMUM_TRIES && again; ++tries) {
        std::copy(blank.begin(), blank.end(), response.begin());  // a refusal can be longer than the answer
        sent.msgid = messageIDs->getRandomNumber();
        sent.msg = makeMessage(netFn, command, request);
        controlFactory->createSendCommandIO_Control(*connection, sentBytes)->execute();
        connection->poll(POLL_TIMEOUT);

        received.addr_len = sizeof receiveAddress;  // the kernel leaves the last sender's there
        received.msg = makeMessage(0, 0, response);
        controlFactory->createReceiveMsgIO_Control(*connection, receivedBytes)->execute();
        checkAnswer("Message ID", sent.msgid, received.msgid);
        checkAnswer("netfn", netFn + 1, received.msg.netfn);
        checkAnswer("cmd", command, received.msg.cmd);
        again = retryOnConditionCode(received.msg.data ? *received.msg.data : 0);
    }
    return {};
}

void UnixLikeTransport::checkAnswer(const char* field, UINT64 expected, UINT64 answered) const {
    if (answered == expected) return;
    throw err::UnexpectedValueError(
        "virtual EventStatus " + className + "::execute(UINT8, UINT8, const ByteBuffer&, ByteBuffer&)",
        std::string(field) + " mismatch in response.  Should be " + std::to_string(expected), answered);
}

bool UnixLikeTransport::retryOnConditionCode(UINT8 completionCode) const {
    switch (completionCode) {
        case 0xC0:  // node busy
        case 0xC3:  // timeout
        case 0xC4:  // out of space
        case 0xD0:
        case 0xD1:
        case 0xD2:
        case 0xD5:
            break;
        case DESTINATION_UNAVAILABLE:
            // The server's own controller comes back; another one may not exist.
            if (sendAddress.addr_type == IPMI_SYSTEM_INTERFACE_ADDR_TYPE) break;
            return false;
        default:
            return false;
    }
    dbg::info(0) << "bool " << className << "::retryOnConditionCode(UINT8) Retrying on " << completionCode
                 << std::endl;
    timeOperations->sleepMilliseconds(PAUSE_AFTER_TRY);
    return true;
}

UnixLikeIPMI_Transport::UnixLikeIPMI_Transport(IO_ConnectionPtr connection,
                                               UnixLikeIO_ControlFactoryPtr controlFactory,
                                               RandomNumberGeneratorPtr messageIDs,
                                               TimeOperationsPtr timeOperations)
    : UnixLikeTransport(
          "IPMI::UnixLikeIPMI_Transport",
          overlay(IPMI_SystemInterfaceAddr{
              .addr_type = IPMI_SYSTEM_INTERFACE_ADDR_TYPE, .channel = IPMI_BMC_CHANNEL, .lun = 0}),
          connection, controlFactory, messageIDs, timeOperations) {
    checkServices(
        "IPMI::UnixLikeIPMI_Transport::UnixLikeIPMI_Transport(IO_ConnectionPtr, "
        "IPMI::UnixLikeIO_ControlFactoryPtr, RandomNumberGeneratorPtr, TimeOperationsPtr)",
        "UnixLikeIPMI_Transport ctor");
}

}  // namespace IPMI

namespace IPMB {

UnixLikeIPMB_Transport::UnixLikeIPMB_Transport(IO_ConnectionPtr connection,
                                               IPMI::UnixLikeIO_ControlFactoryPtr controlFactory,
                                               RandomNumberGeneratorPtr messageIDs,
                                               TimeOperationsPtr timeOperations, UINT8 slaveAddress,
                                               UINT8 lun, UINT8 channel)
    : UnixLikeTransport(
          "IPMB::UnixLikeIPMB_Transport",
          IPMI::overlay(IPMB_Addr{
              .addr_type = IPMI_IPMB_ADDR_TYPE, .channel = channel, .slave_addr = slaveAddress, .lun = lun}),
          connection, controlFactory, messageIDs, timeOperations) {
    checkServices(
        "IPMB::UnixLikeIPMB_Transport::UnixLikeIPMB_Transport(IO_ConnectionPtr, "
        "IPMI::UnixLikeIO_ControlFactoryPtr, RandomNumberGeneratorPtr, TimeOperationsPtr, UINT8, UINT8, "
        "UINT8)",
        "UnixLikeIPMB_Transport ctor");
}

EventStatus UnixLikeIPMB_Transport::execute(UINT8 netFn, UINT8 command, const ByteBuffer& request,
                                            ByteBuffer& response) {
    return IPMI::logCall("IPMB::UnixLikeIPMB_Transport::execute",
                         [&] { return UnixLikeTransport::execute(netFn, command, request, response); });
}

}  // namespace IPMB
