#include "mgmt/SMIF/I2C_TransactionCommands.h"

#include <algorithm>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "mgmt/AccessWords.h"

namespace Tavo::SMIF {

namespace {

constexpr std::size_t I2C_DATA_LENGTH = 32;
constexpr std::size_t MAGIC_LENGTH = 8;

#pragma pack(push, 1)
struct I2C_TransactionRequest {
    ChannelInterfaceMessageHeader header = makeHeader<I2C_TransactionRequest>(0x72);
    UINT32 unused = 0;
    char accessWord[MAGIC_LENGTH] = I2C_ACCESS_WORD;
    UINT16 address;
    UINT8 bus;
    UINT8 writeCount;
    UINT8 readCount;
    UINT8 writeData[I2C_DATA_LENGTH] = {};
};

struct I2C_TransactionRequestResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT8 unused[13] = {};
    UINT8 readData[I2C_DATA_LENGTH] = {};
};
#pragma pack(pop)
static_assert(sizeof(I2C_TransactionRequest) == 57 && sizeof(I2C_TransactionRequestResponse) == 57);

struct I2C_BlockRDWRTransactionRequest {
    ChannelInterfaceMessageHeader header = makeHeader<I2C_BlockRDWRTransactionRequest>(0x123);
    UINT32 unused1 = 0;
    char accessWord[MAGIC_LENGTH] = I2C_ACCESS_WORD;
    UINT16 address;
    UINT8 bus;
    UINT8 unused2 = 0;
    UINT32 parameter;
    UINT32 dataLength = BLOCK_SIZE;
    UINT8 data[BLOCK_SIZE] = {};
};
static_assert(sizeof(I2C_BlockRDWRTransactionRequest) == 1056);

struct I2C_BlockRDWRTransactionResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT8 unused[16] = {};
    UINT8 data[BLOCK_SIZE] = {};
};
static_assert(sizeof(I2C_BlockRDWRTransactionResponse) == 1052);

void requirePointer(bool isThere, const char* name) {
    if (!isThere)
        throw err::SoftwareInvalidArgument("I2C_TransactionRequestCommand", "NULL pointer", name, "NULL");
}

}  // namespace

I2C_TransactionRequestCommand::I2C_TransactionRequestCommand(
    ChannelInterfaceMessenger& messenger, const RandomNumberGeneratorUINT16_Ptr& sequenceGenerator,
    const TimeOperationsPtr& timeOperations, UINT16& address, UINT8& bus, UINT8& writeCount, UINT8& readCount,
    ByteBuffer& writeData, bool noRetry)
    : messenger(messenger),
      timeOperations(timeOperations),
      address(address),
      bus(bus),
      readCount(readCount),
      writeCount(writeCount),
      writeData(writeData),
      noRetry(noRetry) {
    requirePointer(sequenceGenerator != nullptr, "sequenceGeneratorPtr");
    requirePointer(timeOperations != nullptr, "timeOperationsPtr");
    Utility::TextStream numbers;
    numbers << std::hex << ": b=" << bus << "; a=" << address << "; r=" << readCount << "; w=" << writeCount;
    dbg::info(3) << "smif_i2c" << numbers.str() << "; write_data=["
                 << Utility::simpleHexdump(writeData.begin(), writeData.end(), " ") << "]" << std::endl;
}

EventStatus I2C_TransactionRequestCommand::execute() {
    constexpr char SIGNATURE[] = "I2C_TransactionRequestCommand::execute()";
    dbg::info(1) << ">>>> " << SIGNATURE << std::endl;
    valid = false;
    I2C_TransactionRequest request = {
        .address = address, .bus = bus, .writeCount = writeCount, .readCount = readCount};
    std::copy_n(writeData.begin(), std::min(writeData.size(), I2C_DATA_LENGTH), request.writeData);
    I2C_TransactionRequestResponse response;

    const std::size_t readLength = std::min<std::size_t>(readCount, I2C_DATA_LENGTH);
    RefusalRule rule = {.exchanges = noRetry ? 1u : 4u, .timeOperations = timeOperations.get()};
    if (readLength != 0) rule.neededLength = offsetof(I2C_TransactionRequestResponse, readData) + readLength;
    EventStatus status = exchange(SIGNATURE, messenger, request, response, rule, [&](EventStatus&) {
        readData.assign(response.readData, response.readData + readLength);
        errorCode = response.errorCode;
        if (errorCode == 0) {
            dbg::info(1) << "i2cRead " << Utility::hexdump(readData, true, 16) << std::endl;
        } else {
            dbg::info(1) << SIGNATURE << ":" << std::endl;
            dbg::info(2) << "    response.sequence = " << response.header.sequence << std::endl;
            dbg::info(2) << "    response.errorCode = " << errorCode << std::endl;
        }
    });
    status.append(handleSMIF_Error(errorCode));
    if (errorCode != 0) status.append(Evt::didNotReceiveValidResponse);
    valid = true;
    dbg::info(1) << "<<<< " << SIGNATURE << std::endl;
    return status;
}

UINT32 I2C_TransactionRequestCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::I2C_TransactionRequestCommand::getErrorCode()");
    return errorCode;
}

void I2C_TransactionRequestCommand::getI2C_Data(ByteVector& out) {
    checkValid("virtual void Tavo::SMIF::I2C_TransactionRequestCommand::getI2C_Data(ByteVector&)");
    out = readData;
}

EventStatus I2C_BlockRDWRTransactionCommand::execute() {
    I2C_BlockRDWRTransactionRequest request = {.address = address, .bus = bus, .parameter = parameter};
    return exchangeBlock<I2C_BlockRDWRTransactionResponse>(request);
}

EventStatus handleSMIF_Error(UINT32 errorCode) {
    switch (errorCode) {
        case 0:
        case 100:
            return EventStatus();
        case 105:
            return Evt::smifNoDeviceAtTarget;
        default:
            return Evt::smifUnhandledError + Msg::smifErrorCode % errorCode;
    }
}

}  // namespace Tavo::SMIF
