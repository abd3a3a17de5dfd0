#include "hwaccess/IPMI/TransportFactory.h"

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "support/FakeIPMI_Machine.h"

namespace IPMI {
namespace {

class TransportFactoryTest : public testing::Test {
protected:
    std::vector<Event> search() {
        found = machine.transportFactory->create();
        return machine.transportFactory->getEventStatus().getAllEvents();
    }

    FakeIPMI_Machine machine;
    TransportPtr found;
};

TEST_F(TransportFactoryTest, FindsTheFirstControllerThatTellsItsIdentity) {
    EXPECT_EQ(machine.transportFactory->getEventStatus().getAllEvents(),
              std::vector<Event>{Evt::ipmiNotFound});
    machine.connections->device("/dev/ipmi0");  // fails whatever is asked
    machine.addDevice("/dev/ipmi1").answer(0x06, 0x01, 0, {0xC1});
    machine.addDevice("/dev/ipmi2").answer(0x06, 0x01, 0, ByteVector(11));  // ends within the product
    FakeIPMI_Device& good = machine.addDevice("/dev/ipmi3");
    good.answer(0x06, 0x01, 0, ByteVector(12));
    FakeIPMI_Device& unused = machine.addDevice("/dev/ipmi4");
    EXPECT_EQ(search(), std::vector<Event>());
    ASSERT_TRUE(found);
    EXPECT_EQ(good.requests.size(), 1u);
    EXPECT_TRUE(unused.requests.empty());

    // Other controllers are reached through the same device.
    const TransportPtr satellite = machine.transportFactory->createIPMB(0x2C, 0, 0);
    good.answer(0x06, 0x01, 0, ByteVector(16), 0x2C);
    EXPECT_EQ(machine.commandFactory->createGetDeviceID_Command(satellite)->execute().getEventCount(), 0u);
    EXPECT_EQ(good.requests.back().controller, 0x2C);
}

TEST_F(TransportFactoryTest, TellsWhichDeviceItTriedLast) {
    EXPECT_EQ(search(), std::vector<Event>{Evt::ipmiNotFound + Msg::ipmiDevicePath % "NONE"});
    EXPECT_FALSE(found);
    EXPECT_THROW(machine.transportFactory->createIPMB(0x2C, 0, 0), std::exception);

    machine.addDevice("/dev/ipmi10");  // not one of the driver's
    machine.addDevice("/dev/ipmi0").delivery = FakeIPMI_Device::LOST;
    machine.addDevice("/dev/ipmi1").damage = [](auto& answer) { ++answer.messageID; };
    EXPECT_EQ(search(), std::vector<Event>{Evt::ipmiNotFound + Msg::ipmiDevicePath % "/dev/ipmi1"});
    EXPECT_FALSE(found);
}

}  // namespace
}  // namespace IPMI
