// One byte of the signals that the management processor sees and drives, or of the board's programmable
// logic.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

constexpr UINT32 IOBITSACCESS_READ_MEMID_COMMAND = 1;
constexpr UINT32 IOBITSACCESS_READ_GPI_COMMAND = 2;
constexpr UINT32 IOBITSACCESS_READ_CPLD_COMMAND = 3;
constexpr UINT32 IOBITSACCESS_WRITE_GPO_COMMAND = 4;
constexpr UINT32 IOBITSACCESS_WRITE_CPLD_COMMAND = 5;
constexpr UINT32 IOBITSACCESS_READ_GPO_COMMAND = 10;

// Bytes by what they show.
constexpr UINT32 IOBITSACCESS_GPI_UID_OFFSET = 0;
constexpr UINT32 IOBITSACCESS_GPI_FAN_HIGH_OFFSET = 6;
constexpr UINT32 IOBITSACCESS_GPI_FAN_LOW_OFFSET = 7;
constexpr UINT32 IOBITSACCESS_GPO_UID_OFFSET = 0;
constexpr UINT32 IOBITSACCESS_CPLD_TAVO_PHY_REGISTER = 0x3B;

class IOBitsAccessCommand : public Tavo_Command {
public:
    /// `value` is what a writing operation writes.
    IOBitsAccessCommand(ChannelInterfaceMessenger& messenger, UINT32 operation, UINT32 index, UINT8 value)
        : messenger(messenger), operation(operation), index(index), writtenValue(value), value(value) {}

    /// Refusals are events of information only: ask for the status.
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    /// 0 is success.
    virtual UINT32 getStatus();
    virtual UINT8 getIOBitsValue();

private:
    ChannelInterfaceMessenger& messenger;
    const UINT32 operation;
    const UINT32 index;
    const UINT8 writtenValue;
    UINT32 status = 0;
    UINT8 value;
};

}  // namespace Tavo::SMIF
