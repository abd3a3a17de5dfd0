#include "support/FakeIPMI_Device.h"

#include <linux/ipmi.h>
#include <sys/ioctl.h>

#include <cstring>
#include <stdexcept>

namespace {

/// The kernel's block in the buffer that a control was given.
template <typename Block>
Block& blockIn(const ByteBuffer& buffer) {
    if (buffer.size() != sizeof(Block)) throw std::runtime_error("FakeIPMI_Device: Bad address");
    return *reinterpret_cast<Block*>(const_cast<UINT8*>(buffer.getArray()));
}

UINT8 getController(const ipmi_req& request) {
    ipmi_ipmb_addr address;
    if (request.addr_len != sizeof address) throw std::runtime_error("FakeIPMI_Device: Invalid argument");
    std::memcpy(&address, request.addr, sizeof address);
    if (address.addr_type == IPMI_IPMB_ADDR_TYPE) return address.slave_addr;
    if (address.addr_type == IPMI_SYSTEM_INTERFACE_ADDR_TYPE && address.channel == IPMI_BMC_CHANNEL)
        return FakeIPMI_Device::OWN_CONTROLLER;
    throw std::runtime_error("FakeIPMI_Device: Invalid argument");
}

}  // namespace

void FakeIPMI_Device::ioctl(UINT32 request, const ByteBuffer& in, ByteBuffer& out) {
    if (request == IPMICTL_SEND_COMMAND) return send(in);
    if (request == IPMICTL_RECEIVE_MSG_TRUNC) return receive(in);
    FakeIO_Connection::ioctl(request, in, out);
}

void FakeIPMI_Device::send(const ByteBuffer& block) {
    const ipmi_req& sent = blockIn<ipmi_req>(block);
    const Request request = {getController(sent), sent.msg.netfn, sent.msg.cmd,
                             ByteVector(sent.msg.data, sent.msg.data + sent.msg.data_len)};
    requests.push_back(request);
    Answer answer = {sent.msgid, static_cast<UINT8>(request.netFn + 1), request.command, handle(request)};
    if (damage) damage(answer);

    queue.insert(queue.end(), late.begin(), late.end());
    late.clear();
    if (delivery != LOST) (delivery == LATE ? late : queue).push_back(answer);
}

ByteVector FakeIPMI_Device::handle(const Request& request) const {
    const auto found = handlers.find({request.controller, request.netFn, request.command});
    if (found == handlers.end()) return {IPMI_INVALID_COMMAND_ERR};
    const auto& [requestLength, handler] = found->second;
    if (request.data.size() != requestLength) return {IPMI_REQ_LEN_INVALID_ERR};
    return handler(request.data);
}

void FakeIPMI_Device::receive(const ByteBuffer& block) {
    ipmi_recv& received = blockIn<ipmi_recv>(block);
    if (queue.empty()) throw std::runtime_error("FakeIPMI_Device: no answer");
    const Answer answer = queue.front();
    queue.pop_front();

    const std::size_t length = std::min<std::size_t>(answer.data.size(), received.msg.data_len);
    std::copy_n(answer.data.begin(), length, received.msg.data);
    received.recv_type = IPMI_RESPONSE_RECV_TYPE;
    received.addr_len = sizeof(ipmi_ipmb_addr);
    received.msgid = answer.messageID;
    received.msg.netfn = answer.netFn;
    received.msg.cmd = answer.command;
    received.msg.data_len = static_cast<unsigned short>(length);
}
