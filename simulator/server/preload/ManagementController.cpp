// The kernel's IPMI device, and behind it a controller that tells its identity and knows no other command.
#include <linux/ipmi.h>
#include <sys/ioctl.h>

#include <algorithm>
#include <cerrno>
#include <cstdarg>
#include <iterator>

#include "simulator/server/preload/Preloaded.h"

namespace {

constexpr unsigned char GET_DEVICE_ID = 0x01;
constexpr unsigned char INVALID_COMMAND[] = {0xC1};
// Product 0x2101: a server whose power is controlled through the processors' frequencies.
constexpr unsigned char IDENTITY[] = {0,    0x20, 0x01, 0x02, 0x78, 0x02, 0xBF, 0xA1,
                                      0xE7, 0,    0x01, 0x21, 0,    0,    0,    0};

ipmi_req request;  // there is one at a time

void receive(ipmi_recv& received) {
    const bool isKnown = request.msg.netfn == IPMI_NETFN_APP_REQUEST && request.msg.cmd == GET_DEVICE_ID;
    const unsigned char* const answer = isKnown ? IDENTITY : INVALID_COMMAND;
    const std::size_t length = isKnown ? std::size(IDENTITY) : std::size(INVALID_COMMAND);
    received.recv_type = IPMI_RESPONSE_RECV_TYPE;
    received.msgid = request.msgid;
    received.msg.netfn = request.msg.netfn + 1;
    received.msg.cmd = request.msg.cmd;
    received.msg.data_len = static_cast<unsigned short>(std::min<std::size_t>(length, received.msg.data_len));
    std::copy_n(answer, received.msg.data_len, received.msg.data);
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
    if (isSent)
        request = *static_cast<const ipmi_req*>(block);
    else
        receive(*static_cast<ipmi_recv*>(block));
    return 0;
}
