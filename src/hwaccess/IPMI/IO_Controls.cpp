#include "hwaccess/IPMI/IO_Controls.h"

#include <linux/ipmi.h>
#include <sys/ioctl.h>

#include <boost/make_shared.hpp>
#include <boost/ref.hpp>

#include "events/Errors.h"

namespace IPMI {

UnixLikeSendCommandIO_Control::UnixLikeSendCommandIO_Control(IO_Connection& connection,
                                                             const ByteBuffer& sendRequest)
    : connection(connection), sendRequest(sendRequest) {
    if (sendRequest.empty())
        throw err::SoftwareAssertionError(
            "IPMI::UnixLikeSendCommandIO_Control::UnixLikeSendCommandIO_Control(IO_Connection&, const "
            "ByteBuffer&)",
            "Request Buffer is empty in ctor.");
}

void UnixLikeSendCommandIO_Control::execute() {
    WrappingByteBuffer nothing(nullptr, 0);
    connection.ioctl(IPMICTL_SEND_COMMAND, sendRequest, nothing);
}

UnixLikeReceiveMsgIO_Control::UnixLikeReceiveMsgIO_Control(IO_Connection& connection,
                                                           ByteBuffer& receiveBlock)
    : connection(connection), receiveBlock(receiveBlock) {
    if (receiveBlock.empty())
        throw err::SoftwareAssertionError(
            "IPMI::UnixLikeReceiveMsgIO_Control::UnixLikeReceiveMsgIO_Control(IO_Connection&, ByteBuffer&)",
            "Response Buffer is empty in ctor.");
}

void UnixLikeReceiveMsgIO_Control::execute() {
    connection.ioctl(IPMICTL_RECEIVE_MSG_TRUNC, receiveBlock, receiveBlock);
}

IO_ControlPtr UnixLikeIO_ControlFactory::createSendCommandIO_Control(IO_Connection& connection,
                                                                     const ByteBuffer& sendRequest) {
    return boost::make_shared<UnixLikeSendCommandIO_Control>(boost::ref(connection), boost::ref(sendRequest));
}

IO_ControlPtr UnixLikeIO_ControlFactory::createReceiveMsgIO_Control(IO_Connection& connection,
                                                                    ByteBuffer& receiveBlock) {
    return boost::make_shared<UnixLikeReceiveMsgIO_Control>(boost::ref(connection), boost::ref(receiveBlock));
}

}  // namespace IPMI
