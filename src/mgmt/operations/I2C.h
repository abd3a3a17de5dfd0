// One transaction with a device on the management processor's I2C buses.
#pragma once

#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

/// Writes a request, then reads `readCount` bytes, 32 at most. Nothing when the transaction failed, which the
/// status then says.
template <typename Request>
ByteVector transferI2C(CommandFactory& commandFactory, UINT8 bus, UINT16 address, Request request,
                       UINT8 readCount, bool noRetry, EventStatus& status) {
    UINT8 writeCount = sizeof request;
    WrappingByteBuffer bytes(request);
    const auto command = commandFactory.createI2C_TransactionRequestCommand(address, bus, writeCount,
                                                                            readCount, bytes, noRetry);
    return executeCommand(*command, status) ? command->getReadData() : ByteVector();
}

/// ASCII alone, as devices identify themselves: the host's locale doesn't count.
inline bool isLetterOrDigit(UINT8 character) {
    return (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z') ||
           (character >= '0' && character <= '9');
}

}  // namespace Tavo
