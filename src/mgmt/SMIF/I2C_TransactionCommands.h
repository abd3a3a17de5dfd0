// Devices on the management processor's I2C buses.
#pragma once

#include "mgmt/SMIF/BlockCommand.h"

namespace Tavo::SMIF {

/// Writes up to 32 bytes to a device, then reads up to 32.
class I2C_TransactionRequestCommand : public Tavo_Command {
public:
    /// `writeData` is read by `execute`. Throws err::SoftwareInvalidArgument for a null pointer.
    I2C_TransactionRequestCommand(ChannelInterfaceMessenger& messenger,
                                  const RandomNumberGeneratorUINT16_Ptr& sequenceGenerator,
                                  const TimeOperationsPtr& timeOperations, UINT16& address, UINT8& bus,
                                  UINT8& writeCount, UINT8& readCount, ByteBuffer& writeData, bool noRetry);

    /// A refusal is a failure, after the last of four exchanges.
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual void getI2C_Data(ByteVector& out);
    /// What the last exchange read, refused or not; nothing before the first.
    ByteVector getReadData() const { return readData; }

private:
    ChannelInterfaceMessenger& messenger;
    const TimeOperationsPtr timeOperations;
    const UINT16 address;
    const UINT8 bus;
    const UINT8 readCount;
    const UINT8 writeCount;
    ByteBuffer& writeData;
    ByteVector readData;
    UINT32 errorCode = 0;
    const bool noRetry;
};

/// The last three numbers before the data aren't sent.
class I2C_BlockRDWRTransactionCommand : public BlockCommand {
public:
    I2C_BlockRDWRTransactionCommand(ChannelInterfaceMessenger& messenger, UINT16& address, UINT8& bus,
                                    UINT32& parameter, UINT32&, UINT8&, UINT8&, ByteBuffer& writeData)
        : BlockCommand("Tavo::SMIF::I2C_BlockRDWRTransactionCommand", messenger, writeData),
          address(address),
          bus(bus),
          parameter(static_cast<UINT8>(parameter)) {}

    EventStatus execute() override;

private:
    const UINT16 address;
    const UINT8 bus;
    const UINT8 parameter;
};

/// The events that the error code of an I2C transaction stands for.
EventStatus handleSMIF_Error(UINT32 errorCode);

}  // namespace Tavo::SMIF
