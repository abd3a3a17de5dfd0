/*
 * Reads and writes fan controller registers through the management processor's pass-through
 * service, and sees to it that monitoring is in the right state for each. A read makes sure that
 * monitoring runs; a write stops it, writes, and starts it again, even if it was stopped
 * beforehand. State changes are themselves register accesses: a command is written to one register
 * and the other is polled until the status bit appears. These inner accesses go straight to
 * Implementation, as the public methods would start the state handling anew.
 */
#include "mgmt/SMIF/FanControllerRegistersHelper.h"

#include <algorithm>

#include "events/Errors.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/OnScopeExit.h"
#include "foundation/Utility.h"
#include "mgmt/SMIF/FanRegisterAccess.h"

namespace Tavo::SMIF {

namespace {

enum PassThroughCommand : UINT8 { READ_REGISTERS = 0x40, WRITE_REGISTERS = 0x42 };

constexpr UINT32 COMMAND_REGISTER = 1;
constexpr UINT32 STATUS_REGISTER = 2;
constexpr UINT8 TAVO_MONITORING_START_COMMAND = 1;
constexpr UINT8 TAVO_MONITORING_STOP_COMMAND = 2;
constexpr UINT8 TAVO_MONITORING_STATUS_RUNNING = 1;
constexpr UINT8 TAVO_MONITORING_STATUS_STOPPED = 2;

// With the pause below, a state change gets 8 * 500 ms = 4 seconds, plus the time of the
// exchanges, before it counts as failed.
constexpr unsigned int MAXIMUM_POLLS = 8;
constexpr unsigned int PAUSE_BEFORE_POLL = 500;
constexpr std::size_t SPARE_BYTES = 5;

#pragma pack(push, 1)
// The fixed part of a request. Data to write follows it in the packet and is counted in
// header.length, but isn't part of this structure.
struct FanGetSetRequestHeader {
    ChannelInterfaceMessageHeader header;
    UINT8 commandByte;
    UINT8 unused[3] = {};
    UINT32 address;
    UINT32 byteCount;
};

struct FanGetSetResponseHeader {
    ChannelInterfaceMessageHeader header;
    UINT32 unused = 0;
    UINT32 byteCount;
};
#pragma pack(pop)
static_assert(sizeof(FanGetSetRequestHeader) == 20);
static_assert(sizeof(FanGetSetResponseHeader) == 16);

// Ties the bit that shows a state to the command that brings it about, so that polling can't look
// for the wrong one.
struct MonitoringState {
    UINT8 statusBit;
    UINT8 command;
};
constexpr MonitoringState RUNNING = {TAVO_MONITORING_STATUS_RUNNING, TAVO_MONITORING_START_COMMAND};
constexpr MonitoringState STOPPED = {TAVO_MONITORING_STATUS_STOPPED, TAVO_MONITORING_STOP_COMMAND};

// Compares the whole value, while isMonitoring tests a single bit. A status of 3 is therefore
// logged as unknown, although both bits are set.
std::string describe(UINT8 value, const char* one, const char* two) {
    const char* const name = value == 1 ? one : value == 2 ? two : "unknown";
    return name + (" (" + Utility::hexify(value, true) + ")");
}

std::string describeStatus(UINT8 status) {
    return describe(status, "TAVO_MONITORING_STATUS_RUNNING", "TAVO_MONITORING_STATUS_STOPPED");
}

std::string describeCommand(UINT8 command) {
    return describe(command, "TAVO_MONITORING_START_COMMAND", "TAVO_MONITORING_STOP_COMMAND");
}

}  // namespace

class FanControllerRegistersHelper::Implementation {
public:
    Implementation(ChannelInterfaceMessenger& messenger, const TimeOperations& timeOperations)
        : messenger(messenger), timeOperations(timeOperations) {}

    void readFanRegisters(UINT32 address, ByteBuffer& out) {
        accessFanRegisters(READ_REGISTERS, address, nothing, out);
    }
    void writeFanRegisters(UINT32 address, const ByteBuffer& in) {
        accessFanRegisters(WRITE_REGISTERS, address, in, nothing);
    }

    // The states have separate bits, so "not running" doesn't mean "stopped". A status of 0, which
    // is also how a refused read looks, is neither.
    bool isMonitoring(const MonitoringState& state) { return getStatusByte() & state.statusBit; }

    void setMonitoringState(const MonitoringState& state) {
        if (!isMonitoring(state)) changeMonitoringState(state);
    }

    /// Sends the command whatever the status is.
    void changeMonitoringState(const MonitoringState& state) {
        // Sent once; the loop only waits. The first look at the status comes after a pause, so
        // even a quick change takes half a second.
        setCommandByte(state.command);
        for (unsigned int poll = 0; poll < MAXIMUM_POLLS; ++poll) {
            timeOperations.sleepMilliseconds(PAUSE_BEFORE_POLL);
            if (isMonitoring(state)) return;
        }
        throw err::HardwareAccessError(
            "FanControllerRegistersHelper::setMonitoringState",
            "unable to set TAVO monitoring to: " + describeStatus(state.statusBit));
    }

private:
    void accessFanRegisters(PassThroughCommand command, UINT32 address, const ByteBuffer& in,
                            ByteBuffer& out) {
        // One of the two buffers is empty, so the maximum is the size of the other. Writing one
        // byte gives length 20 + 1 = 21 and byteCount 1; reading one byte gives length 20 and
        // byteCount 1.
        FanGetSetRequestHeader request = {
            .header = {.length = static_cast<UINT16>(sizeof request + in.size()),
                       .command = command,
                       .service = SPECIAL_FANCLUB_PASSTHRU},
            .commandByte = command,
            .address = address,
            .byteCount = static_cast<UINT32>(std::max(in.size(), out.size()))};
        // The expected length includes the spare bytes: 16 + 1 + 5 = 22 for a single register.
        // byteCount leaves them out.
        FanGetSetResponseHeader response = {
            .header = {.length = static_cast<UINT16>(sizeof response + out.size() + SPARE_BYTES),
                       .service = SPECIAL_FANCLUB_PASSTHRU},
            .byteCount = static_cast<UINT32>(out.size())};
        exchangeFanRegisters(WrappingByteBuffer(request), in, WrappingByteBuffer(response), out, SPARE_BYTES,
                             [this](ByteBuffer& requestPacket, ByteBuffer& responsePacket) {
                                 messenger.sendReceive(requestPacket, responsePacket, true);
                                 return true;  // a refusal looks like zeros
                             });
    }

    UINT8 getStatusByte() {
        // Wrapped as a buffer below, so the read puts the register's value directly into this
        // variable.
        UINT8 status = 0;
        WrappingByteBuffer byte(status);
        readFanRegisters(STATUS_REGISTER, byte);
        dbg::dump(0) << "FanControllerRegister read status byte: " << describeStatus(status) << std::endl;
        return status;
    }

    void setCommandByte(UINT8 command) {
        dbg::dump(0) << "FanControllerRegister set command byte: " << describeCommand(command) << std::endl;
        writeFanRegisters(COMMAND_REGISTER, WrappingByteBuffer(command));
    }

    ChannelInterfaceMessenger& messenger;
    const TimeOperations& timeOperations;
    OwningByteBuffer nothing{0};
};

FanControllerRegistersHelper::FanControllerRegistersHelper(ChannelInterfaceMessenger& messenger,
                                                           const TimeOperations& timeOperations)
    : implementation(new Implementation(messenger, timeOperations)) {}

FanControllerRegistersHelper::~FanControllerRegistersHelper() {}

void FanControllerRegistersHelper::readFanRegisters(UINT32 address, ByteBuffer& out) {
    // Throws if monitoring can't be started, and then nothing is read.
    implementation->setMonitoringState(RUNNING);
    implementation->readFanRegisters(address, out);
}

void FanControllerRegistersHelper::writeFanRegisters(UINT32 address, const ByteBuffer& in) {
    // Asked before the restart is set up: if this first access throws, monitoring hasn't been
    // touched and there is nothing to restore.
    const bool isStopped = implementation->isMonitoring(STOPPED);
    bool isRunning = false;
    // Runs however the function is left. After a complete write isRunning is true and the loop
    // does nothing; after an exception it makes up to two attempts to start monitoring.
    const OnScopeExit restart([&] {
        // Without a look at the status: a stop that wasn't confirmed may still take effect.
        for (unsigned int tries = 0; tries < 2 && !isRunning; ++tries) {
            // Not passed on: on this path an exception is already on its way to the caller, and it
            // tells of the first failure.
            EventStatus unread;
            guardOperation(
                "virtual void Tavo::SMIF::FanControllerRegistersHelper::writeFanRegisters(UINT32, const "
                "ByteBuffer&)",
                unread, [&] {
                    implementation->changeMonitoringState(RUNNING);
                    isRunning = true;
                });
        }
    });
    // From here on an exception leads to the restart above, also when the stop itself timed out.
    if (!isStopped) implementation->changeMonitoringState(STOPPED);
    implementation->writeFanRegisters(address, in);
    // On the normal way out a failed start is thrown to the caller. isRunning is still false then,
    // so the scope exit tries again.
    implementation->setMonitoringState(RUNNING);
    isRunning = true;
}

}  // namespace Tavo::SMIF
