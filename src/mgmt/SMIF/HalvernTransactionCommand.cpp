#include "mgmt/SMIF/HalvernTransactionCommand.h"

namespace Tavo::SMIF {

namespace {

struct HalvernTransactionRequest {
    ChannelInterfaceMessageHeader header = makeHeader<HalvernTransactionRequest>(0x131);
    UINT32 parameter1;
    UINT16 parameter2;
    UINT16 parameter3;
    UINT8 data[BLOCK_SIZE] = {};
};
static_assert(sizeof(HalvernTransactionRequest) == 1040);

struct HalvernTransactionResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT32 unused = 0;
    UINT8 data[BLOCK_SIZE] = {};
};
static_assert(sizeof(HalvernTransactionResponse) == 1040);

}  // namespace

EventStatus HalvernTransactionCommand::execute() {
    HalvernTransactionRequest request = {
        .parameter1 = parameter1, .parameter2 = parameter2, .parameter3 = parameter3};
    return exchangeBlock<HalvernTransactionResponse>(request);
}

}  // namespace Tavo::SMIF
