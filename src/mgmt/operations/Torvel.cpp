// The energy pack, over the Halvern chip.
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

constexpr UINT16 TORVEL_FRU = 0xC0;
constexpr UINT16 TORVEL_REGISTERS = 0xC1;
constexpr std::size_t PREFIX_SIZE = 2;

}  // namespace

EventStatus Tavo_Operations::readTorvel(const char* signature, UINT16 selector, UINT16 length,
                                        ByteVector& reply) {
    return guardOperation(signature, [&](EventStatus& status) {
        dbg::info(0) << signature << std::endl;
        OwningByteBuffer noData(1);
        const auto command = commandFactory->createHalvernTransactionCommand(0, selector, length, noData);
        if (!executeCommand(*command, status)) return;
        if (const UINT32 code = command->getErrorCode())
            handleHalvernTransactionError(code, status);
        else
            command->getResponseData(reply);
    });
}

EventStatus Tavo_Operations::readTorvelFRU_OverHalvern(ByteVector& data) {
    ByteVector reply;
    const EventStatus status =
        readTorvel("virtual EventStatus Tavo::Tavo_Operations::readTorvelFRU_OverHalvern(ByteVector&)",
                   TORVEL_FRU, 0x102, reply);
    if (!reply.empty()) data.assign(reply.begin() + PREFIX_SIZE, reply.end());
    return status;
}

EventStatus Tavo_Operations::readTorvelRegisterOverHalvern(ByteVector& data) {
    ByteVector reply;
    const EventStatus status =
        readTorvel("virtual EventStatus Tavo::Tavo_Operations::readTorvelRegisterOverHalvern(ByteVector&)",
                   TORVEL_REGISTERS, 0x202, reply);
    if (!reply.empty()) data.assign(reply.begin() + PREFIX_SIZE, reply.end());
    return status;
}

EventStatus Tavo_Operations::readTorvelRegisterOverHalvern(const UINT16& registerOffset, UINT16& value) {
    ByteVector reply;
    const EventStatus status = readTorvel(
        "virtual EventStatus Tavo::Tavo_Operations::readTorvelRegisterOverHalvern(const UINT16&, UINT16&)",
        TORVEL_REGISTERS, 0x202, reply);
    const UINT16 offset = static_cast<UINT16>(registerOffset + PREFIX_SIZE);
    value = offset + 1u < reply.size() ? static_cast<UINT16>(reply[offset] | reply[offset + 1] << 8) : 0;
    return status;
}

}  // namespace Tavo
