/*
 * Runs the AMD operations against fake MSRs, fake PCI configuration registers and a fake clock, so
 * that the expected results follow from raw register values. A test plants registers in the
 * fixture, calls the operations object and compares the output argument, the returned events and,
 * for power states, the clock. Temperatures come from the node's configuration space, power states
 * from the MSRs. When there is no usable reading, the output argument has to keep the value it had
 * before the call.
 */
#include "hwaccess/cpu/DeviceOperations/AMD_DeviceOperations.h"

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "support/FakeIO_Connection.h"
#include "support/FakeThreadOperations.h"
#include "support/FakeTimeOperations.h"

namespace cpu {
namespace {

constexpr UINT64 LIMITS = 0xC0010061;
constexpr UINT64 CONTROL = 0xC0010062;
constexpr UINT64 STATUS = 0xC0010063;

class AMD_DeviceOperationsTest : public testing::Test {
protected:
    AMD_DeviceOperationsTest()
        : registers(io.device("/dev/cpu/0/msr")),
          node(io.device("/sys/bus/pci/devices/0000:00:18.3/config")),
          operations(MSR::MSR_TransportFactory(io, threads).create(0), msrCommands,
                     ConfigSpace::ConfigSpaceTransportFactory(io).create(
                         PCI::PCI_Header(0, 0x18, 3, 0x1022, 0, 0, 0, 0, 0, 0, 0, 0)),
                     nodeCommands, time) {
        // Plays the hardware's part in a switch: what is written to CONTROL appears in STATUS, so
        // a requested state can be read back as the current one.
        registers.setRegister(CONTROL, 0, [this](UINT64, UINT64 written) {
            registers.setRegister(STATUS, written);
            return written;
        });
    }

    // Members are initialised in this order, whatever the constructor's list says. The two
    // references and operations are made from io and threads, so those must stay above them, and
    // operations must stay last.
    FakeThreadOperations threads;
    FakeIO_ConnectionOperations io;
    FakeIO_Connection& registers;
    FakeIO_Connection& node;
    FakeTimeOperations time;
    MSR::MSR_CommandFactory msrCommands;
    ConfigSpace::ConfigSpaceCommandFactory nodeCommands;
    AMD_DeviceOperations operations;
};

TEST_F(AMD_DeviceOperationsTest, TemperaturesComeFromTheNode) {
    // The temperature lies in the bits from 21 up, in eighths of a degree: 368 / 8 = 46.
    node.setRegister(0xA4, 368u << 21);
    // The 0x1C from bit 16 up counts half degrees above 52: 28 / 2 + 52 = 66. Bit 5 is the heat
    // log, which the handler drops from whatever is written.
    node.setRegister(0x64, 0x1C0020, [](UINT64, UINT64 written) { return written & ~0x20ULL; });
    UINT16 current = 0, maximum = 0;
    bool exceeded = false;
    EXPECT_EQ(operations.getCurrentTemperature(current).getEventCount(), 0u);
    EXPECT_EQ(operations.getMaximumOperatingTemperature(maximum).getEventCount(), 0u);
    EXPECT_EQ(operations.wasHeatThresholdExceeded(exceeded).getEventCount(), 0u);
    EXPECT_TRUE(current == 46 && maximum == 66 && exceeded);
    EXPECT_EQ(operations.resetHeatThresholdStatus().getEventCount(), 0u);
    operations.wasHeatThresholdExceeded(exceeded);
    EXPECT_FALSE(exceeded);

    node.setRegister(0x64, 0x1C0020, FakeIO_Connection::locked);
    EXPECT_TRUE(operations.resetHeatThresholdStatus().hasEventWithKeyOf(Evt::thermalLogNotCleared));

    // A register that is 0 as a whole is no reading, so the earlier 46 stays. With 1 the
    // temperature bits are still 0, but now 0 degrees is a valid result.
    node.setRegister(0xA4, 0);
    EXPECT_EQ(operations.getCurrentTemperature(current).getAllEvents(),
              std::vector<Event>{Evt::driveTemperatureMayBeInvalid});
    EXPECT_EQ(current, 46);
    node.setRegister(0xA4, 1);
    EXPECT_EQ(operations.getCurrentTemperature(current).getEventCount(), 0u);
    EXPECT_EQ(current, 0);

    // Two bytes are too few for a 32-bit register, so the read itself fails.
    node.setTransferLimit(2);
    current = 46;
    EXPECT_TRUE(operations.getCurrentTemperature(current).hasFailureEvents());
    EXPECT_EQ(current, 46);
}

TEST_F(AMD_DeviceOperationsTest, WithoutThermalControlNothingIsRecordedAndNoLimitKnown) {
    node.setRegister(0x64, 0);
    UINT16 maximum = 7;
    bool exceeded = true;
    EXPECT_EQ(operations.resetHeatThresholdStatus().getEventCount(), 0u);
    EXPECT_EQ(operations.wasHeatThresholdExceeded(exceeded).getAllEvents(),
              std::vector<Event>{Evt::heatNotRecorded});
    EXPECT_EQ(operations.getMaximumOperatingTemperature(maximum).getEventCount(), 0u);
    EXPECT_TRUE(exceeded && maximum == 7);
}

TEST_F(AMD_DeviceOperationsTest, SwitchesPowerStatesWithinTheLimits) {
    // The low four bits give the fastest state, 1, and the next four the slowest, 4.
    registers.setRegister(LIMITS, 4 << 4 | 1);
    UINT8 state = 0;
    operations.setLowestPerformancePowerState();
    operations.getPowerState(state);
    EXPECT_EQ(state, 4);
    operations.setHighestPerformancePowerState();
    operations.getPowerState(state);
    EXPECT_EQ(state, 1);
    EXPECT_EQ(time.getMilliseconds(), 500);

    // A refused state must neither reach CONTROL nor cost time, so the clock stays at the 500 ms
    // of the two switches above.
    EXPECT_TRUE(operations.setPowerState(8).hasFailureEvents());
    EXPECT_EQ(registers.getRegister(CONTROL), 1u);
    EXPECT_EQ(time.getMilliseconds(), 500);
}

TEST_F(AMD_DeviceOperationsTest, SwitchingNeedsTwoPowerStates) {
    const auto check = [&](UINT8 fastest, UINT8 slowest, bool expected) {
        registers.setRegister(LIMITS, slowest << 4 | fastest);
        // Starts as the opposite of the expected value, so a flag that is never written fails the
        // test.
        bool enabled = !expected;
        const EventStatus status = operations.isPowerStateSwitchingEnabled(enabled);
        EXPECT_EQ(enabled, expected);
        return status.getAllEvents();
    };
    EXPECT_TRUE(check(0, 4, true).empty());
    EXPECT_TRUE(check(2, 2, false).empty());
    EXPECT_EQ(check(5, 3, false),
              std::vector<Event>{Evt::invalidP_StateLimits + Msg::pstateLimitValues % UINT8(5) % UINT8(3)});
}

}  // namespace
}  // namespace cpu
