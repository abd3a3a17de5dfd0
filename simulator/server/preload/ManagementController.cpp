// The kernel's IPMI device, and behind it the management processor.
#include <linux/ipmi.h>
#include <sys/ioctl.h>

#include <algorithm>
#include <cerrno>
#include <cstdarg>

#include "simulator/management_processor/IPMI_Commands.h"
#include "simulator/server/preload/Preloaded.h"

namespace {

// There is one request at a time.
ipmi_req request;
simulator::Packet response;

void send(const ipmi_req& sent) {
    request = sent;
    const simulator::Packet data(sent.msg.data, sent.msg.data + sent.msg.data_len);
    response = simulator::answerIPMI(simulator::State(), sent.msg.netfn, sent.msg.cmd, data);
}

int receive(ipmi_recv& received) {
    const std::size_t room = received.msg.data_len;
    received.recv_type = IPMI_RESPONSE_RECV_TYPE;
    received.msgid = request.msgid;
    received.msg.netfn = request.msg.netfn + 1;
    received.msg.cmd = request.msg.cmd;
    received.msg.data_len = static_cast<unsigned short>(std::min(response.size(), room));
    std::copy_n(response.begin(), received.msg.data_len, received.msg.data);
    if (response.size() <= room) return 0;
    errno = EMSGSIZE;
    return -1;
}

}  // namespace

REPLACEMENT int ioctl(int file, unsigned long control, ...) noexcept {
    std::va_list arguments;
    va_start(arguments, control);
    void* const block = va_arg(arguments, void*);
    va_end(arguments);
    const bool isSent = control == IPMICTL_SEND_COMMAND;
    if ((!isSent && control != IPMICTL_RECEIVE_MSG_TRUNC) || getPathOnServer(file) != "/dev/ipmi0")
        return ORIGINAL(ioctl)(file, control, block);
    if (!isSent) return receive(*static_cast<ipmi_recv*>(block));
    send(*static_cast<const ipmi_req*>(block));
    return 0;
}
