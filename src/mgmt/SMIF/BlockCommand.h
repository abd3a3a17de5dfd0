// What the commands share that send 1024 bytes to a device behind the management processor and get as many
// back.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

constexpr std::size_t BLOCK_SIZE = 1024;

/// A refusal shows in the error code alone.
class BlockCommand : public Tavo_Command {
public:
    UINT32 getErrorCode() override {
        checkValid("virtual UINT32 " + name + "::getErrorCode()");
        return errorCode;
    }
    virtual void getResponseData(ByteVector& out) {
        checkValid("virtual void " + name + "::getResponseData(ByteVector&)");
        out = responseData;
    }

protected:
    /// `name` is the command's in the log. The data are read by `execute`.
    BlockCommand(const char* name, ChannelInterfaceMessenger& messenger, ByteBuffer& data)
        : name(name), messenger(messenger), data(data) {}

    /// Throws err::SoftwareInvalidArgument, and sends nothing, when the data are more than a block.
    template <typename Response, typename Request>
    EventStatus exchangeBlock(Request& request) {
        const std::string signature = "virtual EventStatus " + name + "::execute()";
        valid = false;
        copyIntoRequest(signature.c_str(), data, request.data);
        Response response;
        const EventStatus status =
            exchange(signature.c_str(), messenger, request, response, upToFiveTimes(), [&](EventStatus&) {
                logSequences(signature.c_str(), WrappingByteBuffer(request), WrappingByteBuffer(response));
            });
        responseData.assign(response.data, response.data + BLOCK_SIZE);
        errorCode = response.errorCode;
        valid = true;
        return status;
    }

private:
    const std::string name;
    ChannelInterfaceMessenger& messenger;
    ByteBuffer& data;
    ByteVector responseData;
    UINT32 errorCode = 0;
};

}  // namespace Tavo::SMIF
