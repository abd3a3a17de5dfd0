// What the operations make of the answers of devices behind the management processor.
#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include <algorithm>

#include "events/Evt.h"
#include "mgmt/CommandFactory.h"
#include "mgmt/Tavo_Operations.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedMessenger.h"

using Tavo::Tavo_Operations;

namespace {

// Offsets in the replies: the error code, then where the data begin for an I2C device, a block and
// a memory module.
constexpr std::size_t ERROR_CODE = 8;
constexpr std::size_t I2C_DATA = 25;
constexpr std::size_t BLOCK_DATA = 28;
constexpr std::size_t MODULE_DATA = 102;

/// Never shorter than the replies about I2C devices, which have room for 32 bytes.
ByteVector makeReply(std::size_t offset, const ByteVector& data) {
    ByteVector reply(offset);
    reply.insert(reply.end(), data.begin(), data.end());
    // Short data are filled up with zeros to 25 + 32 = 57 bytes, while longer data keep their
    // size.
    reply.resize(std::max(reply.size(), I2C_DATA + 32));
    return reply;
}

ByteVector refuse() {
    return makeReply(ERROR_CODE, {7, 0, 0, 0});
}

/// The second road, the management library, refuses everything.
class DeviceReadingsTest : public testing::Test {
protected:
    void answer(const std::vector<ByteVector>& replies) {
        // Messenger and operations are made anew each time, so replies left over from an earlier
        // script can't be used and the requests are counted from 0.
        messenger = boost::make_shared<ScriptedMessenger>();
        for (const ByteVector& reply : replies) messenger->addReply(reply);
        tavo = makeOperations(messenger);
    }
    // The factory is a parameter so that a test can put in one that changes how commands are made,
    // as ShortReadings does.
    template <typename Factory = Tavo::CommandFactory>
    static boost::shared_ptr<Tavo_Operations> makeOperations(
        const boost::shared_ptr<Tavo::ChannelInterfaceMessenger>& messenger) {
        return boost::make_shared<Tavo_Operations>(
            boost::make_shared<Factory>(boost::make_shared<FakeTimeOperations>(), messenger, nullptr, TAVO_6),
            nullptr, nullptr, nullptr, nullptr, nullptr, true);
    }

    boost::shared_ptr<ScriptedMessenger> messenger;
    boost::shared_ptr<Tavo_Operations> tavo;
    UINT8 bus = 4;
    UINT8 address = 0xB0;
};

TEST_F(DeviceReadingsTest, WhatIsRefusedStaysAsItWas) {
    struct Case {
        const char* name;
        // The lambdas in the table capture nothing, so each of them converts to this plain
        // function pointer.
        EventStatus (*read)(Tavo_Operations& tavo, std::string& text);
        std::size_t events;
        Event last;
    };
    const Case cases[] = {
        {"PowerPIC_Version", [](auto& tavo, auto& text) { return tavo.getPowerPICInfo_Version(text); }, 1,
         Evt::didNotReceiveValidResponse},
        {"PowerPIC_VersionOverBothRoads",
         [](auto& tavo, auto& text) { return tavo.getHostPWRMicroVersion(text); }, 1,
         Evt::risInterfaceException},
        {"PowerPIC_TypeOverBothRoads", [](auto& tavo, auto& text) { return tavo.getHostPWRMicroType(text); },
         1, Evt::didNotReceiveValidResponse},
        {"PowerSupplyBlock",
         [](auto& tavo, auto& text) {
             powercooling::PowerSupplies supplies(1);
             // The text goes in and out through a field of the first supply, so the common check
             // for "kept" also holds for a reading that fills a structure.
             supplies[0].accessMethod = text;
             const EventStatus status = tavo.getPowerSupplyBlock(1, 2, supplies, 3, 4);
             text = supplies.at(0).accessMethod;
             return status;
         },
         2, Evt::didNotReceiveValidResponse},
        {"TorvelInfo",
         [](auto& tavo, auto& text) {
             ByteVector data(text.begin(), text.end());
             const EventStatus status = tavo.getTorvelInfo(1, 2, 3, data);
             text.assign(data.begin(), data.end());
             return status;
         },
         2, Evt::didNotReceiveValidResponse},
        {"ModuleSize", [](auto& tavo, auto& text) { return tavo.getDimmSize(0, text); }, 6,
         Evt::smifErrorPerformingOperation},
        {"ModuleType", [](auto& tavo, auto& text) { return tavo.getDimmModuleType(0, text); }, 6,
         Evt::smifErrorPerformingOperation},
        {"ModuleIdentifier",
         [](auto& tavo, auto& text) { return tavo.getDimmUniqueModuleIdentifier(0, text); }, 6,
         Evt::smifErrorPerformingOperation},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        answer({refuse()});
        std::string text = "kept";
        const EventStatus status = row.read(*tavo, text);
        EXPECT_EQ(text, "kept");
        // This has to end the test when it fails, because the next line takes the event at the
        // last expected index.
        ASSERT_EQ(status.getEventCount(), row.events);
        EXPECT_EQ(status.getEventByIndex(row.events - 1), row.last);
    }
}

TEST_F(DeviceReadingsTest, VersionsAreNumbers) {
    struct Case {
        const char* name;
        EventStatus (*read)(Tavo_Operations& tavo, std::string& text);
        std::vector<ByteVector> data;
        const char* text;
    };
    // The version comes from one register and the pass from another. 0x1A gives its two halves, 1
    // and 10. In the second answer the byte after 0xC5 decides how much of 0xC5 counts: with 19
    // the lower seven bits, 69, with 32 the lower six, 5, and with 1 there is no pass.
    const auto readPowerPIC = [](Tavo_Operations& tavo, std::string& text) {
        return tavo.getHostPWRMicroVersion(3, 0x30, 1, 2, text);
    };
    // The answer has two places for a version, bytes 2 and 3 and bytes 6 and 7, each with the
    // minor number first. Bit 1 of byte 0 chooses: 2 has it set and gives 65.14, while 0xFD has
    // every other bit set and gives 1.5.
    const auto readPowerSupply = [](Tavo_Operations& tavo, std::string& text) {
        UINT8 bus = 4, address = 0xB0;
        return tavo.getPsFirmwareVersion_uC(bus, address, text);
    };
    const Case cases[] = {
        {"PassOf7Bits", readPowerPIC, {{0, 0x1A, 0}, {0xC5, 19, 0}}, "1.10.69"},
        {"PassOf6Bits", readPowerPIC, {{0, 0x1A, 0}, {0xC5, 32, 0}}, "1.10.5"},
        {"NoPass", readPowerPIC, {{0, 0x1A, 0}, {0xC5, 1, 0}}, "1.10"},
        {"SupplyInSecondPlace", readPowerSupply, {{2, 0, 5, 1, 0, 0, 14, 65}}, "65.14"},
        {"SupplyInFirstPlace", readPowerSupply, {{0xFD, 0, 5, 1, 0, 0, 14, 65}}, "1.5"},
        {"Backplane",
         [](auto& tavo, auto& text) { return tavo.getUBM_PicFwVersion(1, 0x40, text); },
         {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 4, 65}},
         "65.04"},
        {"NVMeBackplane",
         [](auto& tavo, auto& text) { return tavo.getNVMeBP_PIC_FW_Version(1, 0x80, text); },
         {{2, 9}, {123, 9}},
         "2.123"},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        std::vector<ByteVector> replies;
        // One reply for each reading in turn. The NVMe backplane takes two, and of each just the
        // first byte counts: 2 and 123 make "2.123".
        for (const ByteVector& data : row.data) replies.push_back(makeReply(I2C_DATA, data));
        answer(replies);
        std::string text;
        EXPECT_EQ(row.read(*tavo, text).getEventCount(), 0u);
        EXPECT_EQ(text, row.text);
    }
}

/// Reads one byte, whatever is asked for.
struct ShortReadings : Tavo::CommandFactory {
    using CommandFactory::CommandFactory;
    boost::shared_ptr<Tavo::SMIF::I2C_TransactionRequestCommand> createI2C_TransactionRequestCommand(
        UINT16& address, UINT8& bus, UINT8& writeCount, UINT8&, ByteBuffer& writeData,
        bool noRetry) override {
        // A named variable is needed because the base method takes the count by reference.
        UINT8 one = 1;
        return CommandFactory::createI2C_TransactionRequestCommand(address, bus, writeCount, one, writeData,
                                                                   noRetry);
    }
};

TEST_F(DeviceReadingsTest, AShortAnswerIsNoVersion) {
    answer({makeReply(I2C_DATA, {1})});
    // Replaces the operations that answer has just made but keeps its messenger, so the script
    // still applies.
    tavo = makeOperations<ShortReadings>(messenger);
    UINT8 registerNumber = 1;
    std::string text = "kept";
    for (const EventStatus& status : {tavo->getHostPWRMicroVersion(bus, address, registerNumber, text),
                                      tavo->getHostPWRMicroVersion(bus, address, 1, 2, text),
                                      tavo->getHostPWRMicroType(bus, address, registerNumber, text)})
        EXPECT_EQ(status.getAllEvents(), std::vector<Event>{Evt::unexpectedUnderrunException});
    EXPECT_EQ(text, "kept");
}

TEST_F(DeviceReadingsTest, APowerSupplyIsReadOverBothRoads) {
    for (const UINT8 flags : {0x7F, 0x80}) {
        answer({makeReply(I2C_DATA, ByteVector(17, flags))});
        // Both start with the opposite of the expected value, so a reading that leaves them alone
        // is noticed. Just bit 7 counts: 0x7F has all the others and gives false.
        bool isSet = flags == 0x7F, isSet_uC = isSet;
        EXPECT_FALSE(tavo->getPowerSupplyType(bus, address, isSet).hasFailureEvents());
        EXPECT_FALSE(tavo->getPowerSupplyType_uC(bus, address, isSet_uC).hasFailureEvents());
        EXPECT_EQ(isSet, flags == 0x80);
        EXPECT_EQ(isSet_uC, flags == 0x80);
    }

    const std::string record = "ABCDEFGHIJKLMNOP!";
    answer({makeReply(I2C_DATA, ByteVector(record.begin(), record.end()))});
    std::string serialNumber;
    tavo->getPsSerialNumber_uC(bus, address, serialNumber);
    // The last five of the first 16 characters, L to P, come first and then the first nine, A to
    // I. J, K and the 17th character are left out.
    EXPECT_EQ(serialNumber, "LMNOPABCDEFGHI");
    ASSERT_EQ(messenger->requests.size(), 2u);
    // The address, the bus, both counts and a command whose bytes and address add up to 0.
    const ByteVector& request = messenger->requests[0];
    // With the address the sum is 0xB0 + 0x22 + 0x05 + 0x29 = 0x100, which is 0 in a byte.
    EXPECT_EQ(ByteVector(request.begin() + 20, request.begin() + 28),
              (ByteVector{0xB0, 0, 4, 3, 17, 0x22, 5, 0x29}));

    // A record of nothing but 0xFF is no error, but it holds no serial number either, so the text
    // of the reading before stays.
    answer({makeReply(I2C_DATA, ByteVector(17, 0xFF))});
    EXPECT_EQ(tavo->getPsSerialNumber_uC(bus, address, serialNumber).getEventCount(), 0u);
    EXPECT_EQ(tavo->getPowerSupplySerialNumber(bus, address, serialNumber).getEventCount(), 0u);
    EXPECT_EQ(serialNumber, "LMNOPABCDEFGHI");
}

TEST_F(DeviceReadingsTest, ABlockFillsTheSuppliesThatItDescribes) {
    ByteVector block = {0, 10, 0x80, 0, 0, 0, 0, 0};  // 10 units of 4 bytes
    // Each text has its length before it: 1 for x, 2 for PN and 3 for SN1. The later bytes 1 and
    // 10 are the firmware version 1.10. The empty entry ends with its first length, 0, after 7
    // bytes, and the next one follows at once.
    const ByteVector empty(7),
        supply = {0, 0, 0, 0, 0, 0, 1, 'x', 2, 'P', 'N', 3, 'S', 'N', '1', 9, 9, 1, 10, 9};
    for (const ByteVector& entry : {empty, supply, supply})
        block.insert(block.end(), entry.begin(), entry.end());
    answer({makeReply(BLOCK_DATA, block)});
    powercooling::PowerSupplies supplies(4);
    EXPECT_EQ(tavo->getPowerSupplyBlock(1, 2, supplies, 3, 0x1B0).getEventCount(), 0u);
    EXPECT_EQ(supplies[0].accessMethod, "");
    EXPECT_EQ(supplies[1].sparePartNumber + supplies[1].serialNumber + supplies[1].firmwareVersion,
              "PNSN11.10");
    // Just the low byte of the address 0x1B0 is kept.
    EXPECT_EQ(supplies[2].i2cAddress, 0xB0);
    // The third entry begins within the 40 bytes, while a fourth would begin beyond them, so this
    // supply isn't touched.
    EXPECT_EQ(supplies[3].accessMethod, "");
}

TEST_F(DeviceReadingsTest, ABackplaneWithARegisterThatFailsIsNotWhole) {
    std::vector<ByteVector> replies;
    for (const char character : {'N', '-', 'V'}) replies.push_back(makeReply(I2C_DATA, {UINT8(character)}));
    // Four refusals use up all the exchanges of one command, so exactly one register fails and the
    // next one is answered again.
    replies.insert(replies.end(), 4, refuse());
    replies.push_back(makeReply(I2C_DATA, {'e'}));
    answer(replies);
    std::string id = "old";
    EXPECT_TRUE(tavo->getNVMe_BackplaneIDString(1, id).hasEventWithKeyOf(Evt::didNotReceiveValidResponse));
    // Sixteen registers are read: three from the list, the one that fails and twelve that get the
    // last reply over and over. The dash and the failed register leave no character, which makes 2
    // + 12.
    EXPECT_EQ(id, "NV" + std::string(12, 'e'));

    answer({});  // a channel that is broken isn't tried for each register
    EXPECT_EQ(tavo->getNVMe_BackplaneIDString(1, id).getEventCount(), 1u);
    EXPECT_EQ(messenger->requests.size(), 1u);
}

TEST_F(DeviceReadingsTest, NothingIsWrittenWhenADeviceWouldGetAPart) {
    answer({makeReply(I2C_DATA, {9})});
    UINT8 value = 1;
    // One byte more than the 32 that a request holds. The command itself would send the first 32,
    // so the check has to come before it.
    EXPECT_TRUE(tavo->i2cAccessNoChecksum(1, 0x30, ByteVector(33), value).hasFailureEvents());
    UINT32 errorCode = 1;
    std::string errorText;
    // The length 3 is more than the two bytes given.
    EXPECT_TRUE(tavo->writeDimmSpd(0, 0, 3, {1, 2}, errorCode, errorText).hasFailureEvents());
    EXPECT_TRUE(messenger->requests.empty());
    EXPECT_EQ(value, 1);
    // The limits that are still accepted: nothing to write and a full request.
    for (const std::size_t size : {0, 32}) {
        EXPECT_FALSE(tavo->i2cAccessNoChecksum(1, 0x30, ByteVector(size), value).hasFailureEvents());
        EXPECT_EQ(value, 9);
    }
}

TEST_F(DeviceReadingsTest, AModuleOfAnotherGenerationIsUnknown) {
    struct Case {
        const char* name;
        UINT8 type;
        UINT8 density;
        const char* size;
        const char* partNumber;
    };
    const Case cases[] = {
        {"DDR4", 0x0C, 7, "32 Gb", ""},
        {"DDR4_Undefined", 0x0C, 8, "Unknown", ""},
        {"DDR5", 0x12, 0, "Unknown", "ABC"},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        ByteVector module(1024);
        // Byte 0 must not be 0 here, since a module whose first bytes are 0 is taken for empty and
        // asked again.
        module[0] = 0x23;
        module[2] = row.type;
        module[4] = row.density;
        // This is where DDR5 has its part number. DDR4 looks at position 329, finds zeros and
        // gives an empty text, which replaces "old" because the reading succeeded.
        std::copy_n("ABC ", 4, module.begin() + 521);
        answer({makeReply(MODULE_DATA, module)});
        std::string size, partNumber = "old";
        EXPECT_FALSE(tavo->getDimmSize(0, size).hasFailureEvents());
        EXPECT_FALSE(tavo->getDimmPartNumber(0, partNumber).hasFailureEvents());
        EXPECT_EQ(size, row.size);
        EXPECT_EQ(partNumber, row.partNumber);
    }
}

/// A memory with two-byte offsets.
struct InventoryDevice : Tavo::ChannelInterfaceMessenger {
    void sendReceive(ByteBuffer& request, ByteBuffer& response, bool) override {
        // The two bytes written to the device are the offset, high byte first. Byte 24 of the
        // request is the count to read.
        const std::size_t offset = request[25] << 8 | request[26];
        response[0] = static_cast<UINT8>(response.size());
        std::copy_n(memory.begin() + static_cast<std::ptrdiff_t>(offset), request[24],
                    response.begin() + I2C_DATA);
    }
    // The 32 extra bytes keep a full reading at the highest offset, 0xFFFF, within the memory.
    ByteVector memory = ByteVector(0x10000 + 32);
};

TEST_F(DeviceReadingsTest, DamagedInventoriesEnd) {
    const auto device = boost::make_shared<InventoryDevice>();
    tavo = makeOperations(device);
    // The offsets count in units of 8 bytes: the chassis is at 8, the board at 32 and the further
    // records at 48, and the 0 means that there is no product area. In 0xC2 the lower six bits are
    // the length of the text PN.
    const ByteVector inventory = {1, 0, 1,    4,    0,   6,   0,    0,      // where the areas are
                                  1, 3, 0x17, 0xC2, 'P', 'N', 0xC1, 0xC1};  // a chassis
    std::copy(inventory.begin(), inventory.end(), device->memory.begin());
    const auto chassis = boost::make_shared<Tavo::FRU::ChassisInfoRecord>();
    EXPECT_EQ(tavo->getFRU_ChassisRecordData(bus, address, chassis).getEventCount(), 0u);
    EXPECT_EQ(chassis->area.partNumber.data, "PN");

    const auto board = boost::make_shared<Tavo::FRU::BoardInfoRecord>();
    // The board's area at 32 is all zeros, so it ends before its fields do.
    EXPECT_TRUE(tavo->getFRU_BoardRecordData(bus, address, board)
                    .hasEventWithKeyOf(Evt::unexpectedUnderrunException));
    EXPECT_FALSE(board->valid);
    const auto product = boost::make_shared<Tavo::FRU::ProductInfoRecord>();
    EXPECT_EQ(tavo->getFRU_ProductRecordData(bus, address, product).getEventCount(), 0u) << "There is none";
    // A missing area isn't an error, so callers have to look at valid and not at the status alone.
    EXPECT_FALSE(product->valid);

    const auto records = boost::make_shared<Tavo::FRU::MultiRecord>();
    // Zeros read as records of 5 bytes without data, none of which says that it is the last. The
    // reading stops at 255 records, or it would go on through the whole memory.
    EXPECT_TRUE(tavo->getFRU_MultiRecordData(bus, address, records)
                    .hasEventWithKeyOf(Evt::unexpectedOverrunException));
    EXPECT_EQ(records->size(), 255u);
    // The records start at 6 * 8 = 48 and the first takes 5 bytes, so this is the second byte of
    // the second header. Its top bit marks the end.
    device->memory[48 + 5 + 1] = 0x82;  // the second record says that it is the last one
    const auto whole = boost::make_shared<Tavo::FRU::MultiRecord>();
    EXPECT_EQ(tavo->getFRU_MultiRecordData(bus, address, whole).getEventCount(), 0u);
    EXPECT_EQ(whole->size(), 2u);
}

}  // namespace
