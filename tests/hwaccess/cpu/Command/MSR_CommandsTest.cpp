#include <gtest/gtest.h>

#include "events/Errors.h"
#include "hwaccess/cpu/Command/MSR/MSR_CommandFactory.h"
#include "support/FakeIO_Connection.h"
#include "support/FakeThreadOperations.h"
#include "support/MessageOf.h"

namespace cpu::MSR {
namespace {

class MSR_CommandsTest : public testing::Test {
protected:
    MSR_CommandsTest()
        : registers(io.device("/dev/cpu/12/msr")), transport(MSR_TransportFactory(io, threads).create(12)) {}

    FakeThreadOperations threads;
    FakeIO_ConnectionOperations io;
    FakeIO_Connection& registers;
    boost::shared_ptr<MSR_Transport> transport;
    MSR_CommandFactory factory;
};

TEST_F(MSR_CommandsTest, DecodesItsFieldsAndNothingBesideThem) {
    // Every field has a neighbour that must not leak: each value is given once alone and once inverted.
    const auto read = [&](const auto& command, UINT64 number, UINT64 value) {
        registers.setRegister(number, value);
        command->execute(*transport);
    };
    const auto voltage = factory.createIntelPerformanceStatusCommand__Read();
    read(voltage, 0x198, 0xFFFF2CCCFFFFFFFF);
    EXPECT_EQ(voltage->getPStateVoltage(), 1.39990234375f);

    const auto target = factory.createIntelTemperatureTargetCommand();
    read(target, 0x1A2, 0xFFFFFFFFFF64FFFF);
    EXPECT_EQ(target->getTemperatureTarget(), 100);

    const auto turbo = factory.createIA32MiscEnableStatusCommand__Read();
    read(turbo, 0x1A0, ~(1ULL << 38));
    EXPECT_FALSE(turbo->isTurboBoostDisabled());
    read(turbo, 0x1A0, 1ULL << 38);
    EXPECT_TRUE(turbo->isTurboBoostDisabled());

    const auto core = factory.createIntelThermalStatusCommand__Read();
    const auto package = factory.createIntelPackageThermalStatusCommand__Read();
    struct ThermalCase {
        UINT64 value;
        bool heat, prochot, critical, valid;
        int readout;
    };
    for (const ThermalCase& row : {ThermalCase{1 << 1, true, false, false, false, 0},
                                   {1 << 3, false, true, false, false, 0},
                                   {1 << 4, false, false, true, false, 0},
                                   {1u << 31, false, false, false, true, 0},
                                   {0xFFFFFFFF7F80FFE5, false, false, false, false, 0},
                                   {0x7F0000, false, false, false, false, 127}}) {
        SCOPED_TRACE(row.value);
        read(core, 0x19C, row.value);
        read(package, 0x1B1, row.value);
        EXPECT_EQ(core->isThermalStatusLogSet(), row.heat);
        EXPECT_EQ(package->isPackageThermalStatusLogSet(), row.heat);
        EXPECT_EQ(core->isPROCHOT_OrFORCEPR_LogSet(), row.prochot);
        EXPECT_EQ(package->isPackage_PROCHOT_OrFORCEPR_LogSet(), row.prochot);
        EXPECT_EQ(core->isCriticalTemperatureStatusActive(), row.critical);
        EXPECT_EQ(package->isPackageCriticalTemperatureStatusActive(), row.critical);
        EXPECT_EQ(core->isDigitalReadoutReadingValid(), row.valid);
        EXPECT_EQ(core->getDigitalReadout(), row.readout);
        EXPECT_EQ(package->getPackageDigitalReadout(), row.readout);
    }

    const auto limits = factory.createAMD_PowerStateCurrentLimitCommand();
    read(limits, 0xC0010061, 0xFFFFFFFFFFFFFFCA);
    EXPECT_EQ(limits->getCurrentPowerStateLimit(), 2);
    EXPECT_EQ(limits->getPowerStateMaximumValue(), 4);
    const auto state = factory.createAMD_PowerStateStatusCommand();
    read(state, 0xC0010063, 0xFFFFFFFFFFFFFFFD);
    EXPECT_EQ(state->getCurrentPowerState(), 5);
}

TEST_F(MSR_CommandsTest, WritesWholeRegisters) {
    std::vector<UINT64> written;
    for (const UINT64 number : {0x19AULL, 0x19CULL, 0x1B1ULL, 0xC0010062ULL})
        registers.setRegister(number, ~0ULL, [&written, number](UINT64, UINT64 value) {
            written.push_back(number);
            written.push_back(value);
            return ~0ULL;
        });
    factory.createIntelClockModulationCommand__Set(Intel::DUTY_CYCLE_4_8)->execute(*transport);
    factory.createIntelClockModulationCommand__Set(Intel::CLOCK_MODULATION_OFF)->execute(*transport);
    factory.createIntelThermalStatusCommand__Clear()->execute(*transport);
    factory.createIntelPackageThermalStatusCommand__Clear()->execute(*transport);
    factory.createAMD_PowerStateControlCommand(7)->execute(*transport);
    EXPECT_THROW(factory.createAMD_PowerStateControlCommand(8), err::SoftwareInvalidArgument);
    EXPECT_EQ(written, (std::vector<UINT64>{0x19A, 0x18, 0x19A, 0, 0x19C, 0, 0x1B1, 0, 0xC0010062, 7}));
}

TEST_F(MSR_CommandsTest, NoFileStaysOpenBetweenTransfers) {
    registers.setRegister(0x19A, 0x18, [&](UINT64, UINT64 written) {
        EXPECT_TRUE(io.isOpen("/dev/cpu/12/msr"));
        return written;
    });
    EXPECT_FALSE(io.isOpen("/dev/cpu/12/msr"));
    factory.createIntelClockModulationCommand__Read()->execute(*transport);
    factory.createIntelClockModulationCommand__Set(Intel::CLOCK_MODULATION_OFF)->execute(*transport);
    EXPECT_FALSE(io.isOpen("/dev/cpu/12/msr"));
    EXPECT_THROW(MSR_TransportFactory(io, threads).create(13), err::DeviceOrDriverFileDoesNotExistError);
}

TEST_F(MSR_CommandsTest, ACutOrFailedTransferIsNoValue) {
    const auto command = factory.createIntelClockModulationCommand__Read();
    EXPECT_THROW(command->execute(*transport), std::runtime_error);  // no such register
    registers.setRegister(0x19A, 0x18);
    registers.setTransferLimit(4);
    EXPECT_EQ(messageOf<std::runtime_error>([&] { command->execute(*transport); }),
              "Register 0x19A of /dev/cpu/12/msr: 4 of 8 bytes read");
    EXPECT_THROW(command->isClockModulationEnabled(), err::SoftwareAssertionError);
    const auto write = factory.createIntelClockModulationCommand__Set(Intel::CLOCK_MODULATION_OFF);
    EXPECT_THROW(write->execute(*transport), std::runtime_error);

    registers.setTransferLimit(8);
    registers.setRegister(0x19A, 0x18);
    command->execute(*transport);
    registers.setRegister(0x19A, 0);
    registers.setTransferLimit(4);
    EXPECT_THROW(command->execute(*transport), std::runtime_error);
    EXPECT_TRUE(command->isClockModulationEnabled());  // the earlier image stays whole
    EXPECT_EQ(command->getClockModulationDutyCycle(), Intel::DUTY_CYCLE_4_8);
}

/// Linux takes the file away with the processor that it switches off, and people would look for the driver.
TEST_F(MSR_CommandsTest, AFailedTransferIsTheProcessorsWhenThatIsGone) {
    threads.refused = {12};
    EXPECT_THROW(factory.createIntelClockModulationCommand__Read()->execute(*transport),
                 err::SoftwareInvalidArgument);
}

}  // namespace
}  // namespace cpu::MSR
