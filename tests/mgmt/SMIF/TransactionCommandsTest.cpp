// Commands that reach signals and devices behind the management processor.
#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "mgmt/SMIF/HalvernTransactionCommand.h"
#include "mgmt/SMIF/I2C_TransactionCommands.h"
#include "mgmt/SMIF/IOBitsAccessCommand.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedMessenger.h"

using namespace Tavo::SMIF;

namespace {

typedef std::vector<Event> Events;

/// From `dataOffset` on the bytes count up from 1.
ByteVector makeReply(std::size_t size, std::size_t errorOffset, UINT8 error, std::size_t dataOffset) {
    ByteVector reply(size);
    reply[errorOffset] = error;
    // The count wraps in a byte, so the 256th byte is 0 and the next one is 1. An offset equal to
    // the size gives a reply without data.
    for (std::size_t i = dataOffset; i < size; ++i) reply[i] = static_cast<UINT8>(i - dataOffset + 1);
    return reply;
}

struct I2C_Bus {
    // The error code is at byte 8 and the data begin at byte 25, which leaves 57 - 25 = 32 bytes
    // for what was read.
    void addReply(UINT8 error) { messenger.addReply(makeReply(57, 8, error, 25)); }

    I2C_TransactionRequestCommand makeCommand(ByteBuffer& data, UINT8 readCount, bool noRetry = false) {
        // The address is wider than a byte, so the request shows whether both halves are sent and
        // in which order.
        UINT16 address = 0x130;
        UINT8 bus = 3;
        UINT8 writeCount = 2;
        return I2C_TransactionRequestCommand(messenger,
                                             boost::make_shared<RandomNumberGenerator<UINT16>>(1, 0, 0xFFFF),
                                             time, address, bus, writeCount, readCount, data, noRetry);
    }

    ScriptedMessenger messenger;
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>();
    OwningByteBuffer twoBytes{2, 0xAB};
};

TEST(I2C_TransactionTest, TheDeviceAnswersAtLast) {
    I2C_Bus bus;
    for (const UINT8 error : {7, 7, 0}) bus.addReply(error);
    I2C_TransactionRequestCommand command = bus.makeCommand(bus.twoBytes, 3);
    ByteVector data;
    EXPECT_TRUE(command.getReadData().empty());
    // Before execute the two getters differ: getReadData gives nothing, getI2C_Data throws.
    EXPECT_THROW(command.getI2C_Data(data), err::SoftwareAssertionError);

    EXPECT_EQ(command.execute().getEventCount(), 0u);
    // One second after each of the two refusals, and none after the success.
    EXPECT_EQ(bus.time->getMilliseconds(), 2000);
    ASSERT_EQ(bus.messenger.requests.size(), 3u);
    const ByteVector& request = bus.messenger.requests[2];
    ASSERT_EQ(request.size(), 57u);
    // After a 0 come the address 0x130 with its low byte first, the bus, the count to write, the
    // count to read and the two bytes. The 0 at the end shows that the rest is blank.
    EXPECT_EQ(ByteVector(request.begin() + 19, request.begin() + 28),
              ByteVector({0, 0x30, 0x01, 3, 2, 3, 0xAB, 0xAB, 0}));
    command.getI2C_Data(data);
    // The reply has room for 32 bytes, but just the three that were asked for are handed on.
    EXPECT_EQ(data, ByteVector({1, 2, 3}));
}

// Both directions hold 32 bytes. Of 40 to write the first 32 fill the request to its last byte,
// and of 40 to read 32 are returned. Neither is an error.
TEST(I2C_TransactionTest, WhatDoesntFitIsLeftOut) {
    I2C_Bus bus;
    OwningByteBuffer data(40, 0xCD);
    bus.addReply(0);
    I2C_TransactionRequestCommand command = bus.makeCommand(data, 40);
    command.execute();
    EXPECT_EQ(bus.messenger.requests[0].size(), 57u);
    EXPECT_EQ(bus.messenger.requests[0].back(), 0xCD);
    EXPECT_EQ(command.getReadData().size(), 32u);
}

TEST(I2C_TransactionTest, ARefusalIsAFailure) {
    const struct {
        const char* name;
        UINT8 code;
        bool noRetry;
        std::size_t exchanges;
        // The list is compared whole and in order: the reason comes first, if the code has one,
        // and the general failure last. Four refusals still give each event once.
        Events events;
    } cases[] = {
        {"NoReason", 100, false, 4, {Evt::didNotReceiveValidResponse}},
        {"NoDevice", 105, false, 4, {Evt::smifNoDeviceAtTarget, Evt::didNotReceiveValidResponse}},
        {"OneExchange",
         7,
         true,
         1,
         {Evt::smifUnhandledError + Msg::smifErrorCode % 7u, Evt::didNotReceiveValidResponse}},
    };
    for (const auto& row : cases) {
        I2C_Bus bus;
        bus.addReply(row.code);
        I2C_TransactionRequestCommand command = bus.makeCommand(bus.twoBytes, 1, row.noRetry);
        EXPECT_EQ(command.execute().getAllEvents(), row.events) << row.name;
        EXPECT_EQ(bus.messenger.requests.size(), row.exchanges) << row.name;
        EXPECT_EQ(command.getErrorCode(), row.code) << row.name;
    }
}

/// Blocks travel alike to I2C devices and to the Halvern chip.
template <typename Command>
struct Block;

// The selectors are the 12 bytes right before the data. Of 0x204 just the low byte 4 is sent, and
// the nines appear nowhere. The last four bytes are 1024 in little-endian order, the room for data
// and not the 8 bytes that the test supplies.
template <>
struct Block<I2C_BlockRDWRTransactionCommand> : I2C_BlockRDWRTransactionCommand {
    static constexpr std::size_t REQUEST_DATA = 32;
    static constexpr std::size_t REPLY_DATA = 28;
    static inline const ByteVector SELECTORS = {0x30, 0x01, 3, 0, 4, 0, 0, 0, 0, 4, 0, 0};

    Block(Tavo::ChannelInterfaceMessenger& messenger, ByteBuffer& data, UINT16 address = 0x130, UINT8 bus = 3,
          UINT32 parameter = 0x204, UINT32 unused1 = 9, UINT8 unused2 = 9)
        : I2C_BlockRDWRTransactionCommand(messenger, address, bus, parameter, unused1, unused2, unused2,
                                          data) {}
};

// Here the three parameters fill the eight bytes before the data, one of four bytes and two of
// two, low byte first.
template <>
struct Block<HalvernTransactionCommand> : HalvernTransactionCommand {
    static constexpr std::size_t REQUEST_DATA = 16;
    static constexpr std::size_t REPLY_DATA = 16;
    static inline const ByteVector SELECTORS = {1, 0, 0, 0, 2, 0, 0x41, 0};

    Block(Tavo::ChannelInterfaceMessenger& messenger, ByteBuffer& data, UINT32 parameter1 = 1,
          UINT16 parameter2 = 2, UINT16 parameter3 = 0x41)
        : HalvernTransactionCommand(messenger, parameter1, parameter2, parameter3, data) {}
};

template <typename Command>
class BlockTransactionTest : public testing::Test {};
// Each TYPED_TEST below runs once for every type in this list, so another block command needs an
// entry here and a Block specialisation with its offsets and selectors.
typedef testing::Types<I2C_BlockRDWRTransactionCommand, HalvernTransactionCommand> BlockCommands;
TYPED_TEST_SUITE(BlockTransactionTest, BlockCommands);

TYPED_TEST(BlockTransactionTest, GoesBothWaysWhole) {
    typedef Block<TypeParam> Command;
    ScriptedMessenger messenger;
    const ByteVector reply = makeReply(Command::REPLY_DATA + 1024, 8, 0, Command::REPLY_DATA);
    messenger.addReply(reply);
    OwningByteBuffer data(8, 0xAB);
    Command command(messenger, data);
    EXPECT_THROW(command.getErrorCode(), err::SoftwareAssertionError);
    EXPECT_EQ(command.execute().getEventCount(), 0u);

    // The expected end of the request is built from the selectors, the 8 bytes and zeros up to
    // 1024. It is compared from the back, and the check of the size then fixes where it begins.
    ByteVector request = Command::SELECTORS;
    request.insert(request.end(), 8, 0xAB);
    request.resize(Command::SELECTORS.size() + 1024);
    ASSERT_EQ(messenger.requests.size(), 1u);
    EXPECT_EQ(ByteVector(messenger.requests[0].end() - request.size(), messenger.requests[0].end()), request);
    EXPECT_EQ(messenger.requests[0].size(), Command::REQUEST_DATA + 1024);
    ByteVector answer;
    command.getResponseData(answer);
    EXPECT_EQ(answer, ByteVector(reply.begin() + Command::REPLY_DATA, reply.end()));
}

TYPED_TEST(BlockTransactionTest, ARefusalShowsInTheErrorCodeAlone) {
    ScriptedMessenger messenger;
    // Twelve bytes end right after the error code. A refusal is understood without any data behind
    // it.
    messenger.addReply(makeReply(12, 8, 5, 12));
    OwningByteBuffer data(1024);
    Block<TypeParam> command(messenger, data);
    // Unlike a refused I2C_TransactionRequestCommand, this leaves no event after its five
    // exchanges, so callers have to ask getErrorCode.
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    EXPECT_EQ(messenger.requests.size(), 5u);
    EXPECT_EQ(command.getErrorCode(), 5u);
}

TYPED_TEST(BlockTransactionTest, MoreThanABlockIsntSent) {
    ScriptedMessenger messenger;
    // One byte more than a block holds. It is rejected before the first exchange, so no device
    // gets a part of it.
    OwningByteBuffer data(1025);
    Block<TypeParam> command(messenger, data);
    EXPECT_THROW(command.execute(), err::SoftwareInvalidArgument);
    EXPECT_TRUE(messenger.requests.empty());
}

// Each refused exchange adds an event of its own, so five refusals give five equal ones. An event
// also stays when a later attempt succeeds: statuses 3 and 0 end with status 0 and one
// failedOperation.
TEST(IOBitsAccessTest, EveryRefusalIsAnInformation) {
    const struct {
        const char* name;
        std::vector<UINT8> statuses;
        Events events;
    } cases[] = {
        {"Accepted", {0}, {}},
        {"AcceptedAtLast", {3, 0}, {Evt::failedOperation}},
        {"BadIndex", {2}, Events(5, Evt::badIndex)},
        {"BadOperation", {1}, Events(5, Evt::badOperationCode)},
    };
    for (const auto& row : cases) {
        ScriptedMessenger messenger;
        // The status is at byte 20, and the one byte of data at 27 is 1. That value is handed on
        // even when the status is a refusal.
        for (const UINT8 status : row.statuses) messenger.addReply(makeReply(28, 20, status, 27));
        IOBitsAccessCommand command(messenger, IOBITSACCESS_WRITE_GPO_COMMAND, 0x105, 0xAB);
        EXPECT_EQ(command.execute().getAllEvents(), row.events) << row.name;
        EXPECT_EQ(command.getStatus(), row.statuses.back()) << row.name;
        EXPECT_EQ(command.getIOBitsValue(), 1) << row.name;
        // Every repetition must be the same packet, with the index 0x105 as 5, 1 and the value in
        // the last byte.
        for (const ByteVector& request : messenger.requests)
            EXPECT_EQ(request, ByteVector({28, 0, 0, 0, 0x88, 0, 0, 0, 4, 0, 0, 0, 5, 1,
                                           0,  0, 0, 0, 0,    0, 0, 0, 0, 0, 0, 0, 0, 0xAB}))
                << row.name;
    }
}

}  // namespace
