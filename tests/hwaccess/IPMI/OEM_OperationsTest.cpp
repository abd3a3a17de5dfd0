/*
 * Checks the operations that use network function 0x36 of the fake controller: reading variables,
 * clearing the event log and setting an LED. The fixture registers a raw answer by command and
 * request length, a test calls the operation, and the outcome is compared as events, out
 * parameters and the bytes of the last request. Answers can be replaced between calls, because a
 * new call asks the device again.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/IPMI_OperationsFactory.h"
#include "support/FakeIPMI_Machine.h"
#include "support/MessageOf.h"

using testing::HasSubstr;

namespace IPMI {
namespace {

typedef std::vector<Event> Events;

Event refusal(const UserMessage& fault, const std::string& completionCode) {
    return Evt::unexpectedErrorWhileReadingTemperature + fault % completionCode;
}

class OEM_OperationsTest : public testing::Test {
protected:
    // Reading a variable and clearing the event log share this command. Their requests differ in
    // length, 10 bytes against 4, and the answers are registered accordingly.
    static constexpr UINT8 NVRAM_ACCESS = 0x02;
    static constexpr UINT8 LED_CONTROL = 0x01;

    void answer(UINT8 command, std::size_t requestLength, const ByteVector& response) {
        device.answer(0x36, command, requestLength, response);
    }
    /// The controller's answer to the question for a variable.
    void setVariable(const ByteVector& value, UINT16 length) {
        // Completion code, echo of the question 0x04, status, length with the low byte first, then
        // the value. The length is a parameter of its own so that a test can announce more bytes
        // than follow.
        ByteVector response = {0, 0x04, 0, UINT8(length), UINT8(length >> 8)};
        response.insert(response.end(), value.begin(), value.end());
        answer(NVRAM_ACCESS, 10, response);
    }
    void setVariable(const ByteVector& value) { setVariable(value, static_cast<UINT16>(value.size())); }

    FakeIPMI_Machine machine;
    FakeIPMI_Device& device = machine.addDevice();
    // Has to be declared after device: the factory searches the machine when it creates, and
    // members are initialised in the order of declaration.
    boost::shared_ptr<IPMI_Operations> operations =
        IPMI_OperationsFactory(machine.transportFactory, machine.commandFactory,
                               boost::make_shared<EV_DataInterpreterFactory>())
            .create();
};

TEST_F(OEM_OperationsTest, TheFirstRecordOfAControllerTellsItsBootOrder) {
    // Records are 8 bytes long, with the bus at offset 5 and device and function packed at offset
    // 6: 0x10 is 2 << 3 | 0 and 0xFF is 31 << 3 | 7. The order is the record's position counted
    // from 1, so 5:2.0 gives 2 from its first match, and the repeat at position 3 doesn't count.
    setVariable({1, 2, 3, 4, 5, 0x06, 0x10, 8,    //
                 5, 2, 0, 0, 0, 0x05, 0x10, 0,    // 5:2.0
                 0, 0, 0, 0, 0, 0x05, 0x10, 0,    // again
                 0, 0, 0, 0, 0, 0x05, 0xFF, 0});  // 5:31.7
    Optional<UINT8> order;
    EXPECT_EQ(operations->getBootOrder(5, 2, 0, order).getEventCount(), 0u);
    ASSERT_TRUE(order.valid());
    EXPECT_EQ(order.get(), 2);
    EXPECT_EQ(device.requests.back().data,
              (ByteVector{0x04, 0x00, 0x01, 'T', 'X', 'H', 'O', 'R', 'D', 0x00}));
    operations->getBootOrder(5, 31, 7, order);
    ASSERT_TRUE(order.valid());
    EXPECT_EQ(order.get(), 4);

    // A list that was read but lacks the controller empties the result, whereas a variable that
    // can't be read keeps the old one.
    EXPECT_EQ(operations->getBootOrder(5, 2, 1, order).getAllEvents(),
              Events{Evt::unableToGetBootOrder + Msg::pciBusDeviceFunction % UINT8(5) % UINT8(2) % UINT8(1)});
    EXPECT_FALSE(order.valid());
}

// Bit 0 decides: 0x03 still means high efficiency, and 0xFE, with the other seven bits set, means
// balanced.
TEST_F(OEM_OperationsTest, TheRedundancyModeIsOneBit) {
    for (const auto& [value, expected] : std::map<UINT8, std::string>{{0x00, "Balanced"},
                                                                      {0x01, "High Efficiency Mode"},
                                                                      {0x03, "High Efficiency Mode"},
                                                                      {0xFE, "Balanced"}}) {
        setVariable({value});
        std::string mode;
        EXPECT_EQ(operations->getPowerSupplyRedundancyMode(mode).getEventCount(), 0u);
        EXPECT_EQ(mode, expected) << int(value);
    }
}

TEST_F(OEM_OperationsTest, AVariableThatCannotBeReadChangesNothing) {
    const Event noData = Evt::internalSoftwareError + Msg::exceptionMessage % "no valid data available";
    struct Case {
        ByteVector response;
        Events events;
    };
    // 0xC1 and 0xFF lead to the event for an unsupported command, the other failures to the one
    // for missing data. An answer with completion code 0 is refused too when its echo or status is
    // wrong or it is too short, and the fault then shows 0x00.
    for (const Case& expected :
         {Case{{0xC1}, {refusal(Msg::ipmiDiagsFault, "0xC1"), Evt::ipmiCommandNotSupported}},
          {{0xFF}, {refusal(Msg::ipmiTAVOFault, "0xFF"), Evt::ipmiCommandNotSupported}},
          {{0xCB}, {refusal(Msg::ipmiTAVOFault, "0xCB"), noData}},
          {{0, 0x0A, 0, 1, 0, 1}, {refusal(Msg::ipmiTAVOFault, "0x00"), noData}},  // to another question
          {{0, 0x04, 1, 1, 0, 1}, {refusal(Msg::ipmiTAVOFault, "0x00"), noData}},  // no such variable
          {{0, 0x04}, {refusal(Msg::ipmiTAVOFault, "0x00"), noData}},              // ends before the length
          {{0, 0x04, 0, 1, 0}, {refusal(Msg::ipmiTAVOFault, "0x00"), noData}}}) {  // and before the value
        answer(NVRAM_ACCESS, 10, expected.response);
        Optional<UINT8> order;
        order = UINT8(7);
        EXPECT_EQ(operations->getBootOrder(0, 0, 0, order).getAllEvents(), expected.events);
        ASSERT_TRUE(order.valid());
        EXPECT_EQ(order.get(), 7);
        std::string mode = "unknown";
        EXPECT_EQ(operations->getPowerSupplyRedundancyMode(mode).getAllEvents(), expected.events);
        EXPECT_EQ(mode, "unknown");
    }
}

TEST_F(OEM_OperationsTest, AVariableOfAnotherSizeIsAFaultOfTheFirmware) {
    const auto fault = [](const std::string& text) {
        return Events{Evt::unexpectedFirmwareProblem + Msg::exceptionMessage % text};
    };
    Optional<UINT8> order;
    order = UINT8(7);
    setVariable(ByteVector(12));
    EXPECT_EQ(operations->getBootOrder(0, 0, 0, order).getAllEvents(),
              fault("Buffer size is not perfectly divisible by BootOrderRecord size of 12"));
    EXPECT_TRUE(order.valid());

    std::string mode = "unknown";
    setVariable({0, 1});
    EXPECT_EQ(operations->getPowerSupplyRedundancyMode(mode).getAllEvents(),
              fault("Buffer size is not equal to one2"));
    EXPECT_EQ(mode, "unknown");

    // These are 32 records of 8 bytes. Byte 253 is 31 * 8 + 5, the bus of the last record, so
    // 1:0.0 is found at position 32 while the records before it stay on bus 0.
    ByteVector longest(256);
    longest[253] = 1;
    setVariable(longest, 0xFFFF);  // more than an answer has room for
    EXPECT_TRUE(operations->getBootOrder(1, 0, 0, order).hasFailureEvents());
    setVariable(longest);
    EXPECT_EQ(operations->getBootOrder(1, 0, 0, order).getEventCount(), 0u);
    ASSERT_TRUE(order.valid());
    EXPECT_EQ(order.get(), 32);
}

TEST_F(OEM_OperationsTest, VariablesHaveNamesOfUpTo256Characters) {
    const TransportPtr transport = machine.transportFactory->create();
    const auto create = [&](const std::string& name) {
        return messageOf<err::SoftwareInvalidArgument>(
            [&] { machine.commandFactory->createGetEV_Command(transport, name)->execute(); });
    };
    EXPECT_THAT(create(""), HasSubstr("evName is empty"));
    EXPECT_THAT(create(std::string(257, 'x')), HasSubstr("evName too big"));
    EXPECT_EQ(create(std::string(256, 'x')), "nothing thrown");
    // The request shows the first 7 characters of the name after its three leading bytes, 10 bytes
    // in all, as with TXHORD and its closing zero.
    EXPECT_EQ(device.requests.back().data, (ByteVector{4, 0, 1, 'x', 'x', 'x', 'x', 'x', 'x', 'x'}));
}

TEST_F(OEM_OperationsTest, ClearsTheEventLogAndSetsLEDs) {
    // The answer has to echo the question, here 0x0A. The next test sends 0x04 instead and gets a
    // failure.
    answer(NVRAM_ACCESS, 4, {0, 0x0A});
    EXPECT_EQ(operations->clearOMBER().getEventCount(), 0u);
    EXPECT_EQ(device.requests.back().data, (ByteVector{0x0A, 0, 0, 0}));
    answer(LED_CONTROL, 5, {0, 1, 0, 1, 1, 0});
    EXPECT_EQ(operations->setUID_DeviceState(1, 1).getEventCount(), 0u);
    EXPECT_EQ(device.requests.back().data, (ByteVector{1, 2, 1, 0, 0}));
}

TEST_F(OEM_OperationsTest, WhatTheControllerRefusesIsAFailure) {
    const Event refusedWithout = refusal(Msg::ipmiTAVOFault, "0x00");
    answer(NVRAM_ACCESS, 4, {0, 0x04});
    EXPECT_EQ(operations->clearOMBER().getAllEvents(), Events{refusedWithout});
    answer(NVRAM_ACCESS, 4, {0xC1});
    EXPECT_EQ(operations->clearOMBER().getAllEvents(), Events{refusal(Msg::ipmiDiagsFault, "0xC1")});

    // Completion code 0 isn't enough for an LED: a third byte of 3 instead of 0 is a refusal, and
    // so is an answer that ends before that byte.
    for (const ByteVector& response : {ByteVector{0, 1, 3, 0, 0, 0}, {0, 1}}) {  // the second tells nothing
        answer(LED_CONTROL, 5, response);
        EXPECT_EQ(operations->setUID_DeviceState(1, 1).getAllEvents(), Events{refusedWithout});
    }
    answer(LED_CONTROL, 5, {0xCC});
    EXPECT_EQ(operations->setUID_DeviceState(1, 0).getAllEvents(),
              Events{refusal(Msg::ipmiDiagsFault, "0xCC")});
}

}  // namespace
}  // namespace IPMI
