/*
 * Checks four maintenance commands by the bytes they send and by what they make of a scripted
 * reply: access to the EEPROM, the network loopback test, the reset to factory defaults and the
 * login. Each test queues one reply, which the messenger gives again for all later requests, runs
 * the command and cuts the recorded request into fields. Arguments that don't fit their field are
 * refused by the constructors, before anything is sent.
 */
#include "mgmt/SMIF/MaintenanceCommands.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "support/DebugLogRecorder.h"
#include "support/MessageOf.h"
#include "support/ScriptedMessenger.h"

using namespace Tavo::SMIF;

namespace {

// The range has to lie within the bytes, as it isn't checked.
ByteVector sliceOf(const ByteVector& bytes, std::size_t first, std::size_t count) {
    return ByteVector(bytes.begin() + first, bytes.begin() + first + count);
}

TEST(MaintenanceCommandsTest, TheEEPROM_IsReadAndWrittenWhole) {
    ScriptedMessenger messenger;
    ByteVector region(128, 0xAB);
    ByteVector reply(12);
    reply.insert(reply.end(), region.begin(), region.end());
    messenger.addReply(reply);
    Access_Tavo_EEPROM_Command read(messenger, Access_Tavo_EEPROM_Command::READ, {});
    read.execute();
    // The 128 bytes of data follow 20 bytes of header, and a read sends them as well, filled with
    // zeros.
    EXPECT_EQ(messenger.requests[0].size(), 148u);
    EXPECT_EQ(sliceOf(messenger.requests[0], 16, 4), ByteVector({1, 0, 0, 0}));
    EXPECT_EQ(sliceOf(messenger.requests[0], 20, 128), ByteVector(128));
    EXPECT_EQ(read.getData(), region);

    Access_Tavo_EEPROM_Command(messenger, Access_Tavo_EEPROM_Command::WRITE, region).execute();
    EXPECT_EQ(sliceOf(messenger.requests[1], 20, 128), region);
    // One byte less than the region is refused, so a write can't leave the end of the EEPROM
    // undefined.
    region.pop_back();
    EXPECT_THROW(Access_Tavo_EEPROM_Command(messenger, Access_Tavo_EEPROM_Command::WRITE, region),
                 err::SoftwareInvalidArgument);
}

TEST(MaintenanceCommandsTest, TheLoopbackTestShowsItsStatistics) {
    ScriptedMessenger messenger;
    // The bytes from 20 to 23 stay zero between the 30 sent and the 2 bad packets, so a getter
    // that takes its neighbour's field is noticed.
    ByteVector reply(32);
    reply[12] = 1;
    reply[16] = 30;
    reply[24] = 2;
    messenger.addReply(reply);
    NetworkLoopbackTestCommand command(messenger, NetworkLoopbackTestCommand::READ_STATISTICS, 0);
    command.execute();
    EXPECT_EQ(sliceOf(messenger.requests[0], 16, 8), ByteVector({15, 0, 0, 0, 0, 0, 0, 0}));
    EXPECT_TRUE(command.isRunning());
    EXPECT_EQ(command.getSentPackets(), 30u);
    EXPECT_EQ(command.getReceivedPackets(), 0u);
    EXPECT_EQ(command.getBadPackets(), 2u);
}

TEST(MaintenanceCommandsTest, EveryResetHasItsWord) {
    ScriptedMessenger messenger;
    messenger.addReply(ByteVector(12));
    std::set<ByteVector> words;
    // Nine values but eight words: two of the values aren't a kind of reset and share one word.
    // The set drops the duplicate.
    for (const UINT32 action : {0, 1, 2, 3, 4, 5, 6, 7, 1000}) {
        ResetToFactoryDefaultsCommand(messenger, ResetToFactoryDefaultsCommand::Action(action)).execute();
        words.insert(sliceOf(messenger.requests.back(), 8, 8));
        EXPECT_EQ(messenger.requests.back().back(), 0);
    }
    EXPECT_EQ(words.size(), 8u) << "seven kinds, and one word for all that isn't one";
}

TEST(MaintenanceCommandsTest, ALoginTellsItsPasswordToTheManagementProcessorAlone) {
    ScriptedMessenger messenger;
    ByteVector refused(24);
    refused[8] = 1;
    messenger.addReply(refused);
    // The recorders must exist before the command runs, or its output would be missed and the
    // search for the password would prove nothing.
    DebugLogRecorder info(dbg::Debugger::getInfoDebugStreamer());
    DebugLogRecorder dump(dbg::Debugger::getDumpDebugStreamer());

    const std::string longest(127, 'u');
    LogoutLoginWithPasswordCommand command(messenger, longest, "Secret",
                                           LogoutLoginWithPasswordCommand::LOGIN);
    // The refusal is repeated up to five exchanges, yet causes no event. The caller learns of it
    // from the error code.
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    EXPECT_EQ(messenger.requests.size(), 5u);
    EXPECT_EQ(command.getErrorCode(), 1u);
    // The user name has 128 bytes from offset 12. The longest name takes 127 of them and leaves
    // one for the closing zero, and the password follows at 12 + 128 = 140.
    EXPECT_EQ(messenger.requests[0][12 + 126], 'u');
    EXPECT_EQ(messenger.requests[0][12 + 127], 0);
    EXPECT_EQ(sliceOf(messenger.requests[0], 140, 7), ByteVector({'S', 'e', 'c', 'r', 'e', 't', 0}));
    EXPECT_EQ((info.take() + dump.take()).find("Secret"), std::string::npos);

    // With 128 characters no room is left for the closing zero. The message of the exception may
    // say so, but must not quote the password.
    const std::string refusal = messageOf<err::SoftwareInvalidArgument>([&] {
        LogoutLoginWithPasswordCommand(messenger, "user", std::string(128, 's'),
                                       LogoutLoginWithPasswordCommand::LOGIN);
    });
    EXPECT_NE(refusal.find("Length is too much."), std::string::npos);
    EXPECT_EQ(refusal.find("ssss"), std::string::npos);
}

}  // namespace
