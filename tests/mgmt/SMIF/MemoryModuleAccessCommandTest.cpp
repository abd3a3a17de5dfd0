/*
 * Runs MemoryModuleAccessCommand against scripted replies and a fake clock, so the minutes of
 * waiting between attempts cost no real time. Replies come from makeReply, and Access sends one
 * command through them and keeps the messenger, the clock, the command and its status for the
 * checks. The tests cover how SPD bytes are decoded for three generations, when an exchange is
 * repeated, what is logged and in which order, and which writes are rejected before anything is
 * sent.
 */
#include "mgmt/SMIF/MemoryModuleAccessCommand.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "support/DebugLogRecorder.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedMessenger.h"

namespace {

using Tavo::SMIF::MemoryModuleAccessCommand;

// The SPD bytes begin at this offset of a reply. With 512 of them a reply has 102 + 512 = 614
// bytes, with 1024 it has 1126.
constexpr std::size_t DATA = 102;
constexpr std::size_t OLD_REPLY = 614;
constexpr std::size_t NEW_REPLY = 1126;

/// A reply with a module whose SPD bytes are given by their positions.
ByteVector makeReply(std::size_t size, const std::vector<std::pair<std::size_t, std::string>>& image,
                     UINT32 errorCode = 0) {
    ByteVector reply(size);
    std::memcpy(&reply[8], &errorCode, sizeof errorCode);
    std::memcpy(&reply[12], "text", 4);
    // Bytes 68 and 69 form a little-endian word, 0x1234, which ReadsTheDevicesOnAModule gets back
    // as its third value.
    reply[68] = 0x34;
    reply[69] = 0x12;
    reply[70] = 1;
    // As the high byte of a little-endian number this makes 0xFF00 = 65280, the spdSize that the
    // log test looks for.
    reply[87] = 0xFF;  // a size beyond the data
    // Positions count from the first SPD byte, so each text has to end within the size - 102 bytes
    // that follow DATA.
    for (const auto& [position, bytes] : image)
        std::copy(bytes.begin(), bytes.end(), reply.begin() + static_cast<std::ptrdiff_t>(DATA + position));
    return reply;
}

/// One access to module 7 that gets the replies in turn.
struct Access {
    Access(UINT32 subType, const std::vector<ByteVector>& replies)
        : command(messenger, clock, 0, subType, 7) {
        for (const ByteVector& reply : replies) messenger.addReply(reply);
        // The first reply alone decides, so the replies of one case must be of one kind. The cut
        // replies of 11 bytes go to execute_Tavo6 too.
        status = replies[0].size() == OLD_REPLY ? command.execute() : command.execute_Tavo6();
    }
    // Members are initialised in the order of their declaration, so the messenger and the clock
    // have to stay above the command that is given them.
    ScriptedMessenger messenger;
    boost::shared_ptr<FakeTimeOperations> clock = boost::make_shared<FakeTimeOperations>();
    MemoryModuleAccessCommand command;
    EventStatus status;
};

TEST(MemoryModuleAccessCommandTest, ReadsModulesOfEachGeneration) {
    // Two bytes of manufacturer, one of location, two of date and four of serial number. The
    // unique identifier is all nine in hexadecimal, with leading zeros kept: 0x0C gives "0C".
    // There is no zero byte among them, since one would end the text early.
    const char* const IDENTIFIER = "\x80\x2C\x01\x21\x22\x12\x34\xAB\x0C";
    struct Case {
        const char* name;
        ByteVector reply;
        const char* texts;  // device and module type, part number, revision
        UINT8 deviceType;
        UINT8 stepping;
    };
    // Each generation has its own positions for the identifier, the part number and the revision.
    // For DDR3 the leading spaces are skipped and the part number ends at the next space, and the
    // revision bytes 01 02 read "0201". For DDR4 19 of the 20 characters are taken, so the X is
    // left out. The stepping is the last of the four bytes that start with the revision, and DDR3
    // has 0 there.
    const Case cases[] = {
        {"DDR3",
         makeReply(OLD_REPLY, {{0, "\x92\x11\x0B\x01\x03"},
                               {117, IDENTIFIER},
                               {128, "  ABC-123 X      Z"},
                               {146, "\x01\x02"}}),
         "DDR3|RDIMM|ABC-123|0201", 0x0B, 0},
        {"DDR4",
         makeReply(OLD_REPLY, {{0, "\x23\x11\x0C\x0B\x03"},
                               {320, IDENTIFIER},
                               {329, "1234567890123456789X"},
                               {349, "\x0A\x80\xCE\x41"}}),
         "DDR4|LRDIMM|1234567890123456789|0A", 0x0C, 0x41},
        {"DDR5",
         makeReply(
             NEW_REPLY,
             {{0, "\x30\x10\x12\x0E\x03"}, {512, IDENTIFIER}, {521, "ABC "}, {551, "\x0A\x80\xCE\x41"}}),
         "DDR5|Undefined|ABC|0A", 0x12, 0x41},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        Access access(1, {row.reply});
        MemoryModuleAccessCommand& module = access.command;
        EXPECT_EQ(access.status.getEventCount(), 0u);
        EXPECT_EQ(module.getDimmDeviceTypeStr() + "|" + module.getModuleType() + "|" +
                      module.getModulePartNumber() + "|" + module.getModuleRevisionCode(),
                  row.texts);
        EXPECT_EQ(module.getSerialNumber(), "1234AB0C");
        EXPECT_EQ(module.getUniqueModuleIdentifier(), "802C0121221234AB0C");
        EXPECT_EQ(module.getDimmDeviceType(), row.deviceType);
        EXPECT_EQ(module.getDramStepping(), row.stepping);
        EXPECT_EQ(module.getModuleManufacturingLocation(), 0x01);
        EXPECT_EQ(module.getModuleTotalMemoryCapacity(), 3);
        EXPECT_TRUE(module.isModulePresent());
        UINT8 first = 0, second = 0;
        module.getModuleManufacturingDate(first, second);
        EXPECT_EQ(first << 8 | second, 0x2122);
        module.getManufacturerIdCode(first, second);
        EXPECT_EQ(first << 8 | second, 0x802C);
        const ByteVector request = access.messenger.requests.at(0);
        // The request has its full size even for a read: 28 bytes and then room for 1024 bytes of
        // data.
        EXPECT_EQ(request.size(), 1052u);
        EXPECT_EQ(request[16], 7);
    }
}

TEST(MemoryModuleAccessCommandTest, TriesAgainAMinuteLaterWhatMayStillSucceed) {
    const std::string module("\x23\x11\x0C\x0B", 4), newModule("\x30\x10\x12\x01", 4);
    // An SPD counts as empty when its first bytes are 0, though the type in byte 2 is known. The
    // lengths are given because a plain literal would end at the first zero.
    const std::string empty("\0\0\x0C", 3), newEmpty("\0\0\x12", 3);
    struct Case {
        const char* name;
        UINT32 subType;
        std::vector<ByteVector> replies;
        std::size_t exchanges;
        bool fails;
    };
    const Case cases[] = {
        {"EmptySPD", 1, {makeReply(OLD_REPLY, {{0, empty}})}, 5, true},
        {"Refused", 1, {makeReply(OLD_REPLY, {{0, module}}, 3)}, 5, false},
        {"ThirdTime",
         1,
         {makeReply(NEW_REPLY, {{0, newEmpty}}), makeReply(NEW_REPLY, {}, 3),
          makeReply(NEW_REPLY, {{0, newModule}})},
         3,
         false},
        {"NewEmptySPD", 1, {makeReply(NEW_REPLY, {{0, newEmpty}})}, 5, true},
        {"NotSupported", 6, {makeReply(NEW_REPLY, {}, 0x80005)}, 1, true},
        {"NewRefusedWithoutCheck", 3, {makeReply(NEW_REPLY, {{0, newModule}}, 3)}, 5, false},
        {"CutWithoutCheck", 3, {ByteVector(11)}, 5, true},
        {"CutRegisters", 6, {ByteVector(11)}, 5, true},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        const Access access(row.subType, row.replies);
        EXPECT_EQ(access.messenger.requests.size(), row.exchanges);
        EXPECT_EQ(access.status.hasEventWithKeyOf(Evt::smifErrorPerformingOperation), row.fails);
        // Five exchanges are the limit, and reaching it means that the last one failed as well.
        // Each exchange takes a second and each failed one a further minute, also after the last:
        // five give 5000 + 300000 ms, while success at the third gives 3000 + 120000 ms. The error
        // that isn't repeated costs 1000 ms only.
        const bool lastOneFailed = row.exchanges == 5;
        EXPECT_EQ(access.clock->getMilliseconds(),
                  1000ll * static_cast<long long>(row.exchanges) +
                      60000ll * static_cast<long long>(row.exchanges - (lastOneFailed ? 0 : 1)));
    }
}

TEST(MemoryModuleAccessCommandTest, ReadsTheDevicesOnAModule) {
    UINT16 vendor = 0, revision = 0, word = 0;
    // The letter z isn't a hexadecimal digit, so it can't be drawn into the escape before it. The
    // numbers lie at bytes 0 to 3 and 12 to 15.
    const std::string registers = "\x01\x02\x03\x04zzzzzzzz\x05\x06\x07\x08";
    Access sensor(2, {makeReply(NEW_REPLY, {{0, registers}})});
    sensor.command.getManfIDandRevID(vendor, revision, word);
    EXPECT_EQ(vendor, 0x0506);
    EXPECT_EQ(revision, 0x0708);
    EXPECT_EQ(word, 0x1234);
    // The hub has its revision in byte 0 and the vendor in bytes 1 and 2, low byte first. The
    // sensor above has both high byte first, from byte 12 on.
    Access hub(7, {makeReply(NEW_REPLY, {{0, registers}})});
    hub.command.getMRHubVendorIDandRevID(vendor, revision);
    EXPECT_EQ(vendor, 0x0302);
    EXPECT_EQ(revision, 0x01);
}

TEST(MemoryModuleAccessCommandTest, TheLogTellsAnExchangeInItsOrder) {
    DebugLogRecorder info(dbg::Debugger::getInfoDebugStreamer());
    Access(1, {makeReply(NEW_REPLY, {{0, "\x30\x10\x12\x01"}, {521, "PART"}})});
    const std::string log = info.take();
    std::size_t position = 0;
    for (const char* const line :
         {"retries: 0", "request.length: 0", "Sleeping for 1 second.", "response.moduleStatus = 1",
          "response.spdSize = 65280", "DDR5 device type detected.", "Printing response.dataBuffer", "PART",
          "Subtype 1: Printing response.dataBuffer", "PART", "Time elapsed: 1 seconds."}) {
        // The search goes on behind the line found last, so the order counts and a line listed
        // twice, such as PART, has to be logged twice.
        position = log.find(line, position);
        ASSERT_NE(position, std::string::npos) << line << " isn't in its place in\n" << log;
        position += std::strlen(line);
    }
}

TEST(MemoryModuleAccessCommandTest, WritesOnlyWhatItHas) {
    ScriptedMessenger messenger;
    messenger.addReply(makeReply(NEW_REPLY, {}));
    const auto clock = boost::make_shared<FakeTimeOperations>();
    const auto write = [&](UINT32 length, const ByteVector& data) {
        MemoryModuleAccessCommand(messenger, clock, 0, 3, 7, 0x180, length, data).execute_Tavo6();
    };
    // A length beyond the data is rejected, and so are 1025 bytes of data, even when the length
    // asks for just one of them.
    EXPECT_THROW(write(3, {1, 2}), err::SoftwareInvalidArgument);
    EXPECT_THROW(write(1, ByteVector(1025)), err::SoftwareInvalidArgument);
    EXPECT_TRUE(messenger.requests.empty());
    write(2, {1, 2});
    const ByteVector& request = messenger.requests.at(0);
    // The offset 0x180 and the length 2 are little-endian words of four bytes, and the data follow
    // from byte 28. The last 0 shows that nothing comes after the two bytes.
    EXPECT_EQ(ByteVector(request.begin() + 20, request.begin() + 31),
              (ByteVector{0x80, 1, 0, 0, 2, 0, 0, 0, 1, 2, 0}));
}

}  // namespace
