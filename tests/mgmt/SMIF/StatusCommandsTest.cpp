/*
 * Checks the commands that read and set the status of the management processor, and the one for
 * the security jumper, on scripted replies. A reply is queued first, then the command is executed,
 * and after that its getters are asked. The commands differ in how a refusal shows: reading the
 * status ends with a failure event, while setting it leaves just an error code.
 */
#include "mgmt/SMIF/StatusCommands.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "events/Evt.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedMessenger.h"

using namespace Tavo::SMIF;

namespace {

class StatusCommandsTest : public testing::Test {
protected:
    ScriptedMessenger messenger;
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>();
    GetStatusCommand status{messenger, time};
};

TEST_F(StatusCommandsTest, AnAcceptedRequestIsSentOnce) {
    GetStatusResponse reply = {};
    reply.connections = 0x10;
    reply.selfDiagnosticErrors = 1u << 13 | 1u << 19;
    reply.boardClass = 7;
    // The text has 21 characters and the field 20, so it is filled without a terminating zero. The
    // getter has to stop at the field's end.
    std::copy_n("SN0123456789012345678", sizeof reply.serialNumber, reply.serialNumber);
    messenger.addReply(reply);

    // Before execute there is no reply to read from, so a getter throws.
    EXPECT_THROW(status.getQAV_Class(), err::SoftwareAssertionError);
    EXPECT_EQ(status.execute().getEventCount(), 0u);
    EXPECT_EQ(messenger.requests, std::vector<ByteVector>({{8, 0, 0, 0, 2, 0, 0, 0}}));
    EXPECT_EQ(time->getMilliseconds(), 0);
    EXPECT_EQ(status.getQAV_Class(), 7);
    EXPECT_EQ(status.getSerialNumber(), "SN012345678901234567");
    EXPECT_TRUE(status.isRemoteConnectionEstablished());
    EXPECT_FALSE(status.hasLoginAttemptsExceeded());
    EXPECT_TRUE(status.getCPLD_ErrorStatus());
    EXPECT_TRUE(status.getRackInfrastructureErrorStatus());
    EXPECT_FALSE(status.getNIC_ErrorStatus());
}

TEST_F(StatusCommandsTest, RefusedRequestsAreRepeatedWithPauses) {
    GetStatusResponse refused = {};
    refused.errorCode = 5;
    messenger.addReply(refused);
    EXPECT_TRUE(status.execute().hasEventWithKeyOf(Evt::didNotReceiveValidResponse));
    EXPECT_EQ(messenger.requests.size(), 4u);
    // One second for each of the four attempts, the last included.
    EXPECT_EQ(time->getMilliseconds(), 4000);
    EXPECT_EQ(status.getErrorCode(), 5u);
}

TEST_F(StatusCommandsTest, ARefusedSettingShowsInItsErrorCodeAlone) {
    SetStatusCommand command(messenger, true, false);
    ErrorCodeResponse refused;
    refused.errorCode = 3;
    messenger.addReply(refused);
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    // Five attempts and still no event, so callers have to ask getErrorCode.
    EXPECT_EQ(messenger.requests.size(), 5u);
    EXPECT_EQ(messenger.requests[0].size(), 100u);
    EXPECT_EQ(messenger.requests[0][12], 0x04);
    EXPECT_EQ(messenger.requests[0][13], 0x00);
    EXPECT_EQ(command.getErrorCode(), 3u);
}

TEST_F(StatusCommandsTest, TheSecurityJumperIsReadInOneExchange) {
    GetSecurityJumperStateCommand command(messenger);
    ErrorCodeResponse set;
    // The jumper's state shares the word with the error code: 0x100 means set, with an error code
    // of 0.
    set.errorCode = 0x100;
    messenger.addReply(set);
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    EXPECT_EQ(messenger.requests.size(), 1u);
    EXPECT_TRUE(command.isJumperSet());
    EXPECT_EQ(command.getErrorCode(), 0u);
}

}  // namespace
