/*
 * Reads inventories and the sensor repository through IPMI operations from a fake device, whose
 * answers are made from a byte vector in the fixture. A request passes from the operations through
 * the machine's transport to the handlers set up in the constructor, which may refuse it, and
 * those that read the inventory are also recorded. Tests change the vector, the refusals or the
 * delivery, read again, and compare the events, the parsed records and the recorded readings. A
 * fake clock shows how long the operations have waited.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/IPMI_Operations.h"
#include "support/FakeIPMI_Machine.h"
#include "support/FakeSDR_Repository.h"
#include "support/FakeTimeOperations.h"

using testing::ElementsAre;
using testing::Pair;

namespace IPMI {
namespace {

typedef std::vector<Event> Events;

constexpr UINT8 STORAGE = 0x0A;  // the network function
constexpr UINT8 GET_AREA_INFO = 0x10;
constexpr UINT8 READ_FRU = 0x11;

// Offsets in bytes. The header stores them divided by 8, for example 168 as 21, so each must be a
// multiple of 8.
constexpr std::size_t CHASSIS = 8, BOARD = 32, PRODUCT = 104, MULTI_RECORDS = 168;

/// An inventory with a chassis, a board and a product of 3, 9 and 8 units of 8 bytes, then two records.
ByteVector makeInventory() {
    ByteVector bytes(MULTI_RECORDS);
    const auto put = [&](std::size_t offset, const ByteVector& area) {
        std::copy(area.begin(), area.end(), bytes.begin() + static_cast<std::ptrdiff_t>(offset));
    };
    put(0, {1, 0, CHASSIS / 8, BOARD / 8, PRODUCT / 8, MULTI_RECORDS / 8, 0, 0});
    // The second byte is the length of the area in units of 8 bytes, here 24. The low six bits of
    // a field's first byte are its length: 0xC3 announces three characters and 0xC2 two.
    put(CHASSIS, {1, 3, 0x17, 0xC3, 'C', 'P', 'N', 0xC2, 'C', 'S', 0xC1});
    put(BOARD, {1, 9, 0, 1, 0, 0, 0xC1, 'M', 0xFE});  // a name of 62 bytes
    // The last character of the long name, which starts at BOARD + 9: 9 + 62 - 1 = 70. It lies in
    // the third piece of the board area, so it arrives only if the pieces are joined properly.
    bytes[BOARD + 70] = 'z';
    put(PRODUCT, {1, 8, 0, 0xC1, 'N', 0xC2, 'P', 'N', 0xC1});
    // A record has five bytes in front of its data, the third of which is the length of the data.
    // The top bit of the second byte marks the last record: it is clear in 0x02 and set in 0x82.
    bytes.insert(bytes.end(), {0xC0, 0x02, 40, 0, 0});
    bytes.insert(bytes.end(), 40, 0x11);
    bytes.insert(bytes.end(), {0xD0, 0x82, 2, 0, 0, 0x22, 0x33});
    return bytes;
}

class FRU_OperationsTest : public testing::Test {
protected:
    // The handlers look at the members when a request comes in, so a test can still change the
    // inventory and the refusals after the set-up.
    FRU_OperationsTest() {
        device.answer(STORAGE, READ_FRU, 4, [this](const ByteVector& request) { return read(request); });
        device.answer(STORAGE, GET_AREA_INFO, 1, [this](const ByteVector&) -> ByteVector {
            if (const UINT8 refusal = refuse()) return {refusal};
            return {0, UINT8(inventory.size()), UINT8(inventory.size() >> 8), 0};
        });
    }

    // Takes the next refusal off the list and returns its completion code, or returns 0 if the
    // request is to be answered. Both handlers draw from the same list.
    UINT8 refuse() {
        if (refusals.empty()) return 0;
        const UINT8 refusal = refusals.back();
        refusals.pop_back();
        return refusal;
    }
    ByteVector read(const ByteVector& request) {
        // A refused request returns before it is recorded, so the readings hold only those that
        // were let through.
        if (const UINT8 refusal = refuse()) return {refusal};
        const std::size_t offset = request[1] | request[2] << 8;
        // Recorded before the range is checked, so that requests beyond the end show up as well.
        readings.push_back({offset, request[3]});
        if (offset >= inventory.size()) return {0xC9};
        // Near the end fewer bytes are given than were asked for, and the second byte of the
        // answer tells how many.
        const std::size_t count = std::min<std::size_t>(request[3], inventory.size() - offset);
        ByteVector response = {0, UINT8(count)};
        const auto first = inventory.begin() + static_cast<std::ptrdiff_t>(offset);
        response.insert(response.end(), first, first + static_cast<std::ptrdiff_t>(count));
        return response;
    }

    /// Reads everything that the inventory has, and gives the status of each part.
    std::vector<EventStatus> readAll() {
        // New records for each call, so that nothing parsed from an earlier inventory can be
        // mistaken for a result of this one.
        chassis = boost::make_shared<Tavo::FRU::ChassisInfoRecord>();
        board = boost::make_shared<Tavo::FRU::BoardInfoRecord>();
        product = boost::make_shared<Tavo::FRU::ProductInfoRecord>();
        records = boost::make_shared<Tavo::FRU::MultiRecord>();
        // The elements of a braced list are evaluated from left to right, which fixes both the
        // order of the readings and the meaning of the indexes: chassis, board, product, records.
        return {operations.getFRU_ChassisRecordData(1, chassis), operations.getFRU_BoardRecordData(1, board),
                operations.getFRU_ProductRecordData(1, product),
                operations.getFRU_MultiRecordData(1, records)};
    }

    // Comes first because the device is a reference obtained from it and the operations are built
    // with its factories.
    FakeIPMI_Machine machine;
    FakeIPMI_Device& device = machine.addDevice();
    boost::shared_ptr<FakeTimeOperations> clock = boost::make_shared<FakeTimeOperations>();
    IPMI_Operations operations{machine.transportFactory, machine.commandFactory,
                               boost::make_shared<EV_DataInterpreterFactory>(),
                               boost::make_shared<SensorReadingHelper>(), clock};

    ByteVector inventory = makeInventory();
    ByteVector refusals;                                        // the last one comes first
    std::vector<std::pair<std::size_t, std::size_t>> readings;  // offset and count

    Tavo::FRU::ChassisInfoRecordPtr chassis;
    Tavo::FRU::BoardInfoRecordPtr board;
    Tavo::FRU::ProductInfoRecordPtr product;
    Tavo::FRU::MultiRecordPtr records;
};

TEST_F(FRU_OperationsTest, ReadsAreasAndRecordsInPiecesOf32Bytes) {
    for (const EventStatus& status : readAll()) EXPECT_EQ(status.getEventCount(), 0u);
    // Each part begins with the 8 bytes of the header. An area is then asked for 2 bytes to learn
    // its length and read again from its start: the board's 9 * 8 = 72 bytes come as 32, 32 and 8.
    // A record's 5 leading bytes are read first, then its data alone: 40 bytes from 173 as 32 and
    // 8, after which the next record starts at 213.
    EXPECT_THAT(readings, ElementsAre(Pair(0, 8), Pair(8, 2), Pair(8, 24),                               //
                                      Pair(0, 8), Pair(32, 2), Pair(32, 32), Pair(64, 32), Pair(96, 8),  //
                                      Pair(0, 8), Pair(104, 2), Pair(104, 32), Pair(136, 32),            //
                                      Pair(0, 8), Pair(168, 5), Pair(173, 32), Pair(205, 8), Pair(213, 5),
                                      Pair(218, 2)));
    EXPECT_EQ(chassis->area.serialNumber.data, "CS");
    EXPECT_EQ(board->area.productName.data.back(), 'z');
    EXPECT_EQ(product->area.productName.data, "PN");
    EXPECT_EQ(records->size(), 2u);
    ASSERT_EQ(records->findAllRecordsOfType(0xC0).size(), 1u);
    EXPECT_EQ(records->findAllRecordsOfType(0xC0)[0].data, ByteVector(40, 0x11));
    ASSERT_EQ(records->findAllRecordsOfType(0xD0).size(), 1u);
    EXPECT_EQ(records->findAllRecordsOfType(0xD0)[0].data, (ByteVector{0x22, 0x33}));
}

TEST_F(FRU_OperationsTest, ABusyDeviceIsAskedAgain) {
    const auto refused = [](const std::string& code) {
        return Events{Evt::unexpectedErrorWhileReadingTemperature + Msg::ipmiDiagsFault % code};
    };
    struct Case {
        ByteVector refusals;
        Events events;
        long long pauses;
        std::size_t left;
    };
    // Both ways of asking go through the same cases, since they must treat a refusal alike.
    const boost::function<EventStatus()> questions[] = {
        [&] { return operations.getFruInventoryArea(1); },
        [&] {
            ByteVector data;
            const EventStatus status = operations.readFRU(1, 0, 8, data);
            EXPECT_EQ(data.size(), status.hasFailureEvents() ? 0u : 8u);
            return status;
        }};
    // Only 0x81 is tried again, up to three times with a second in between. Two refusals cost two
    // pauses and end well. Of five, the first try and three repetitions use up four, so one is
    // left and 0x81 is reported. In the last case 0xC9 is drawn first and ends the attempt at
    // once, leaving 0x81 unused.
    for (const auto& ask : questions)
        for (const Case& expected : {Case{{0x81, 0x81}, {}, 2, 0},
                                     {{0x81, 0x81, 0x81, 0x81, 0x81}, refused("0x81"), 3, 1},
                                     {{0x81, 0xC9}, refused("0xC9"), 0, 1}}) {
            refusals = expected.refusals;
            // The clock isn't set back between the cases, so only the difference counts.
            const long long before = clock->getMilliseconds();
            EXPECT_EQ(ask().getAllEvents(), expected.events);
            EXPECT_EQ(clock->getMilliseconds() - before, expected.pauses * 1000);
            EXPECT_EQ(refusals.size(), expected.left);
        }
}

TEST_F(FRU_OperationsTest, ADeadDeviceIsAFailure) {
    device.delivery = FakeIPMI_Device::LOST;
    // The 7 marks the vector, to show that a failed reading leaves the caller's data untouched.
    ByteVector data = {7};
    EXPECT_TRUE(operations.getFruInventoryArea(1).hasEventWithKeyOf(Evt::operationException));
    EXPECT_TRUE(operations.readFRU(1, 0, 8, data).hasEventWithKeyOf(Evt::operationException));
    EXPECT_EQ(data, ByteVector{7});
    for (const EventStatus& status : readAll()) EXPECT_TRUE(status.hasFailureEvents());
}

TEST_F(FRU_OperationsTest, APieceThatEndsEarlyIsAFailure) {
    std::size_t length = 0;
    device.damage = [&](FakeIPMI_Device::Answer& answer) { answer.data.resize(length); };
    // A complete answer has 10 bytes: completion code, count and 8 bytes of data. Anything shorter
    // fails and leaves the single 7 in place, while the complete one replaces it, giving 8 bytes
    // rather than 9.
    for (length = 1; length <= 10; ++length) {
        ByteVector data = {7};
        EXPECT_EQ(operations.readFRU(1, 0, 8, data).hasFailureEvents(), length < 10);
        EXPECT_EQ(data.size(), length < 10 ? 1u : 8u);
    }
}

TEST_F(FRU_OperationsTest, AnAbsentAreaIsNoFailureButAnEmptyOneIs) {
    // The chassis stays listed in the header but claims a length of 0, which is an underrun. The
    // other three get an offset of 0, which means that they don't exist.
    inventory[CHASSIS + 1] = 0;
    for (const std::size_t offset : {3, 4, 5}) inventory[offset] = 0;
    const std::vector<EventStatus> statuses = readAll();
    EXPECT_EQ(statuses[0].getAllEvents(), Events{Evt::unexpectedUnderrunException});
    for (const std::size_t i : {1, 2, 3}) EXPECT_EQ(statuses[i].getEventCount(), 0u);
    EXPECT_FALSE(chassis->valid || board->valid || product->valid);
    EXPECT_EQ(records->size(), 0u);
}

TEST_F(FRU_OperationsTest, NothingOfAnInventoryThatEndsEarlyIsParsed) {
    // Where each part ends: 32, 104, 168 and 220. An inventory cut at 100 bytes therefore still
    // gives the chassis, but neither the board nor anything after it.
    const std::size_t ends[] = {CHASSIS + 24, BOARD + 72, PRODUCT + 64, inventory.size()};
    const ByteVector whole = inventory;
    for (std::size_t length = 0; length < whole.size(); ++length) {
        inventory.assign(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(length));
        const std::vector<EventStatus> statuses = readAll();
        for (std::size_t i = 0; i < statuses.size(); ++i)
            EXPECT_EQ(statuses[i].hasFailureEvents(), length < ends[i]) << length << ", " << i;
        EXPECT_EQ(chassis->valid, length >= ends[0]);
        EXPECT_EQ(board->valid, length >= ends[1]);
        EXPECT_EQ(product->valid, length >= ends[2]);
    }
}

TEST_F(FRU_OperationsTest, NoLengthOrOffsetLeadsToReadingsOfAnotherSize) {
    // The four offsets in the header, the lengths of the areas, the leading bytes of some text
    // fields, and the second and third byte of the first record.
    const std::size_t fields[] = {
        2,           3,         4,         5,           CHASSIS + 1,       CHASSIS + 3,
        CHASSIS + 7, BOARD + 1, BOARD + 6, PRODUCT + 1, MULTI_RECORDS + 1, MULTI_RECORDS + 2};
    const ByteVector whole = inventory;
    for (const std::size_t field : fields)
        for (const UINT8 value : {0x00, 0xFF}) {
            // Starts from the undamaged inventory each time, so that only one byte is wrong at
            // once.
            inventory = whole;
            inventory[field] = value;
            // The statuses don't matter here. The readings of all rounds add up and are checked
            // together at the end.
            readAll();
        }
    for (const auto& [offset, count] : readings) EXPECT_TRUE(count >= 1 && count <= 32) << offset;
}

TEST_F(FRU_OperationsTest, AChainOfRecordsWithoutAnEndIsAnOverrun) {
    for (const UINT8 recordLength : {0, 255}) {  // ends by the number of records, and by the offset
        // Cuts off the records, both the original ones and those of the round before.
        inventory.resize(MULTI_RECORDS);
        while (inventory.size() < 0x10000) {
            // No record has the mark of the last one. With 255 bytes of data a record takes 260,
            // so the 252nd passes 0x10000, more than a two-byte offset can express. With no data
            // it takes 5, and over 13000 would fit.
            inventory.insert(inventory.end(), {0xC0, 0x02, recordLength, 0, 0});
            inventory.insert(inventory.end(), recordLength, 0x11);
        }
        EXPECT_EQ(readAll()[3].getAllEvents(), Events{Evt::unexpectedOverrunException});
    }
}

TEST_F(FRU_OperationsTest, FindsTheDevicesOfTheRepository) {
    FakeSDR_Repository repository;
    ByteVector locator = {0, 0, 0x51, 0x11, 27, 0x20, 5, 0, 0, 0, 0x10, 0, 7, 1, 0, 0xDF};
    // The low five bits of 0xDF give 31 characters, but only 16 follow. These make the record 32
    // bytes long, which agrees with its own length: 5 + 27.
    locator.insert(locator.end(), 16, 'x');  // a name that claims 31 bytes
    repository.add(FakeSensorRecord().full());
    repository.add(locator);
    repository.add(FakeSensorRecord().compact());
    repository.serve(device);
    // Starts with one entry to show that results are appended: the locator makes two, and the next
    // call, which finds it again, makes three.
    FRUDeviceLocatorRecords found(1);
    EXPECT_EQ(operations.getFruDeviceLocatorRecords(found).getEventCount(), 0u);
    ASSERT_EQ(found.size(), 2u);
    EXPECT_EQ(found[1].fruDeviceID, 5);
    EXPECT_EQ(found[1].recordID, 1);

    // The third record now leads back to the second. The walk still has to end, and must add the
    // locator once, not again and again.
    repository.links[2] = 1;
    EXPECT_EQ(operations.getFruDeviceLocatorRecords(found).getEventCount(), 0u);
    EXPECT_EQ(found.size(), 3u);
    // Leads from the first record to one that doesn't exist, which is a failure, unlike the loop
    // above.
    repository.links[0] = 9;
    EXPECT_TRUE(operations.getFruDeviceLocatorRecords(found).hasEventWithKeyOf(Evt::sdrReadingFailure));

    repository = FakeSDR_Repository();
    repository.add(locator);
    repository.longestAnswer = 9;  // ends before the device's number
    EXPECT_TRUE(operations.getFruDeviceLocatorRecords(found).hasEventWithKeyOf(Evt::sdrReadingFailure));
}

}  // namespace
}  // namespace IPMI
