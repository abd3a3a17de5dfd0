#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "hwaccess/cpu/Command/ConfigSpace/AMD_ConfigSpaceTransportFactory.h"
#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceCommandFactory.h"
#include "support/FakeIO_Connection.h"
#include "support/FakePCI_Operations.h"
#include "support/ScriptedCPUID.h"

namespace cpu::ConfigSpace {
namespace {

PCI::PCI_Header makeFunction(UINT8 device, UINT8 function, UINT16 vendor = 0x1022, UINT16 domain = 0) {
    return PCI::PCI_Header(0, device, function, vendor, 0, 0, 0, 0, 0, 0, 0, domain);
}

class ConfigSpaceCommandsTest : public testing::Test {
protected:
    ConfigSpaceCommandsTest()
        : registers(io.device("/sys/bus/pci/devices/0000:00:1a.3/config")),
          transports(io),
          nodes(transports, pci, cpuid) {
        pci.headers = {makeFunction(0x1A, 0), makeFunction(0x1A, 3), makeFunction(0x18, 3),
                       makeFunction(0x18, 3, 0x1022, 1), makeFunction(0x19, 3, 0x8086)};
    }
    boost::shared_ptr<ConfigSpaceTransport> open() { return nodes.create10H_MiscellaneousControl(2); }

    FakeIO_ConnectionOperations io;
    FakeIO_Connection& registers;
    FakePCI_Operations pci;
    ScriptedCPUID cpuid;
    ConfigSpaceTransportFactory transports;
    AMD::AMD_ConfigSpaceTransportFactory nodes;
    ConfigSpaceCommandFactory factory;
};

TEST_F(ConfigSpaceCommandsTest, FindsTheFunctionOfAPackage) {
    io.device("/sys/bus/pci/devices/0000:00:1a.0/config").setRegister(0x84, 0x20);
    const auto links = factory.createAMD_HyperTransportLinkControlCommand();
    links->execute(*nodes.create10H_HyperTransportConfiguration(2));
    EXPECT_EQ(links->getLinkOffset(), 0x80);

    const auto getReason = [&](UINT32 package) {
        try {
            nodes.create10H_MiscellaneousControl(package);
        } catch (const err::Exception& error) {
            return error.getReason();
        }
        return std::string("opened");
    };
    EXPECT_EQ(getReason(2), "opened");
    EXPECT_EQ(getReason(0), "more than one PCI_Header found with bus 0, device 24, and function 3");
    EXPECT_EQ(getReason(1), "PCI_Header could not be found with bus 0, device 25, and function 3");
    EXPECT_EQ(getReason(8), "value out of range");

    cpuid.answer(0x80000001, {.ebx = 0x30000410});  // two nodes in a package
    EXPECT_EQ(getReason(1), "opened");
    EXPECT_EQ(getReason(4), "value out of range");
}

TEST_F(ConfigSpaceCommandsTest, ConvertsTemperaturesToWholeDegrees) {
    const auto transport = open();
    const auto current = factory.createAMD_ReportedTemperatureControlCommand();
    EXPECT_THROW(current->getCurrentTemperature(), err::SoftwareAssertionError);
    for (const auto& [value, degrees] : {std::pair<UINT64, int>{360, 45}, {367, 45}, {368, 46}}) {
        registers.setRegister(0xA4, value << 21 | 0x1FFFFF);
        current->execute(*transport);
        EXPECT_EQ(current->getCurrentTemperature(), degrees);
    }
    const auto limit = factory.createAMD_HardwareThermalControlCommand__Read();
    for (const auto& [code, degrees] : {std::pair<UINT64, int>{0, 52}, {1, 52}, {0x1C, 66}, {127, 115}}) {
        registers.setRegister(0x64, code << 16 | 0xFF80FFDF);
        limit->execute(*transport);
        EXPECT_EQ(limit->getHTC_TemperatureLimit(), degrees);
        EXPECT_FALSE(limit->isHTC_ActiveStatusSet());
    }
    registers.setTransferLimit(2);
    EXPECT_THROW(limit->execute(*transport), std::runtime_error);
}

TEST_F(ConfigSpaceCommandsTest, ClearsTheLatchedStatusAndKeepsTheOtherFields) {
    const auto clear = factory.createAMD_HardwareThermalControlCommand__Clear();
    const auto transport = open();
    std::vector<UINT64> written;
    registers.setRegister(0x64, 0xA51CC3B5, [&](UINT64, UINT64 value) {
        written.push_back(value);
        return value & ~(1ULL << 5);  // writing 1 clears it
    });
    clear->execute(*transport);
    clear->execute(*transport);
    EXPECT_EQ(written, std::vector<UINT64>{0xA51CC3B5});
}

TEST_F(ConfigSpaceCommandsTest, ReadsTheFirstInitialisedLink) {
    const auto control = factory.createAMD_HyperTransportLinkControlCommand();
    const auto frequency = factory.createAMD_HyperTransportLinkFrequencyCommand();
    const auto transport = open();
    for (const UINT64 base : {0x80, 0xA0, 0xC0, 0xE0}) registers.setRegister(base + 4, 0);
    registers.setRegister(0xC4, 0x71000020);  // out: no link, in: 16 bits
    registers.setRegister(0xC8, 0xFFFFF1FF);
    registers.setRegister(0xDC, 1);
    control->execute(*transport);
    EXPECT_EQ(control->getLinkOffset(), 0xC0);
    EXPECT_FALSE(control->getOutgoingLinkWidth().valid());
    EXPECT_EQ(Utility::stringify(control->getIncomingLinkWidth()), "16");
    frequency->execute(*transport);
    EXPECT_EQ(Utility::stringify(frequency->getLinkFrequency()), "2800");
    registers.setRegister(0xDC, 0);
    frequency->execute(*transport);
    EXPECT_FALSE(frequency->getLinkFrequency().valid());

    registers.setRegister(0xC4, 0);
    control->execute(*transport);
    EXPECT_THROW(control->getLinkOffset(), err::SoftwareAssertionError);
    EXPECT_THROW(frequency->execute(*transport), err::SoftwareAssertionError);
    EXPECT_THROW(frequency->getLinkFrequency(), err::SoftwareAssertionError);
}

}  // namespace
}  // namespace cpu::ConfigSpace
