// The commands that read the management processor's settings and records.
#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "events/Evt.h"
#include "mgmt/SMIF/ConfigurationCommands.h"
#include "mgmt/SMIF/GetNVMeBackplaneInfoCommand.h"
#include "mgmt/SMIF/GetNetworkConfigurationCommand.h"
#include "mgmt/SMIF/QueryCommands.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedMessenger.h"

using namespace Tavo::SMIF;

namespace {

/// A reply of a size, with bytes set by offset.
ByteVector makeReply(std::size_t size, const std::vector<std::pair<std::size_t, ByteVector>>& fields) {
    // The vector starts as zeros, so a test names just the bytes that matter to it. Nothing is
    // checked here: a field has to fit into the size, and where two fields overlap, the later one
    // wins.
    ByteVector reply(size);
    for (const auto& [offset, bytes] : fields) std::copy(bytes.begin(), bytes.end(), reply.begin() + offset);
    return reply;
}

// No zero byte is appended, so a text as long as its field reaches right up to the next field.
ByteVector text(const std::string& characters) {
    return ByteVector(characters.begin(), characters.end());
}

class ConfigurationCommandsTest : public testing::Test {
protected:
    // Once a single reply is left in the messenger, it answers all further requests. One refusal
    // is therefore enough for a command that repeats its request.
    ScriptedMessenger messenger;
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>();
};

TEST_F(ConfigurationCommandsTest, TheNetworkConfigurationIsDecoded) {
    // The sixty letters from 98 run beyond the 50 bytes of the product name, and the fields at 148
    // and 154 then overwrite most of the excess. So no zero byte ends the name, and the command
    // has to stop at the field's width instead of reading on into the ports.
    messenger.addReply(makeReply(276, {{16, {0x21}},
                                       {20, {0x30}},
                                       {23, {7}},
                                       {26, {0x00, 0x0A, 0xFF, 0x10, 0x20, 0x3B}},
                                       {32, {10, 1, 168, 192}},
                                       {44, {1, 2, 3, 4}},
                                       {98, text(std::string(60, 'p'))},
                                       {148, {80, 0, 23, 0, 0xBB, 0x01}},
                                       {154, {3}}}));
    GetNetworkConfigurationCommand command(messenger);
    // Before a reply has been decoded, a getter throws instead of returning a default that could
    // pass for a setting.
    EXPECT_THROW(command.isNIC_Enabled(), err::SoftwareAssertionError);
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    // The length 8 comes first, in little-endian order, then the command code 0x32. There are no
    // arguments.
    EXPECT_EQ(messenger.requests, std::vector<ByteVector>({{8, 0, 0, 0, 0x32, 0, 0, 0}}));
    EXPECT_EQ(command.getMAC_Address(), "00:0A:FF:10:20:3B");
    // Addresses arrive with their last number first: 10, 1, 168, 192 reads as 192.168.1.10. The
    // MAC address above comes in reading order.
    EXPECT_EQ(command.getIP_Address(), "192.168.1.10");
    EXPECT_EQ(command.getDNS_ServerIP(), "4.3.2.1");
    EXPECT_EQ(command.getDNS_Name(), "");
    EXPECT_EQ(command.getNIC_ProductName(), std::string(50, 'p'));
    EXPECT_TRUE(command.isNIC_Enabled());
    EXPECT_FALSE(command.isDHCP_Enabled());
    EXPECT_TRUE(command.useAlternateInterfaceStatus());
    EXPECT_TRUE(command.getDedicatedSidebandPort() && command.getSharedNetworkPortOnly());
    // The third port is 0xBB, 0x01, which is 0x01BB or 443.
    EXPECT_EQ(command.getHTTPS_ServerPort(), 443);
    EXPECT_EQ(command.getTelnetPortStatus(), 3);
}

TEST_F(ConfigurationCommandsTest, TheOptionsAreSingleBits) {
    // The bytes 0x81 and 0x02 set bits 0, 7 and 9. The getters have to give 1 for a set bit, not
    // its weight such as 128. The server name fills 36 to 85 without a zero byte, directly before
    // the ID at 86.
    messenger.addReply(makeReply(104, {{16, {0x44, 0x33, 0x22, 0x11}},
                                       {20, {0x81, 0x02}},
                                       {36, text(std::string(50, 'n'))},
                                       {86, text("ID")}}));
    GetMiscellaneousConfigurationCommand command(messenger, time);
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    EXPECT_EQ(command.getPostErrorCode(), 0x11223344u);
    EXPECT_EQ(command.isTAVO_Enabled(), 1u);
    EXPECT_EQ(command.getSingleSignOnOption(), 1u);
    EXPECT_EQ(command.getTelnetOption(), 0u);
    EXPECT_EQ(command.getTrustCimOption(), 1u);
    EXPECT_EQ(command.getServerName(), std::string(50, 'n'));
    EXPECT_EQ(command.getServerID(), "ID");
}

TEST_F(ConfigurationCommandsTest, AReplyWithoutNamesKeepsTheEarlierOnes) {
    // Error 7 at offset 8 makes the command ask again, and the second reply ends before the flags
    // and the names. Flags that are missing are taken as 0, but names that are missing leave the
    // earlier ones in place.
    messenger.addReply(makeReply(276, {{8, {7}}, {16, {1}}, {48, text("dns")}, {98, text("product")}}));
    messenger.addReply(makeReply(12, {}));
    GetNetworkConfigurationCommand network(messenger);
    EXPECT_EQ(network.execute().getEventCount(), 0u);
    EXPECT_EQ(network.getDNS_Name() + "," + network.getNIC_ProductName(), "dns,product");
    EXPECT_FALSE(network.isNIC_Enabled()) << "left from the refused reply";
}

TEST_F(ConfigurationCommandsTest, TheCommandLineIsConfigured) {
    messenger.addReply(makeReply(12, {}));
    SetCLI_ConfigurationCommand command(messenger, true, false, SerialSpeed(3), true);
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    // The three switches and the speed take one byte each from offset 8, in the order of the
    // constructor's arguments.
    EXPECT_EQ(messenger.requests[0], makeReply(20, {{0, {20}}, {4, {0x84}}, {8, {1, 0, 3, 1}}}));
}

TEST_F(ConfigurationCommandsTest, TheEventLogAndTheVersionsAreRead) {
    messenger.addReply(makeReply(21616, {{12, {5, 1}}, {20, {1, 0, 0, 2}}}));
    GetTAVO_EventLogCommand eventLog(messenger, time, 0xFFFFFFFF);
    EXPECT_EQ(eventLog.execute().getEventCount(), 0u);
    // The 0xFFFFFFFF given to the command leaves no trace in the request: all bytes after the
    // command code are zero.
    EXPECT_EQ(messenger.requests[0], makeReply(14, {{0, {14}}, {4, {0x0F}}}));
    // The count is little-endian: 5 + 1 * 256 = 261.
    EXPECT_EQ(eventLog.getTotalNumberOfEntriesInEventLog(), 261);
    EXPECT_EQ(eventLog.getEventDateAndTimeOfLatestLogEntry(), 0x02000001u);

    messenger.addReply(makeReply(189, {{98, {11}}}));
    messenger.addReply(makeReply(134, {{12, {7, 0x12, 26, 0}}}));
    messenger.addReply(makeReply(134, {{14, {2, 0}}}));
    // Four exchanges follow, but only three replies are added. The event log's reply is still in
    // the messenger and goes to this command, whose result is dropped, so that the next one gets
    // the 189 bytes with the 11 at offset 98.
    FlashCommand(messenger, time, 4).execute();
    FlashCommand flash(messenger, time, 4);
    flash.execute();
    EXPECT_EQ(messenger.requests.back(), makeReply(12, {{0, {12}}, {4, {0x50}}, {8, {4}}}));
    EXPECT_EQ(flash.getTAVO_CPLD_Version(), 11);
    GetPowerPicInfoCommand pic(messenger);
    pic.execute();
    // The byte 0x12 holds the first two numbers as its halves, 1 and 2, and the 7 before it comes
    // last. The type follows at 14, where 26 has a name and 2 has none.
    EXPECT_EQ(pic.getFirmwareVersion(), "1.2.7");
    EXPECT_EQ(pic.getPowerPicType(), "Dunlow");
    pic.execute();
    EXPECT_EQ(pic.getPowerPicType(), "Unknown: 2");
}

TEST_F(ConfigurationCommandsTest, APowerControllerWithoutVersionAndTypeIsNoAnswer) {
    messenger.addReply(makeReply(12, {}));
    // The reply carries no error code. It counts as no answer because it ends before the version
    // at offset 12.
    const EventStatus status = GetPowerPicInfoCommand(messenger).execute();
    EXPECT_TRUE(status.hasEventWithKeyOf(Evt::didNotReceiveValidResponse));
}

TEST_F(ConfigurationCommandsTest, BackplanesAreListed) {
    // The text of the first entry fills 24 to 39, and the x right behind it must not show up in
    // it. The second entry is all zeros, so just the appended semicolon remains of its text.
    messenger.addReply(makeReply(
        1424, {{12, {2}}, {16, {9, 1, 2, 3, 4, 5, 6}}, {24, text(std::string(16, 'b'))}, {40, {'x'}}}));
    messenger.addReply(makeReply(1424, {{12, {17}}}));
    GetNVMeBackplaneInfoCommand command(messenger, time);
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    ASSERT_EQ(command.getBackplaneCount(), 2u);
    EXPECT_EQ(command.getBackplaneInfo(0).firstByte, 9);
    EXPECT_EQ(command.getBackplaneInfo(0).entryBytes[5], 6);
    EXPECT_EQ(command.getBackplaneInfo(0).entryText, std::string(16, 'b') + ";");
    EXPECT_EQ(command.getBackplaneInfoList()[1].entryText, ";");
    EXPECT_THROW(command.getBackplaneInfo(2), std::invalid_argument);

    // The count of 17 is found out when the list is asked for, not by execute.
    command.execute();
    EXPECT_THROW(command.getBackplaneInfoList(), err::SoftwareAssertionError) << "more than a reply can hold";
}

TEST_F(ConfigurationCommandsTest, RefusalsAreRepeatedAndReported) {
    struct Case {
        const char* name;
        // The base class pointer lets one loop run commands of different types.
        boost::shared_ptr<Tavo::Tavo_Command> command;
        std::size_t exchanges;
        // Tells whether the error code can still be asked for after the last refusal, or whether
        // the getter throws as if there had been no reply.
        bool canBeRead;
    };
    const Case cases[] = {
        {"Network", boost::make_shared<GetNetworkConfigurationCommand>(boost::ref(messenger)), 5, true},
        {"Security", boost::make_shared<GetSecurityConfigurationCommand>(boost::ref(messenger)), 5, true},
        {"Miscellaneous",
         boost::make_shared<GetMiscellaneousConfigurationCommand>(boost::ref(messenger), time), 4, false},
        {"EventLog", boost::make_shared<GetTAVO_EventLogCommand>(boost::ref(messenger), time, 0), 4, true},
        {"Flash", boost::make_shared<FlashCommand>(boost::ref(messenger), time, 4), 4, false},
        {"PowerPIC", boost::make_shared<GetPowerPicInfoCommand>(boost::ref(messenger)), 5, true},
        {"Backplanes", boost::make_shared<GetNVMeBackplaneInfoCommand>(boost::ref(messenger), time), 4, true},
    };
    messenger.addReply(makeReply(12, {{8, {7}}}));
    for (const Case& row : cases) {
        // Cleared for each row, so that the size below counts the exchanges of one command.
        messenger.requests.clear();
        const EventStatus status = row.command->execute();
        EXPECT_EQ(status.getEventCount(), 1u) << row.name;
        EXPECT_TRUE(status.hasEventWithKeyOf(Evt::didNotReceiveValidResponse)) << row.name;
        EXPECT_EQ(messenger.requests.size(), row.exchanges) << row.name;
        if (row.canBeRead)
            EXPECT_NO_THROW(row.command->getErrorCode()) << row.name;
        else
            EXPECT_THROW(row.command->getErrorCode(), err::SoftwareAssertionError) << row.name;
    }
    // Four of the commands were given the clock. Each made 4 exchanges and waited 1000 ms for each
    // of them, the last included, which gives 16000 ms. The others repeat without this clock.
    EXPECT_EQ(time->getMilliseconds(), 4 * 4 * 1000);
}

}  // namespace
