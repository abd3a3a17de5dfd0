/*
 * Checks which product the factory makes from test parameters and how it refuses bad ones. The
 * fixture wires real transport and command factories to fake I/O, PCI, CPUID and threads, and
 * plants a different register value for the Intel and the AMD product. A product is recognised by
 * what it reads or computes, not by its type.
 */
#include "hwaccess/cpu/DeviceOperations/DeviceOperationsFactory.h"

#include <boost/lexical_cast.hpp>

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "support/FakeFileSystem.h"
#include "support/FakeIO_Connection.h"
#include "support/FakePCI_Operations.h"
#include "support/FakeThreadOperations.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedCPUID.h"

namespace cpu {
namespace {

class DeviceOperationsFactoryTest : public testing::Test {
protected:
    DeviceOperationsFactoryTest()
        : msrTransports(io, threads),
          configTransports(io),
          nodeTransports(configTransports, pci, cpuid),
          factory(msrTransports, msrCommands, nodeTransports, nodeCommands, threads, cpuid, time, files) {
        pci.headers = {PCI::PCI_Header(0, 0x19, 3, 0x1022, 0, 0, 0, 0, 0, 0, 0, 0)};
        // Package 1 belongs to PCI device 0x19, function 3, and 360 / 8 gives the 45 degrees
        // expected below.
        io.device("/sys/bus/pci/devices/0000:00:19.3/config").setRegister(0xA4, 360u << 21);
        // Bit 38 set means that turbo mode is disabled. Only the register file of processor 5, the
        // default of create(), has it.
        io.device("/dev/cpu/5/msr").setRegister(0x1A0, 1ULL << 38);
    }
    // Files the values under the group "DeviceOperations", where the factory looks for objectType
    // and packageID.
    DeviceOperationsPtr create(const std::map<std::string, std::string>& values,
                               unsigned long processor = 5) {
        TestParameters parameters;
        for (const auto& [name, value] : values)
            parameters.addParameter("DeviceOperations", name, boost::make_shared<TestParameterValue>(value));
        return factory.create(processor, parameters);
    }

    FakeIO_ConnectionOperations io;
    FakePCI_Operations pci;
    FakeTimeOperations time;
    FakeThreadOperations threads;
    MSR::MSR_TransportFactory msrTransports;
    MSR::MSR_CommandFactory msrCommands;
    ConfigSpace::ConfigSpaceTransportFactory configTransports;
    ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory nodeTransports;
    ConfigSpace::ConfigSpaceCommandFactory nodeCommands;
    ScriptedCPUID cpuid;
    FakeFileSystemOperations files;
    // Made from the members above, so it has to stay below them.
    DeviceOperationsFactory factory;
};

TEST_F(DeviceOperationsFactoryTest, MakesTheProductThatTheParametersName) {
    bool disabled = false;
    create({{"objectType", "GenuineIntel"}})->isTurboModeDisabled(disabled);
    EXPECT_TRUE(disabled);

    UINT16 degrees = 0;
    create({{"objectType", "AuthenticAMD"}, {"packageID", "1"}})->getCurrentTemperature(degrees);
    EXPECT_EQ(degrees, 45);

    UINT64 sum = 0;
    create({{"objectType", "Architecture"}})->performAdditionUINT64(2, 3, sum);
    EXPECT_EQ(sum, 5u);

    // Without a processor number no objectType is needed, whereas the same empty parameters with a
    // processor are refused in the next test.
    EXPECT_EQ(factory.create(TestParameters())->setPowerState(3).getEventCount(), 0u);
}

TEST_F(DeviceOperationsFactoryTest, RefusesWhatItCannotServe) {
    EXPECT_THROW(create({}), std::invalid_argument);
    // The names are case-sensitive, and an unknown one is a different error from a missing one.
    EXPECT_THROW(create({{"objectType", "genuineintel"}}), err::SoftwareAssertionError);
    EXPECT_THROW(create({{"objectType", "AuthenticAMD"}}), std::invalid_argument);
    // Read as an unsigned 32-bit number, -4294967295 would wrap around to 1, a package that exists
    // here. It has to be refused like any text that isn't a number.
    for (const char* number : {"x1", "-4294967295"})
        EXPECT_THROW(create({{"objectType", "AuthenticAMD"}, {"packageID", number}}), boost::bad_lexical_cast)
            << number;
    EXPECT_THROW(create({{"objectType", "AuthenticAMD"}, {"packageID", "8"}}), err::SoftwareInvalidArgument);
}

/// Its register file is gone as well, and would send people to the driver.
TEST_F(DeviceOperationsFactoryTest, AProcessorThatIsGoneIsToldBeforeItsFile) {
    // The objectType is valid, so the exception can only be about the processor.
    threads.refused = {6};
    EXPECT_THROW(create({{"objectType", "GenuineIntel"}}, 6), err::SoftwareInvalidArgument);
}

}  // namespace
}  // namespace cpu
