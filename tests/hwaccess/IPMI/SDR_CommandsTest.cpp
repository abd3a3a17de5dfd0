/*
 * Checks how the command that reads one sensor data record parses the raw answer. The fixture
 * serves a fake repository to a device; read() runs the command and hands it back, and the tests
 * question its accessors. An answer is the completion code, two bytes of next record ID and then
 * the record, so byte n of a record is byte n + 3 of the answer.
 */
#include "hwaccess/IPMI/SDR_Commands.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "support/FakeIPMI_Machine.h"
#include "support/FakeSDR_Repository.h"
#include "support/MessageOf.h"

namespace IPMI {
namespace {

class SDR_CommandsTest : public testing::Test {
protected:
    GetSDR_CommandPtr read(const ByteVector& record) {
        // Replaces the contents of the object that SetUp gave to the device, so it needn't be
        // served again.
        repository = FakeSDR_Repository();
        repository.add(record);
        return read();
    }
    GetSDR_CommandPtr read(UINT16 recordID = 0) {
        const GetSDR_CommandPtr command = machine.commandFactory->createGetSDR_Command(transport, recordID);
        command->execute();
        return command;
    }

    FakeIPMI_Machine machine;
    FakeIPMI_Device& device = machine.addDevice();
    TransportPtr transport = machine.transportFactory->create();
    FakeSDR_Repository repository;

    void SetUp() override { repository.serve(device); }
};

TEST_F(SDR_CommandsTest, AKindOfRecordGivesWhatItHas) {
    // 0x72 packs channel 7 in the high four bits and LUN 2 in the low two. The factor bytes differ
    // from each other to expose their order: 0x12, 0x34 reads low byte first as 0x3412.
    const FakeSensorRecord sensor = {.number = 0x31,
                                     .ownerID = 0x2C,
                                     .ownerLUN_Channel = 0x72,
                                     .linearization = 0x07,
                                     .factors = {0x12, 0x34, 0x56, 0x78, 0x9A, 0xBC}};
    const GetSDR_CommandPtr full = read(sensor.full());
    const GetSDR_CommandPtr compact = read(sensor.compact());
    for (const GetSDR_CommandPtr& command : {full, compact}) {
        EXPECT_EQ(command->getNextRecordID(), LAST_SDR_RECORD);
        EXPECT_EQ(command->getSensorNumber(), 0x31);
        EXPECT_EQ(command->getSensorType(), 0x01);
        EXPECT_EQ(command->getEntityID(), 0x03);
        EXPECT_EQ(command->getSensorOwnerID(), 0x2C);
        EXPECT_EQ(command->getSensorOwnerLUN(), 2);
        EXPECT_EQ(command->getSensorChannel(), 7);
        EXPECT_EQ(command->getSensorID_String(), "Temp");
    }
    EXPECT_EQ(full->getLinearization(), 0x07);
    EXPECT_EQ(full->getM_tolerance(), 0x3412);
    EXPECT_EQ(full->getB_accuracy_exp_direction_rExp_bExp(), 0xBC9A7856u);
    EXPECT_EQ(compact->getLinearization(), 0);
    EXPECT_EQ(compact->getM_tolerance(), 0);
    EXPECT_EQ(compact->getB_accuracy_exp_direction_rExp_bExp(), 0u);

    // The same bytes under another type: byte 6, owner LUN and channel in a sensor record, is now
    // the inventory device's ID, while sensor type and name come back as zero and empty.
    ByteVector inventoryDevice = sensor.full();
    inventoryDevice[3] = FRU_DEVICE_RECORD_TYPE;
    const GetSDR_CommandPtr other = read(inventoryDevice);
    EXPECT_EQ(other->getFruID(), 0x72);
    EXPECT_EQ(other->getSensorType(), 0);
    EXPECT_EQ(other->getSensorID_String(), "");
    EXPECT_EQ(full->getFruID(), 0);
}

TEST_F(SDR_CommandsTest, ANameEndsWithItsFieldAndWithTheAnswer) {
    struct Case {
        UINT8 nameCode;
        std::string bytes;
        std::string name;
    };
    // The low five bits of the code are the length and the high two the encoding: 0xC5 is 5 plain
    // characters, 0x43 is 3 digits. 0xDF and 0x5F claim 31, so there the name ends with the bytes
    // that are present.
    for (const Case& expected : {Case{0xC5, "Inlet", "Inlet"},
                                 {0x00, "Inlet", ""},
                                 {0x43, std::string("\1\2\0", 3), "120"},
                                 {0xDF, "Sixteen letters!", "Sixteen letters!"},
                                 {0xDF, "Short", "Short"},
                                 {0x5F, "\1\2", "12"}}) {
        const FakeSensorRecord sensor = {.name = expected.bytes, .nameCode = expected.nameCode};
        EXPECT_EQ(read(sensor.full())->getSensorID_String(), expected.name);
        EXPECT_EQ(read(sensor.compact())->getSensorID_String(), expected.name);
    }
}

TEST_F(SDR_CommandsTest, ACutAnswerIsRefusedOrItsRestReadsAsNothing) {
    const FakeSensorRecord sensor = {.ownerID = 0xFF, .nameCode = 0xFF, .factors = ByteVector(6, 0xFF)};
    for (const ByteVector& record : {sensor.full(), sensor.compact()}) {
        repository = FakeSDR_Repository();
        repository.add(record);
        for (std::size_t length = 1; length <= record.size() + 3; ++length) {
            repository.longestAnswer = length;
            const GetSDR_CommandPtr command = read();
            // The record type is byte 6 of the answer, so a cut full record isn't recognised as
            // one until 7 bytes have come. From then on it needs 33 bytes; before that, and for a
            // compact record, 3 are enough.
            const bool isKnownAsFull = record[3] == FULL_SDR_RECORD && length > 6;
            if (length < (isKnownAsFull ? 33 : 3)) {
                EXPECT_THROW(command->getSensorOwnerID(), err::SoftwareAssertionError);
                continue;
            }
            // The owner is byte 8 of the answer. The record holds 0xFF there, so a 0 means that
            // the byte was cut off.
            EXPECT_EQ(command->getSensorOwnerID(), length > 8 ? 0xFF : 0);
            // The name stands at the end of the record: one missing byte leaves "Tem", and four or
            // more leave nothing.
            const std::size_t missing = record.size() + 3 - length;
            EXPECT_EQ(command->getSensorID_String(),
                      std::string("Temp").substr(0, 4 - std::min<std::size_t>(missing, 4)));
        }
    }
}

TEST_F(SDR_CommandsTest, AMissingRecordCantBeRead) {
    const GetSDR_CommandPtr command = read(5);
    EXPECT_EQ(command->getCompletionCode(), 0xCB);
    // The text includes the accessor's whole signature, so a change of its name or return type
    // shows up here.
    EXPECT_EQ(
        messageOf<err::SoftwareAssertionError>([&] { command->getEntityID(); }),
        "SoftwareAssertionError thrown by virtual UINT8 IPMI::GetSDR_Command::getEntityID(): no valid data "
        "available");
    // These two don't need a valid answer: the type falls back to 0, and the ID is the one that
    // was asked for.
    EXPECT_EQ(command->getRecordType(), 0);
    EXPECT_EQ(command->getRecordID(), 5);
}

}  // namespace
}  // namespace IPMI
