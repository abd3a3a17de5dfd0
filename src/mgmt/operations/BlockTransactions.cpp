// Whole blocks of data from devices on the I2C buses.
#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

constexpr std::size_t FIRST_ENTRY = 8;
constexpr std::size_t TORVEL_HEADER_SIZE = 10;

struct I2C_BlockRDWRTransaction_WriteData {
    UINT8 bytes[8];
};

/// Empty after a failure, which the status then says.
ByteVector transferBlock(const char* signature, CommandFactory& commandFactory, UINT8 bus, UINT16 address,
                         I2C_BlockRDWRTransaction_WriteData request, EventStatus& status) {
    WrappingByteBuffer bytes(request);
    const auto command = commandFactory.createI2C_BlockRDWRTransactionCommand(
        address, bus, 0, 0, request.bytes[0], request.bytes[4], bytes);
    logRunning(signature);
    ByteVector reply;
    if (!executeCommand(*command, status)) return reply;
    if (const UINT32 code = command->getErrorCode()) {
        status.append(SMIF::handleSMIF_Error(code));
        status.append(Evt::didNotReceiveValidResponse);
    } else {
        command->getResponseData(reply);
    }
    return reply;
}

/// Reads the text behind a length byte and moves to what follows it. Throws std::out_of_range.
std::string readCountedText(const ByteVector& block, std::size_t& position) {
    const std::size_t length = block.at(position++);
    std::string text;
    for (std::size_t i = 0; i < length; ++i) text += static_cast<char>(block.at(position++));
    return text;
}

}  // namespace

EventStatus Tavo_Operations::getPowerSupplyBlock(UINT8 firstByte, UINT8 fifthByte,
                                                 powercooling::PowerSupplies& supplies, UINT8 bus,
                                                 UINT16 address) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplyBlock(UINT8, UINT8, "
        "powercooling::PowerSupplies&, UINT8, UINT16)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const ByteVector block = transferBlock(SIGNATURE, *commandFactory, bus, address,
                                               {{firstByte, 0, 0, 0, fifthByte}}, status);
        if (block.empty()) return;
        const std::size_t length = block.at(1) * (block.at(2) & 0x80 ? 4 : 1);
        std::size_t position = FIRST_ENTRY;
        for (powercooling::PowerSupply& supply : supplies) {
            if (position + 1 >= length) break;
            // An entry without its first text, which nobody needs, is empty.
            const UINT8 firstLength = block.at(position + 6);
            position += 7u + firstLength;
            if (firstLength == 0) continue;
            supply.accessMethod = "i2cBlock";
            supply.i2cBus = bus;
            supply.i2cAddress = static_cast<UINT8>(address);
            supply.sparePartNumber = readCountedText(block, position);
            dbg::info(0) << "SparePartnumber: " << supply.sparePartNumber << std::endl;
            supply.serialNumber = readCountedText(block, position);
            dbg::info(0) << "serialNumber is " << supply.serialNumber << std::endl;
            supply.firmwareVersion =
                Utility::formatText("%1%.%2%", block.at(position + 2), block.at(position + 3));
            dbg::info(0) << "firmwareVersion is " << supply.firmwareVersion << std::endl;
            position += 5;
        }
    });
}

EventStatus Tavo_Operations::getTorvelInfo(UINT8 bus, UINT8 address, UINT8 secondByte, ByteVector& data) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTorvelInfo(UINT8, UINT8, UINT8, ByteVector&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const ByteVector block =
            transferBlock(SIGNATURE, *commandFactory, bus, address, {{0x0D, secondByte}}, status);
        if (block.empty()) return;
        data.assign(block.begin() + TORVEL_HEADER_SIZE, block.end());
        const std::string dump = Utility::hexdump(data, true, 16);
        dbg::info(0) << dump << std::endl;
    });
}

}  // namespace Tavo
