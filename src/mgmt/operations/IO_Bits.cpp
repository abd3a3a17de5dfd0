#include "events/Evt.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

void logResult(const char* signature, UINT8 value) {
    dbg::info(0) << signature << " Result: " << value << std::endl;
}

/// Refused accesses carry no failure event: the reply's status tells.
EventStatus readByte(const char* signature, CommandFactory& commandFactory, UINT32 operation, UINT32 index,
                     UINT8& value, RunningLine runningLine, bool* wasRead = nullptr) {
    return guardOperation(signature, [&](EventStatus& status) {
        const auto command = commandFactory.createIOBitsAccessCommand(operation, index, 0);
        if (runningLine == LOGS_RUNNING) logRunning(signature);
        if (!executeCommand(*command, status) || command->getStatus() != 0) return;
        value = command->getIOBitsValue();
        if (wasRead) *wasRead = true;
        logResult(signature, value);
    });
}

/// Whether the byte was written. A refusal is a failure.
bool writeByte(CommandFactory& commandFactory, UINT32 operation, UINT32 index, UINT8 value,
               const char* runningSignature, EventStatus& status) {
    const auto command = commandFactory.createIOBitsAccessCommand(operation, index, value);
    if (runningSignature) logRunning(runningSignature);
    if (!executeCommand(*command, status)) return false;
    if (command->getStatus() == 0) return true;
    status.append(Evt::smifErrorWithRequestedOperation);
    return false;
}

}  // namespace

EventStatus Tavo_Operations::readMEMID_ByteAt(UINT32 index, UINT8& value) {
    return readByte("virtual EventStatus Tavo::Tavo_Operations::readMEMID_ByteAt(UINT32, UINT8&)",
                    *commandFactory, SMIF::IOBITSACCESS_READ_MEMID_COMMAND, index, value, LOGS_RUNNING);
}

EventStatus Tavo_Operations::readGPI_ByteAt(UINT32 index, UINT8& value) {
    return readByte("virtual EventStatus Tavo::Tavo_Operations::readGPI_ByteAt(UINT32, UINT8&)",
                    *commandFactory, SMIF::IOBITSACCESS_READ_GPI_COMMAND, index & 0x0F, value, LOGS_NOTHING);
}

EventStatus Tavo_Operations::readGPO_ByteAt(UINT32 index, UINT8& value) {
    bool unused;
    return readOutputs(index, value, unused);
}

EventStatus Tavo_Operations::readOutputs(UINT32 index, UINT8& value, bool& wasRead) {
    wasRead = false;
    return readByte("virtual EventStatus Tavo::Tavo_Operations::readGPO_ByteAt(UINT32, UINT8&)",
                    *commandFactory, SMIF::IOBITSACCESS_READ_GPO_COMMAND, index & 0x0F, value, LOGS_RUNNING,
                    &wasRead);
}

EventStatus Tavo_Operations::writeGPO_ByteAt(UINT32 index, UINT8 value) {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::Tavo_Operations::writeGPO_ByteAt(UINT32, UINT8)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        if (writeByte(*commandFactory, SMIF::IOBITSACCESS_WRITE_GPO_COMMAND, index & 0x0F, value, SIGNATURE,
                      status))
            logResult(SIGNATURE, value);
    });
}

EventStatus Tavo_Operations::readRegisterByteAt(UINT32 operation, UINT32 index, UINT8& value) {
    value = 0;
    return readByte("virtual EventStatus Tavo::Tavo_Operations::readRegisterByteAt(UINT32, UINT32, UINT8&)",
                    *commandFactory, operation, index, value, LOGS_NOTHING);
}

EventStatus Tavo_Operations::writeRegisterByteAt(UINT32 operation, UINT32 index, UINT8 value) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::writeRegisterByteAt(UINT32, UINT32, UINT8)",
        [&](EventStatus& status) {
            writeByte(*commandFactory, operation, index & 0xFF, value, nullptr, status);
        });
}

}  // namespace Tavo
