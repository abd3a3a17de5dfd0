/*
 * Feeds scripted answers to the command that asks a device for its identity, and checks what its
 * getters return or refuse. The fixture's execute sets the bytes of the transport, which the
 * command shares, and then runs the command. An answer starts with the completion code, and the
 * fields can be read only if that is 0. As each test runs one command several times, the tests
 * also show that nothing of an earlier answer lives on.
 */
#include "hwaccess/IPMI/GetDeviceID_Command.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/CommandFactory.h"
#include "support/MessageOf.h"

using testing::HasSubstr;

namespace IPMI {
namespace {

/// Answers every request with the same bytes.
class ScriptedTransport : public Transport {
public:
    // The request is ignored. The answer is copied over the start of the response without resizing
    // it, so it must not be longer than the buffer that the command passes in. An empty answer
    // stands for a transport that throws.
    EventStatus execute(UINT8, UINT8, const ByteBuffer&, ByteBuffer& response) override {
        if (answer.empty()) throw std::runtime_error("no answer");
        std::copy(answer.begin(), answer.end(), response.begin());
        return {};
    }
    ByteVector answer;
};

class GetDeviceID_CommandTest : public testing::Test {
protected:
    EventStatus execute(const ByteVector& answer) {
        transport->answer = answer;
        return command->execute();
    }

    boost::shared_ptr<ScriptedTransport> transport = boost::make_shared<ScriptedTransport>();
    GetDeviceID_CommandPtr command = CommandFactory().createGetDeviceID_Command(transport);
};

TEST_F(GetDeviceID_CommandTest, DecodesItsFieldsAndNothingBesideThem) {
    // Numbers of several bytes come with the lowest first: 0x01, 0x21 is 0x2101. The manufacturer
    // has only 20 bits, so the upper half of 0xF0 is dropped and 0x234 remains. The major revision
    // leaves out the top bit of 0x85, which gives 5. In 0x09 the bits for sensor and FRU commands
    // are set, those for SDR and SEL commands are not.
    EXPECT_EQ(execute({0, 0x11, 0x8F, 0x85, 0x42, 0x02, 0x09, 0x34, 0x02, 0xF0, 0x01, 0x21, 1, 2, 3, 4})
                  .getEventCount(),
              0u);
    EXPECT_EQ(command->getDeviceID(), 0x11);
    EXPECT_EQ(command->getFirmwareRevisionMajor(), 5);
    EXPECT_EQ(command->getFirmwareRevisionMinor(), 0x42);
    EXPECT_EQ(command->getIPMI_Version(), 0x02);
    EXPECT_EQ(command->getManufacturerID(), 0x234u);
    EXPECT_EQ(command->getProductID(), 0x2101);
    EXPECT_EQ(command->getAuxilliaryFirmwareRevision(), (ByteVector{1, 2, 3, 4}));
    EXPECT_TRUE(command->areDeviceSDRsProvided());
    EXPECT_TRUE(command->areSensorCommandsSupported());
    EXPECT_TRUE(command->areFRU_CommandsSupported());
    EXPECT_FALSE(command->areSDR_CommandsSupported());
    EXPECT_FALSE(command->areSEL_CommandsSupported());
    EXPECT_TRUE(command->isDeviceSDR_Supported());

    // The device still claims to provide SDRs (0x80) and to support sensor commands, yet
    // isDeviceSDR_Supported is false. The byte 0x03 differs from 0x09 in having the bit for SDR
    // commands and lacking the one for FRU commands.
    execute({0, 0, 0x80, 0, 0, 0, 0x03});
    EXPECT_FALSE(command->isDeviceSDR_Supported());
    EXPECT_EQ(command->getProductID(), 0);  // nothing of the longer answer before
}

TEST_F(GetDeviceID_CommandTest, OnlyAGoodAnswerCanBeRead) {
    const auto getProductID = [&] { command->getProductID(); };
    const std::string refusal = "SoftwareAssertionError thrown by getProductID: no valid data available";
    // Nothing has been executed yet, so neither the fields nor the completion code can be read.
    EXPECT_EQ(messageOf<err::SoftwareAssertionError>(getProductID), refusal);
    EXPECT_THROW(command->getCompletionCode(), err::SoftwareAssertionError);

    // A refusal after a good answer: its completion code can be read, but the fields of the good
    // answer no longer can.
    execute({0, 1, 2});
    execute({0xC1});
    EXPECT_EQ(command->getCompletionCode(), 0xC1);
    EXPECT_EQ(messageOf<err::SoftwareAssertionError>(getProductID), refusal);

    // If the transport throws, not even a completion code is left, although the execution before
    // it went well.
    execute({0, 1, 2});
    EXPECT_THROW(execute({}), std::runtime_error);
    EXPECT_EQ(messageOf<err::SoftwareAssertionError>(getProductID), refusal);
    EXPECT_THROW(command->getCompletionCode(), err::SoftwareAssertionError);

    EXPECT_THAT(
        messageOf<err::SoftwareInvalidArgument>([] { CommandFactory().createGetDeviceID_Command(nullptr); }),
        HasSubstr("argumentName=transportPtr, argumentValue=NULL, transportPtr is NULL"));
}

TEST_F(GetDeviceID_CommandTest, ARefusalTellsWhoseFaultItIs) {
    struct Case {
        UINT8 completionCode;
        const UserMessage& fault;
        std::string text;
    };
    // The fault depends on the single code rather than on its range: 0x81 and 0xBF differ, and so
    // do 0xC1 and 0xC4. Only 0xC0 means a busy node. The text is the code itself in two
    // hexadecimal digits.
    for (const Case& expected : {Case{0xC1, Msg::ipmiDiagsFault, "0xC1"},
                                 {0x05, Msg::ipmiDiagsFault, "0x05"},
                                 {0x81, Msg::ipmiDiagsFault, "0x81"},
                                 {0xC0, Msg::ipmiNodeBusy, "0xC0"},
                                 {0xC4, Msg::ipmiTAVOFault, "0xC4"},
                                 {0x7F, Msg::ipmiTAVOFault, "0x7F"},
                                 {0xBF, Msg::ipmiTAVOFault, "0xBF"},
                                 {0xE0, Msg::ipmiTAVOFault, "0xE0"}}) {
        const EventStatus status = execute({expected.completionCode});
        // Stops here if there is no event, since the next check takes the first one.
        ASSERT_EQ(status.getEventCount(), 1u);
        EXPECT_EQ(status.getEventByIndex(0),
                  Evt::unexpectedErrorWhileReadingTemperature + expected.fault % expected.text)
            << expected.text;
    }
}

}  // namespace
}  // namespace IPMI
