// Transactions with the Halvern chip.
#pragma once

#include "mgmt/SMIF/BlockCommand.h"

namespace Tavo::SMIF {

/// The parameters are the chip's business.
class HalvernTransactionCommand : public BlockCommand {
public:
    HalvernTransactionCommand(ChannelInterfaceMessenger& messenger, UINT32& parameter1, UINT16& parameter2,
                              UINT16& parameter3, ByteBuffer& data)
        : BlockCommand("Tavo::SMIF::HalvernTransactionCommand", messenger, data),
          parameter1(parameter1),
          parameter2(parameter2),
          parameter3(parameter3) {}

    EventStatus execute() override;

private:
    const UINT32 parameter1;
    const UINT16 parameter2;
    const UINT16 parameter3;
};

}  // namespace Tavo::SMIF
