#include "mgmt/SMIF/IOBitsAccessCommand.h"

#include "events/Evt.h"
#include "foundation/Debugger.h"

namespace Tavo::SMIF {

namespace {

/// Request and reply have the same layout.
struct IOBitsAccessPacket {
    ChannelInterfaceMessageHeader header;
    UINT32 operation = 0;
    UINT32 index = 0;
    UINT32 unused1 = 0;
    UINT32 status = 0;
    UINT8 unused2[3] = {};
    UINT8 value = 0;
};
static_assert(sizeof(IOBitsAccessPacket) == 28);

void logPackets(const IOBitsAccessPacket& request, const IOBitsAccessPacket& response) {
    dbg::info(1) << "virtual EventStatus Tavo::SMIF::IOBitsAccessCommand::execute():" << std::endl;
    const std::pair<const char*, UINT32> values[] = {
        {"  operation = ", request.operation},
        {"  index = ", request.index},
        {"  request.header.length = ", request.header.length},
        {"  request.header.sequence = ", request.header.sequence},
        {"  request.header.command = ", request.header.command},
        {"  request.operation = ", request.operation},
        {"  request.index = ", request.index},
        {"  request.value = ", request.value},
        {"  response.header.length = ", response.header.length},
        {"  response.header.sequence = ", response.header.sequence},
        {"  response.header.command = ", response.header.command},
        {"  response.operation = ", response.operation},
        {"  response.index = ", response.index},
        {"  response.status = ", response.status},
        {"  response.value = ", response.value},
    };
    for (const auto& [name, number] : values) dbg::info(2) << name << number << std::endl;
}

}  // namespace

EventStatus IOBitsAccessCommand::execute() {
    valid = false;
    IOBitsAccessPacket request = {.header = makeHeader<IOBitsAccessPacket>(0x88),
                                  .operation = operation,
                                  .index = index,
                                  .value = writtenValue};
    IOBitsAccessPacket response;
    const RefusalRule rule = {.exchanges = 5,
                              .errorCodeOffset = offsetof(IOBitsAccessPacket, status),
                              .neededLength = sizeof response};
    const EventStatus events = exchange("virtual EventStatus Tavo::SMIF::IOBitsAccessCommand::execute()",
                                        messenger, request, response, rule, [&](EventStatus& refusals) {
                                            logPackets(request, response);
                                            if (response.status == 1)
                                                refusals.append(Evt::badOperationCode);
                                            else if (response.status == 2)
                                                refusals.append(Evt::badIndex);
                                            else if (response.status != 0)
                                                refusals.append(Evt::failedOperation);
                                        });
    status = response.status;
    value = response.value;
    valid = true;
    return events;
}

UINT32 IOBitsAccessCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::IOBitsAccessCommand::getErrorCode()");
    return status;
}

UINT32 IOBitsAccessCommand::getStatus() {
    checkValid("virtual UINT32 Tavo::SMIF::IOBitsAccessCommand::getStatus()");
    return status;
}

UINT8 IOBitsAccessCommand::getIOBitsValue() {
    checkValid("virtual UINT8 Tavo::SMIF::IOBitsAccessCommand::getIOBitsValue()");
    return value;
}

}  // namespace Tavo::SMIF
