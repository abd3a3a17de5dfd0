/*
 * Runs the Intel operations against fake MSRs, scripted CPUID answers and fake sysfs files. CPUID
 * leaf 6 decides whether thermal data comes from the core's or the package's status register, and
 * the tests change that answer while one operations object lives, so it has to be asked again on
 * later calls. Heat is also found through the throttle counters of Linux, compared with their
 * values at the last reset. Failed reads must leave the output arguments as they were.
 */
#include "hwaccess/cpu/DeviceOperations/IntelDeviceOperations.h"

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "support/FakeFileSystem.h"
#include "support/FakeIO_Connection.h"
#include "support/FakeThreadOperations.h"
#include "support/ScriptedCPUID.h"

namespace cpu {
namespace {

constexpr UINT64 CORE = 0x19C;
constexpr UINT64 PACKAGE = 0x1B1;
// Marks the core's readout as usable. The package's register is read without it.
constexpr UINT64 VALID = 1u << 31;

class IntelDeviceOperationsTest : public testing::Test {
protected:
    IntelDeviceOperationsTest()
        : registers(io.device("/dev/cpu/0/msr")),
          operations(0, MSR::MSR_TransportFactory(io, threads).create(0), commands, cpuid, files) {
        // The body runs after operations has been built, so building it can't depend on these
        // values. The maximum temperature is the 95 at bit 16 of 0x1A2.
        registers.setRegister(CORE, VALID, FakeIO_Connection::clearLogs);
        registers.setRegister(PACKAGE, 0, FakeIO_Connection::clearLogs);
        registers.setRegister(0x1A2, 95 << 16);
    }
    // Bit 6 of EAX says that the package has thermal registers of its own.
    void setPackageThermal(bool available) { cpuid.answer(6, {.eax = available ? 0x40u : 0u}); }

    FakeThreadOperations threads;
    FakeIO_ConnectionOperations io;
    FakeIO_Connection& registers;
    MSR::MSR_CommandFactory commands;
    ScriptedCPUID cpuid;
    FakeFileSystemOperations files;
    IntelDeviceOperations operations;
};

TEST_F(IntelDeviceOperationsTest, ThermalLogsComeFromThePackageWhereItHasThem) {
    for (const bool package : {false, true}) {
        SCOPED_TRACE(package);
        setPackageThermal(package);
        const UINT64 used = package ? PACKAGE : CORE;
        const UINT64 other = package ? CORE : PACKAGE;
        // Bit 1 logs heat, bit 3 throttling, and bit 4 is the critical status.
        for (const int bit : {1, 3, 4}) {
            registers.setRegister(used, 1 << bit);
            // The other register gets exactly the bits that the used one lacks: for bit 3 the used
            // one holds 0x08 and the other 0x12. Reading the wrong register would turn all three
            // answers round.
            registers.setRegister(other, 0x1A & ~(1 << bit));
            // Each flag starts as the opposite of what is expected, so that a missing write shows.
            bool heat = bit != 1, throttled = bit != 3, critical = bit != 4;
            EXPECT_EQ(operations.wasHeatThresholdExceeded(heat).getEventCount(), 0u);
            EXPECT_EQ(operations.hasProcessorThrottled(throttled).getEventCount(), 0u);
            EXPECT_EQ(operations.getCriticalTempState(critical).getEventCount(), 0u);
            EXPECT_TRUE(heat == (bit == 1) && throttled == (bit == 3) && critical == (bit == 4)) << bit;
        }

        registers.setRegister(used, 0x1A, FakeIO_Connection::clearLogs);
        registers.setRegister(other, 0x1A, FakeIO_Connection::clearLogs);
        // Either kind of reset clears both logs, so one of them per register is enough here. The
        // register that isn't used must keep its 0x1A.
        EXPECT_EQ(
            (package ? operations.resetHeatThresholdStatus() : operations.resetProcessorThrottledStatus())
                .getEventCount(),
            0u);
        EXPECT_EQ(registers.getRegister(used), 0x10u);  // the critical status isn't a log
        EXPECT_EQ(registers.getRegister(other), 0x1Au);
    }
}

TEST_F(IntelDeviceOperationsTest, HeatThatLinuxCountedSinceTheResetCountsToo) {
    // Writes both counters of processor 0 in the text form that Linux gives them.
    const auto count = [&](const char* core, const char* package) {
        const std::string folder = "/sys/devices/system/cpu/cpu0/thermal_throttle/";
        files.write(folder + "core_throttle_count", core);
        files.write(folder + "package_throttle_count", package);
    };
    const auto wasExceeded = [&] {
        bool exceeded = false;
        EXPECT_EQ(operations.wasHeatThresholdExceeded(exceeded).getEventCount(), 0u);
        return exceeded;
    };
    count("3\n", "70\n");
    EXPECT_FALSE(wasExceeded());  // heat of long ago
    // The reset remembers the counters, and a rise in either one is heat. The first round goes
    // from 3 to 4 on the core, the second from 70 to 71 on the package.
    for (const auto& [core, package] : {std::pair("4\n", "70\n"), {"4\n", "71\n"}}) {
        operations.resetHeatThresholdStatus();
        EXPECT_FALSE(wasExceeded());
        count(core, package);
        EXPECT_TRUE(wasExceeded());
    }
    // A counter that can't be read proves nothing, whether it is missing now or was missing at the
    // reset. In the second case 4 and 71 have no earlier value to be compared with.
    operations.resetHeatThresholdStatus();
    count("", "");  // switched off
    EXPECT_FALSE(wasExceeded());
    operations.resetHeatThresholdStatus();
    count("4\n", "71\n");
    EXPECT_FALSE(wasExceeded());
    // Bit 1 of the register is enough by itself, whatever the counters say.
    registers.setRegister(CORE, 2);
    EXPECT_TRUE(wasExceeded());
}

TEST_F(IntelDeviceOperationsTest, OnlyALogThatIsSetNeedsAKernelThatLetsItBeCleared) {
    for (const bool package : {false, true}) {
        SCOPED_TRACE(package);
        setPackageThermal(package);
        const auto reset = [&](UINT64 logs) {
            // The locked handler refuses writes, as a kernel does that doesn't let the MSR be
            // written.
            registers.setRegister(package ? PACKAGE : CORE, logs, FakeIO_Connection::locked);
            EventStatus status = operations.resetHeatThresholdStatus();
            status.append(operations.resetProcessorThrottledStatus());
            return status.getAllEvents();
        };
        const Event refused =
            Evt::thermalLogNotCleared + Msg::exceptionMessage % std::string("Operation not permitted");
        // No log is set, so there must be no event: nothing needs clearing, and a refused write
        // would have been reported.
        EXPECT_EQ(reset(0), std::vector<Event>());
        // Both resets run, yet one event is expected: only the reset whose own log is set may
        // complain.
        EXPECT_EQ(reset(1 << 1), std::vector<Event>{refused});
        EXPECT_EQ(reset(1 << 3), std::vector<Event>{refused});
    }
}

TEST_F(IntelDeviceOperationsTest, TheReadoutCountsDegreesBelowTheMaximum) {
    struct Case {
        const char* name;
        bool package;
        UINT64 thermalStatus;
        UINT32 signature;
        EventStatus status;
        UINT16 degrees;
    };
    // Lies outside the temperatures expected below, so an output that was written can't be
    // mistaken for it.
    constexpr UINT16 UNWRITTEN = 7777;
    // The readout at bit 16 is subtracted from the maximum: 95 - 30 = 65. The critical bit 0x10
    // adds a degree only at a readout of 0, giving 96, while a readout of 1 still gives 94. 95 -
    // 127 is negative and becomes 0, because degrees is unsigned. Signature 0x30669 has a maximum
    // of 120 whatever 0x1A2 says: 120 - 30 = 90.
    const Case cases[] = {
        {"Core", false, VALID | 30 << 16, 0, {}, 65},
        {"InvalidCore", false, 30 << 16, 0, Evt::driveTemperatureMayBeInvalid, UNWRITTEN},
        {"Package", true, 30 << 16, 0, {}, 65},
        {"AtTheMaximum", true, 0, 0, {}, 95},
        {"AboveTheMaximum", true, 0x10, 0, {}, 96},
        {"CoreAboveTheMaximum", false, VALID | 0x10, 0, {}, 96},
        {"CriticalBelowTheMaximum", true, 0x10 | 1 << 16, 0, {}, 94},
        {"BelowZero", true, 127 << 16, 0, {}, 0},
        {"FixedMaximum", true, 30 << 16, 0x30669, {}, 90},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        setPackageThermal(row.package);
        cpuid.answer(1, {.eax = row.signature});
        // The register that shouldn't be used is 0. Without VALID a core reading would be reported
        // as invalid, and a package reading would come out as 95.
        registers.setRegister(CORE, row.package ? 0 : row.thermalStatus);
        registers.setRegister(PACKAGE, row.package ? row.thermalStatus : 0);
        UINT16 degrees = UNWRITTEN;
        EXPECT_EQ(operations.getCurrentTemperature(degrees).getAllEvents(), row.status.getAllEvents());
        EXPECT_EQ(degrees, row.degrees);
    }
}

TEST_F(IntelDeviceOperationsTest, PowerStatesAreDutyCycles) {
    const auto getState = [&] {
        // Isn't a state, so it shows when getPowerState() succeeds without writing one.
        UINT8 state = 99;
        EXPECT_EQ(operations.getPowerState(state).getEventCount(), 0u);
        return state;
    };
    // Bit 4 enables the duty cycle in bits 1 to 3. In 0x0F the duty cycle is 7 but not enabled; in
    // 0x10 it is enabled but 0.
    registers.setRegister(0x19A, 0x0F);
    EXPECT_EQ(getState(), 0);  // not enabled, whatever the duty cycle
    registers.setRegister(0x19A, 0x10);
    EXPECT_EQ(getState(), 99);  // the reserved duty cycle is no state
    // Numbers beyond 7 aren't refused: they end in state 0, at full speed, just like 0 itself.
    for (const int state : {0, 1, 2, 3, 4, 5, 6, 7, 8, 255}) {
        EXPECT_EQ(operations.setPowerState(state).getEventCount(), 0u);
        EXPECT_EQ(getState(), state <= 7 ? state : 0);
        bool enabled = state == 0;
        operations.isPowerStateSwitchingEnabled(enabled);
        EXPECT_EQ(enabled, state >= 1 && state <= 7);
    }
    operations.setLowestPerformancePowerState();
    EXPECT_EQ(getState(), 7);
    operations.setHighestPerformancePowerState();
    EXPECT_EQ(getState(), 0);
}

TEST_F(IntelDeviceOperationsTest, AFailedAccessIsReportedAndLeavesTheOutputAlone) {
    // An MSR is transferred as 8 bytes, so with a limit of 4 its reads and writes fail.
    registers.setTransferLimit(4);
    UINT16 degrees = 1;
    UINT8 state = 1;
    float volts = 1;
    bool flag = true;
    for (const EventStatus& status :
         {operations.getCurrentTemperature(degrees), operations.getMaximumOperatingTemperature(degrees),
          operations.getPowerState(state), operations.setPowerState(1), operations.getPStateVoltage(volts),
          operations.isTurboModeDisabled(flag), operations.wasHeatThresholdExceeded(flag),
          operations.resetHeatThresholdStatus()})
        EXPECT_TRUE(status.hasFailureEvents());
    EXPECT_TRUE(degrees == 1 && state == 1 && volts == 1 && flag);

    registers.setTransferLimit(8);
    setPackageThermal(true);
    // Processor 1 has a package status but no 0x1A2. The readout succeeds and the maximum doesn't,
    // and a temperature may not be made from half of the data.
    io.device("/dev/cpu/1/msr").setRegister(PACKAGE, 0);
    IntelDeviceOperations withoutTarget(1, MSR::MSR_TransportFactory(io, threads).create(1), commands, cpuid,
                                        files);
    EXPECT_TRUE(withoutTarget.getCurrentTemperature(degrees).hasFailureEvents());
    EXPECT_EQ(degrees, 1);
}

}  // namespace
}  // namespace cpu
