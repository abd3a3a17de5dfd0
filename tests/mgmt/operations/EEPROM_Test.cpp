#include <gtest/gtest.h>

#include "events/Evt.h"
#include "mgmt/CommandFactory.h"
#include "mgmt/Tavo_Operations.h"
#include "support/DebugLogRecorder.h"
#include "support/ScriptedMessenger.h"
#include "support/TemporaryDirectory.h"

namespace Tavo {
namespace {

class EEPROM_Test : public testing::Test {
protected:
    const TemporaryDirectory directory;
    const boost::shared_ptr<ScriptedMessenger> messenger = boost::make_shared<ScriptedMessenger>();
    Tavo_Operations tavo{boost::make_shared<CommandFactory>(nullptr, messenger, nullptr, TAVO_5),
                         nullptr,
                         nullptr,
                         nullptr,
                         nullptr,
                         nullptr,
                         true};
};

TEST_F(EEPROM_Test, ASerialNumberIsWrittenIntoTheBlockThatWasRead) {
    constexpr char PASSWORD[] = "Secret";
    ByteVector block(128, 0xAB);
    std::copy(std::begin(PASSWORD), std::end(PASSWORD), block.begin() + 64);
    ByteVector reply(12);
    reply.insert(reply.end(), block.begin(), block.end());
    messenger->addReply(reply);
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());

    EXPECT_EQ(tavo.writeSerialNumber(directory.write("serial", "SN42\nSN43\n")).getEventCount(), 0u);
    ASSERT_EQ(messenger->requests.size(), 2u);
    std::fill_n(block.begin() + 4, 24, UINT8(0));
    std::ranges::copy(std::string("SN42"), block.begin() + 4);
    EXPECT_EQ(ByteVector(messenger->requests[1].begin() + 20, messenger->requests[1].end()), block);
    EXPECT_EQ(log.take().find(PASSWORD), std::string::npos);
}

TEST_F(EEPROM_Test, NothingIsWrittenAfterAFailure) {
    const auto writeSerialNumber = [&](const std::string& path) { return tavo.writeSerialNumber(path); };
    EXPECT_TRUE(writeSerialNumber(directory / "missing").hasEventWithKeyOf(Evt::errorOpeningFile));
    EXPECT_TRUE(writeSerialNumber(directory.getPath()).hasEventWithKeyOf(Evt::errorOpeningFile))
        << "a folder can be opened, but not read";
    EXPECT_TRUE(writeSerialNumber(directory.write("long", std::string(24, '1')))
                    .hasEventWithKeyOf(Evt::serialNumberLimitExceeded));
    EXPECT_TRUE(tavo.write_TavoPassword(std::string(24, '1')).hasEventWithKeyOf(Evt::passwordLimitExceeded));
    EXPECT_TRUE(messenger->requests.empty());

    ByteVector refused(140);
    refused[8] = 2;
    messenger->addReply(refused);
    EXPECT_TRUE(
        tavo.write_TavoPassword(std::string(23, '1')).hasEventWithKeyOf(Evt::smifErrorPerformingOperation));
    for (const ByteVector& request : messenger->requests)
        EXPECT_EQ(request.at(16), SMIF::Access_Tavo_EEPROM_Command::READ);
}

}  // namespace
}  // namespace Tavo
