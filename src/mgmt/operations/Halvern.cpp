#include <algorithm>

#include "events/Evt.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

constexpr std::size_t HALVERN_DATA_SIZE = 1024;

/// By error code.
constexpr const char* HALVERN_ANSWERS[] = {
    "Halvern Transaction Command successful.",
    "Halvern Transaction Command failed with EV Error",
    "Halvern Transaction Command failed with Invalid request",
    "Halvern Transaction Command failed: Halvern busy",
    "Halvern Transaction Command failed with Protocol Error",
    "Halvern Transaction Command failed buffer size is too large",
    "Halvern Transaction Command failed as the operation still in progress",
    "Halvern Transaction Command failed as it is not supported.",
    "Halvern Transaction Command Status: Halvern flashing",
    "Halvern Transaction Command Status: VRQ Flashing",
    "Halvern Transaction Command failed with CRC error.",
    "Halvern Transaction Command failed with selvin error",
    "Halvern Transaction Command failed as buffer is too small",
    "Halvern Transaction Command failed with power not ready",
    "Halvern Transaction Command failed with queue full",
    "Halvern Transaction Command failed with flash seek error",
    "Halvern Transaction Command failed with flash read error",
};

}  // namespace

void Tavo_Operations::handleHalvernTransactionError(UINT32 code, EventStatus& status) {
    if (code >= std::size(HALVERN_ANSWERS)) {
        status.append(Evt::unknownErrorCode);
        dbg::info(0) << "Unknown error: " << code << std::endl;
        return;
    }
    dbg::info(0) << HALVERN_ANSWERS[code] << std::endl;
    if (code != 0) status.append(Evt::smifErrorWithRequestedOperation);
}

ByteVector Tavo_Operations::readHalvern(const char* signature, UINT16 selector, UINT16 length,
                                        EventStatus& status) {
    OwningByteBuffer noData(HALVERN_DATA_SIZE);
    const auto command = commandFactory->createHalvernTransactionCommand(0, selector, length, noData);
    logRunning(signature);
    ByteVector reply;
    if (!executeCommand(*command, status)) return reply;
    if (const UINT32 code = command->getErrorCode())
        handleHalvernTransactionError(code, status);
    else
        command->getResponseData(reply);
    return reply;
}

EventStatus Tavo_Operations::getFanRotorCount(UINT32 fanIndex, UINT32& rotorCount) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getFanRotorCount(UINT32, UINT32&)";
    constexpr std::size_t FIRST_FAN = 32;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const ByteVector fans = readHalvern(SIGNATURE, 2, 0x41, status);
        if (fans.empty()) return;
        dbg::info(0) << "Total number of fans: " << fans[0] << std::endl;
        rotorCount = fans.at(FIRST_FAN + fanIndex);
    });
}

}  // namespace Tavo
