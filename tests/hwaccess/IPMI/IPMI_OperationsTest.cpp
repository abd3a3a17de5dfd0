/*
 * Checks how a factory finds a controller on a fake machine and what the operations it creates
 * tell about that controller. A test adds a device, creates the operations and compares out
 * parameters and returned events. The reference from addDevice stays usable, so answers can be
 * changed after creation.
 */
#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/IPMI_OperationsFactory.h"
#include "support/FakeIPMI_Machine.h"

namespace IPMI {
namespace {

class IPMI_OperationsTest : public testing::Test {
protected:
    FakeIPMI_Machine machine;
    IPMI_OperationsFactory factory{machine.transportFactory, machine.commandFactory,
                                   boost::make_shared<EV_DataInterpreterFactory>()};
};

TEST_F(IPMI_OperationsTest, EachSearchInVainIsCounted) {
    EXPECT_FALSE(factory.create());
    EXPECT_FALSE(factory.create());
    EXPECT_EQ(factory.getEventStatus().getAllEvents(), std::vector<Event>(2, Evt::ipmiNotFound));

    machine.addDevice();
    EXPECT_TRUE(factory.create());
    // The two events of the vain searches stay: a search that succeeds neither adds one nor clears
    // them.
    EXPECT_EQ(factory.getEventStatus().getEventCount(), 2u);
}

TEST_F(IPMI_OperationsTest, TellsTheVariantByTheProduct) {
    for (const UINT16 productID : {0x2101, 0x2102}) {
        machine.addDevice("/dev/ipmi0", productID);
        // Starts as the opposite of what is expected, so a call that leaves it alone is noticed:
        // for 0x2101 it goes in false and must come out true.
        bool isSTavo = productID != 0x2101;
        EXPECT_EQ(factory.create()->isSTavo(isSTavo).getEventCount(), 0u);
        EXPECT_EQ(isSTavo, productID == 0x2101);
    }
}

TEST_F(IPMI_OperationsTest, TellsTheControllersIdentity) {
    // After completion code 0, numbers come low byte first: 0x34, 0x02, 0 is manufacturer 0x234
    // and 0x01, 0x21 is product 0x2101. The last four bytes are the auxiliary revision.
    machine.addDevice().answer(0x06, 0x01, 0,
                               {0, 0x11, 0, 0x05, 0x42, 0x02, 0, 0x34, 0x02, 0, 0x01, 0x21, 1, 2, 3, 4});
    const auto operations = factory.create();
    UINT8 deviceID = 0, major = 0, minor = 0, version = 0;
    ByteVector auxiliary;
    UINT16 productID = 0;
    UINT32 manufacturerID = 0;
    EventStatus status = operations->getIPMI_DeviceID(deviceID);
    status.append(operations->getIPMI_FirmwareRevision(major, minor, auxiliary));
    status.append(operations->getIPMI_Version(version));
    status.append(operations->getIPMI_ProductAndManufacturerID(productID, manufacturerID));
    EXPECT_EQ(status.getEventCount(), 0u);
    EXPECT_EQ(deviceID, 0x11);
    EXPECT_EQ(major, 5);
    EXPECT_EQ(minor, 0x42);
    EXPECT_EQ(auxiliary, (ByteVector{1, 2, 3, 4}));
    EXPECT_EQ(version, 0x02);
    EXPECT_EQ(productID, 0x2101);
    EXPECT_EQ(manufacturerID, 0x234u);
}

TEST_F(IPMI_OperationsTest, AFailureLeavesTheAnswerAsItWas) {
    FakeIPMI_Device& device = machine.addDevice("/dev/ipmi0", 0x2101);
    const auto operations = factory.create();
    device.answer(0x06, 0x01, 0, {0xC1});
    UINT8 version = 7;
    EXPECT_EQ(
        operations->getIPMI_Version(version).getAllEvents(),
        (std::vector<Event>{Evt::unexpectedErrorWhileReadingTemperature + Msg::ipmiDiagsFault % "0xC1",
                            Evt::internalSoftwareError + Msg::exceptionMessage % "no valid data available"}));
    EXPECT_EQ(version, 7);

    // Unlike the version above, isSTavo is reset by a failure: it goes in true and comes out false
    // when the answer is lost.
    device.delivery = FakeIPMI_Device::LOST;
    bool isSTavo = true;
    EXPECT_TRUE(operations->isSTavo(isSTavo).hasEventWithKeyOf(Evt::operationException));
    EXPECT_FALSE(isSTavo);
}

}  // namespace
}  // namespace IPMI
