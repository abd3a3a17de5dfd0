#include "events/Errors.h"
#include "foundation/Utility.h"
#include "mgmt/operations/I2C.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

namespace {

constexpr UINT8 FRU_RECORD_SIZE = 16;

void logTransaction(UINT8 bus, UINT16 address, const std::string& rest) {
    const std::string line = Utility::formatText("i2c b 0x%x a 0x%x", bus, address) + rest;
    dbg::info(0) << line << std::endl;
}

}  // namespace

EventStatus Tavo_Operations::i2cReadShort(UINT8 bus, UINT16 address, UINT8 registerNumber, UINT16& value) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::i2cReadShort(UINT8, UINT16, UINT8, UINT16&)",
        [&](EventStatus& status) {
            const ByteVector bytes =
                transferI2C(*commandFactory, bus, address, I2C_ReadRequestData(registerNumber, address), 2,
                            false, status);
            if (!status.hasFailureEvents()) value = static_cast<UINT16>(bytes.at(0) << 8 | bytes.at(1));
        });
}

EventStatus Tavo_Operations::i2cWriteShort(UINT8 bus, UINT16 address, UINT8 registerNumber, UINT16 value) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::i2cWriteShort(UINT8, UINT16, UINT8, UINT16)",
        [&](EventStatus& status) {
            const I2C_WriteRequestData request(registerNumber, address, value);
            logTransaction(bus, address,
                           Utility::formatText(" w 0x%x 0x%x 0x%x 0x%x", request.registerNumber, request.low,
                                               request.high, request.checksum));
            transferI2C(*commandFactory, bus, address, request, READ_SIZE_ZERO, false, status);
        });
}

EventStatus Tavo_Operations::i2cReadByteNoChecksum(UINT8 bus, UINT16 address, UINT8 registerNumber,
                                                   UINT8& value) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::i2cReadByteNoChecksum(UINT8, UINT16, UINT8, UINT8&)",
        [&](EventStatus& status) {
            logTransaction(bus, address, Utility::formatText(" w 0x%x r 1", registerNumber));
            const ByteVector bytes =
                transferI2C(*commandFactory, bus, address, registerNumber, 1, false, status);
            if (!status.hasFailureEvents()) value = bytes.at(0);
        });
}

EventStatus Tavo_Operations::i2cReadDataNoChecksum(UINT8 bus, UINT16 address, UINT8 registerNumber,
                                                   UINT8 count, ByteVector& data, bool singleAttempt) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::i2cReadDataNoChecksum(UINT8, UINT16, UINT8, UINT8, "
        "ByteVector&, bool)",
        [&](EventStatus& status) {
            logTransaction(bus, address, Utility::formatText(" w 0x%x r 0x%x", registerNumber, count));
            const ByteVector bytes =
                transferI2C(*commandFactory, bus, address, registerNumber, count, singleAttempt, status);
            if (!status.hasFailureEvents()) data = bytes;
        });
}

EventStatus Tavo_Operations::i2cWriteByteNoChecksum(UINT8 bus, UINT16 address, UINT8 registerNumber,
                                                    UINT8 value) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::i2cWriteByteNoChecksum(UINT8, UINT16, UINT8, UINT8)",
        [&](EventStatus& status) {
            logTransaction(bus, address, Utility::formatText(" w 0x%x 0x%x", registerNumber, value));
            transferI2C(*commandFactory, bus, address, std::array<UINT8, 2>{registerNumber, value},
                        READ_SIZE_ZERO, false, status);
        });
}

EventStatus Tavo_Operations::i2cAccessNoChecksum(UINT8 bus, UINT16 address, ByteVector writeData,
                                                 UINT8& value) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::i2cAccessNoChecksum(UINT8, UINT16, ByteVector, UINT8&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        logTransaction(bus, address, " w 0x" + Utility::simpleHexdump(writeData, " 0x") + " r 0x1");
        // The device would get the first bytes only, and act on them.
        if (writeData.size() > MAX_I2C_PACKAGE_SIZE)
            throw err::SoftwareInvalidArgument(SIGNATURE, "More than 32 bytes to write", "writeData.size()",
                                               std::to_string(writeData.size()));
        OwningByteBuffer bytes(writeData.size());
        std::copy(writeData.begin(), writeData.end(), bytes.begin());
        UINT8 writeCount = static_cast<UINT8>(writeData.size());
        UINT8 readCount = 1;
        const auto command = commandFactory->createI2C_TransactionRequestCommand(address, bus, writeCount,
                                                                                 readCount, bytes, false);
        if (executeCommand(*command, status)) value = command->getReadData().at(0);
    });
}

EventStatus Tavo_Operations::readFRU_uC(UINT8 address, UINT8 bus, UINT8 offset, UINT8 count,
                                        ByteVector& out) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::readFRU_uC(UINT8, UINT8, UINT8, UINT8, ByteVector&)",
        [&](EventStatus& status) {
            std::size_t stored = 0;
            for (UINT8 position = offset, remaining = count; remaining != 0;) {
                const UINT8 record = position / FRU_RECORD_SIZE;
                const UINT8 start = position % FRU_RECORD_SIZE;
                dbg::info(0) << "RecNum: " << record << " offset: " << start << std::endl;
                const ByteVector bytes =
                    transferI2C(*commandFactory, bus, address,
                                PowerSupplyFRURead_uC(address, PS_READ_FRU_COMMAND, record),
                                FRU_RECORD_SIZE + 1, false, status);
                if (status.hasFailureEvents()) break;
                const UINT8 chunk = std::min<UINT8>(FRU_RECORD_SIZE - start, remaining);
                for (UINT8 i = 0; i < chunk && stored < out.size(); ++i) out[stored++] = bytes.at(start + i);
                position = static_cast<UINT8>(position - start + FRU_RECORD_SIZE);
                remaining = static_cast<UINT8>(remaining - chunk);
            }
            const std::string dump = Utility::hexdump(out, true, 16);
            dbg::info(0) << " ReadFRU_uC Data Hexdump " << dump << std::endl;
        });
}

}  // namespace Tavo
