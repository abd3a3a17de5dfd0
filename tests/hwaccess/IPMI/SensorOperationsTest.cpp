/*
 * Checks reading single sensors, looking up their thresholds and listing them by kind. A fake
 * repository supplies the records, and two maps hold the raw replies to reading and threshold
 * requests by sensor number. An operation on a record finds the sensor and its owner there, asks
 * that owner for the reading and, for an analog sensor, converts it with the record's factors. The
 * list operations append to the vector they get, so sizes add up when a test reuses one.
 */
#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Utility.h"
#include "hwaccess/IPMI/IPMI_Operations.h"
#include "support/FakeIPMI_Machine.h"
#include "support/FakeSDR_Repository.h"
#include "support/FakeTimeOperations.h"

namespace IPMI {
namespace {

constexpr UINT8 SENSOR = 0x04;  // the network function
constexpr UINT8 GET_THRESHOLDS = 0x27;
constexpr UINT8 GET_READING = 0x2D;

// In the third byte 0x40 means that scanning is on and 0x20 that the reading is unavailable. The
// value 0x99 isn't zero, so it shows if it gets into a result.
const ByteVector UNAVAILABLE = {0, 0x99, 0x60, 0};
const ByteVector NOT_SCANNED = {0, 0x99, 0x20, 0};

class SensorOperationsTest : public testing::Test {
protected:
    // Runs before a test has filled the maps or the repository. That works because the handlers
    // look into them when a request comes, not now.
    SensorOperationsTest() {
        repository.serve(device);
        device.answer(SENSOR, GET_READING, 1, getAnswer(readings));
        device.answer(SENSOR, GET_THRESHOLDS, 1, getAnswer(thresholds));
    }

    /// The controller keeps records of its own sensors and has no repository.
    void becomeSensorDevice() {
        // Bit 7 of 0x81 announces records of its own, and 0x01 lacks bit 1, which would announce a
        // repository.
        device.answer(0x06, 0x01, 0, {0, 0x20, 0x81, 2, 0x30, 2, 0x01, 0, 0, 0, 0, 0, 0, 0, 0, 0});
        repository.serve(device, SENSOR, 0x21);
    }
    // Counts by command number alone, whatever the network function or address, since the list of
    // requests was last cleared.
    std::size_t countRequests(UINT8 command) const {
        return std::ranges::count(device.requests, command, &FakeIPMI_Device::Request::command);
    }
    // Captures the map by reference, so the map has to live as long as the handler is used. A
    // sensor without an entry gets completion code 0xCB.
    static FakeIPMI_Device::Handler getAnswer(const std::map<UINT8, ByteVector>& answers) {
        return [&answers](const ByteVector& request) {
            const auto found = answers.find(request[0]);
            return found == answers.end() ? ByteVector{0xCB} : found->second;
        };
    }

    FakeIPMI_Machine machine;
    FakeIPMI_Device& device = machine.addDevice();
    FakeSDR_Repository repository;
    std::map<UINT8, ByteVector> readings;    // by sensor number
    std::map<UINT8, ByteVector> thresholds;  // by sensor number
    // Lets waits pass without real delay, and lets a test see how long they were.
    boost::shared_ptr<FakeTimeOperations> clock = boost::make_shared<FakeTimeOperations>();
    IPMI_Operations operations{machine.transportFactory, machine.commandFactory,
                               boost::make_shared<EV_DataInterpreterFactory>(),
                               boost::make_shared<SensorReadingHelper>(), clock};
};

TEST_F(SensorOperationsTest, AReadingComesInTheSensorsUnit) {
    // Factor 2 turns the raw 0x2D, which is 45, into 90. Reading type 0x6F makes sensor 8
    // discrete, so its result is taken from the state byte 0x03.
    repository.add(FakeSensorRecord{.number = 7, .factors = {2, 0, 0, 0, 0, 0}}.full());
    repository.add(FakeSensorRecord{.number = 8, .readingType = 0x6F}.full());
    readings[7] = readings[8] = {0, 0x2D, 0x40, 0x03};
    double reading = 0;
    EXPECT_EQ(operations.getSensorReading(0, 7, reading).getEventCount(), 0u);
    EXPECT_EQ(reading, 90);

    becomeSensorDevice();
    reading = 0;
    EXPECT_EQ(operations.getSensorReading(0, 7, reading).getEventCount(), 0u);
    EXPECT_EQ(reading, 90);
    EXPECT_EQ(operations.getSensorReading(1, 8, reading).getEventCount(), 0u);
    EXPECT_EQ(reading, 3);  // the states of a discrete sensor
}

TEST_F(SensorOperationsTest, ASensorWithoutAReadingIsAFailure) {
    repository.add(FakeSensorRecord{.number = 7}.full());
    const Event unavailable = Evt::sensorReadingUnavailable + Msg::sensorN % UINT8(7);
    const Event notScanned = Evt::sensorScanningDisabled + Msg::sensorN % UINT8(7);
    double reading = 5;

    readings[7] = UNAVAILABLE;
    EXPECT_EQ(operations.getSensorReading(0, 7, reading).getAllEvents(), std::vector<Event>(2, unavailable));
    // An unavailable reading is asked for again: one call makes four requests and spends 20
    // seconds on the fake clock.
    EXPECT_EQ(countRequests(GET_READING), 4u);
    EXPECT_EQ(clock->getMilliseconds(), 20000);

    // With neither bit set scanning is off, which is reported ahead of the unavailable reading.
    readings[7] = {0, 0x99, 0x00, 0};
    EXPECT_EQ(operations.getSensorReading(0, 7, reading).getAllEvents(),
              (std::vector<Event>{notScanned, unavailable}));

    readings[7] = {0xCB};
    EXPECT_TRUE(operations.getSensorReading(0, 7, reading).hasFailureEvents());
    EXPECT_TRUE(operations.getSensorReading(9, 7, reading).hasFailureEvents());  // no such record

    // Starts the count anew. Record 0 belongs to sensor 7, so asking for sensor 8 through it has
    // to fail before a reading request goes out.
    device.requests.clear();
    EXPECT_EQ(operations.getSensorReading(0, 8, reading).getAllEvents(),
              std::vector<Event>{Evt::sensorNumberMismatch +
                                 Msg::sensorNumberMismatchValues % UINT8(8) % UINT8(7)});
    EXPECT_EQ(countRequests(GET_READING), 0u);
    EXPECT_EQ(reading, 5);
}

TEST_F(SensorOperationsTest, AnotherControllersSensorIsReadThere) {
    repository.add(FakeSensorRecord{.number = 7, .ownerID = 0x2C}.full());
    // The two controllers give different values, 1 and 2, so the result tells which of them was
    // asked.
    readings[7] = {0, 1, 0x40, 0};
    device.answer(SENSOR, GET_READING, 1, {0, 2, 0x40, 0}, 0x2C);
    double reading = 0;
    EXPECT_EQ(operations.getSensorReading(0, 7, reading).getEventCount(), 0u);
    EXPECT_EQ(reading, 2);
    SensorDeviceRecords sensors;
    operations.getTemperatureSensorDeviceRecords(sensors);
    ASSERT_EQ(sensors.size(), 1u);
    EXPECT_EQ(sensors[0].rawReading, 2);
}

TEST_F(SensorOperationsTest, TheKindOfEntityDecidesOnTheLowerThreshold) {
    struct Case {
        UINT8 sensorNumber;
        UINT8 entityID;
        UINT8 readable;
        std::string lower;
        std::string upper;
    };
    // After completion code and readable mask, an answer holds lower non-critical, critical and
    // non-recoverable, then the upper three. Entities 0x03 and 0x0A get fixed lower limits of 10
    // and 0, while 0x43 takes the 20 from the answer. Mask 0x2D lacks bits 1 and 4, the two
    // critical ones, so neither limit is given.
    for (const Case& expected : {Case{1, 0x03, 0x3F, "10", "85"},
                                 {2, 0x0A, 0x3F, "0", "85"},
                                 {3, 0x43, 0x3F, "20", "85"},
                                 {4, 0x43, 0x2D, "invalid", "invalid"}}) {
        const UINT8 number = expected.sensorNumber;
        thresholds[number] = {0, expected.readable, 30, 20, 15, 80, 85, 90};
        Optional<UINT8> lower, upper;
        const EventStatus lowerStatus = operations.getSensorLowerThreshold(number, expected.entityID, lower);
        const EventStatus upperStatus = operations.getSensorUpperThreshold(number, expected.entityID, upper);
        EXPECT_EQ(Utility::stringify(lower), expected.lower);
        EXPECT_EQ(Utility::stringify(upper), expected.upper);
        EXPECT_EQ(lowerStatus.getEventCount(), lower.assigned() ? 0u : 1u);
        const Event unreadable = Evt::sensorThresholdUnreadable + Msg::sensorN % number +
                                 Msg::sensorThresholdX % std::string("Upper Non Critical");
        EXPECT_EQ(upperStatus.getAllEvents(), std::vector<Event>(upper.assigned() ? 0 : 1, unreadable));
        // Lower and upper limit share one request. The sensor numbers run from 1 without a gap, so
        // the number equals the total so far.
        EXPECT_EQ(countRequests(GET_THRESHOLDS), number);  // one for each sensor
    }

    // Sensor 9 has no answer, and then even entity 0x03, whose lower limit is fixed, gets none.
    Optional<UINT8> lower;
    EXPECT_TRUE(
        operations.getSensorLowerThreshold(9, 0x03, lower).hasEventWithKeyOf(Evt::sensorThresholdUnreadable));
    EXPECT_FALSE(lower.assigned());

    thresholds[5] = {0, 0x3F, 30, 20, 15, 80};  // ends before the upper one
    Optional<UINT8> upper;
    EXPECT_EQ(operations.getSensorLowerThreshold(5, 0x43, lower).getEventCount(), 0u);
    EXPECT_TRUE(
        operations.getSensorUpperThreshold(5, 0x43, upper).hasEventWithKeyOf(Evt::sensorThresholdUnreadable));
}

TEST_F(SensorOperationsTest, AListHoldsTheSensorsOfItsKind) {
    // Left out are the container, whose instance has bit 7 set, the number 0xFF and, among
    // temperatures, the type 0x04. Sensor 4 has no reading and is listed all the same.
    for (const FakeSensorRecord& sensor : {FakeSensorRecord{.number = 1, .entityInstance = 5},
                                           {.number = 2, .entityInstance = 0x81},  // a container
                                           {.number = 0xFF},
                                           {.number = 3, .sensorType = 0x04, .entityInstance = 6},
                                           {.number = 4, .entityInstance = 7}})
        repository.add(sensor.full());
    readings[1] = {0, 40, 0x40, 0x03};
    thresholds[1] = {0, 0x3F, 1, 2, 3, 4, 85, 6};

    SensorDeviceRecords sensors;
    EXPECT_EQ(operations.getTemperatureSensorDeviceRecords(sensors).getEventCount(), 0u);
    ASSERT_EQ(sensors.size(), 2u);
    const SensorDeviceRecord& sensor = sensors[0];
    EXPECT_EQ(sensor.sensorNumber, 1);
    // Temperature sensors are numbered by their place in the list, not by their instance, here 5.
    // The fan below carries its instance, 6.
    EXPECT_EQ(sensor.sensorIndex, 1);
    EXPECT_EQ(sensor.entityName, "CPU");
    EXPECT_EQ(sensor.sensorUnitsName, "Deg.C");
    EXPECT_EQ(sensor.sensorID_String, "Temp");
    EXPECT_TRUE(sensor.readingAvailable);
    EXPECT_FALSE(sensor.scanningDisabled);
    EXPECT_EQ(sensor.rawReading, 40);
    // These flags come from the state byte 0x03 and not from a comparison: 40 lies above the lower
    // limit of 10.
    EXPECT_TRUE(sensor.atOrBelowLowerNonCritical);
    EXPECT_TRUE(sensor.atOrBelowLowerCritical);
    EXPECT_EQ(Utility::stringify(sensor.thresholds.lowerCritical), "10");
    EXPECT_EQ(Utility::stringify(sensor.thresholds.upperCritical), "85");
    EXPECT_EQ(sensors[1].sensorNumber, 4);
    EXPECT_EQ(sensors[1].sensorIndex, 2);

    EXPECT_EQ(operations.getFanSensorDeviceRecords(sensors).getEventCount(), 0u);
    ASSERT_EQ(sensors.size(), 3u);
    EXPECT_EQ(sensors[2].sensorIndex, 6);
}

TEST_F(SensorOperationsTest, NothingOfOneSensorShowsInTheNext) {
    struct Case {
        UINT8 number;
        ByteVector reading;
        bool scanningDisabled;
        UINT8 rawReading;
    };
    // The first sensor has flags and thresholds that the later ones must not inherit. The raw
    // value is kept when scanning is off, 0x99, but is 0 when the reading is unavailable. A
    // refused request counts as scanning disabled.
    const Case CASES[] = {{1, {0, 40, 0x40, 0x03}, false, 40},
                          {2, UNAVAILABLE, false, 0},
                          {3, {0xCB}, true, 0},
                          {4, NOT_SCANNED, true, 0x99}};
    for (const Case& expected : CASES) {
        repository.add(FakeSensorRecord{.number = expected.number}.full());
        readings[expected.number] = expected.reading;
    }
    thresholds[1] = {0, 0x3F, 1, 2, 3, 4, 85, 6};

    SensorDeviceRecords sensors;
    EXPECT_EQ(operations.getTemperatureSensorDeviceRecords(sensors).getEventCount(), 0u);
    ASSERT_EQ(sensors.size(), std::size(CASES));
    for (std::size_t i = 1; i < sensors.size(); ++i) {
        EXPECT_FALSE(sensors[i].readingAvailable) << i;
        EXPECT_EQ(sensors[i].scanningDisabled, CASES[i].scanningDisabled) << i;
        EXPECT_EQ(sensors[i].rawReading, CASES[i].rawReading) << i;
        EXPECT_FALSE(sensors[i].atOrBelowLowerNonCritical) << i;
        EXPECT_FALSE(sensors[i].atOrBelowLowerCritical) << i;
        EXPECT_FALSE(sensors[i].thresholds.upperCritical.assigned()) << i;
    }
}

TEST_F(SensorOperationsTest, AWalkEndsWhereTheRecordsDo) {
    ByteVector first = FakeSensorRecord{.number = 1}.full();
    first[0] = 3;  // its own identifier, beside the one that asks for the first record
    repository.add(first);
    repository.add(FakeSensorRecord{.number = 2}.full());
    repository.add(FakeSensorRecord{.number = 3}.full());
    repository.add(first);
    for (const UINT8 number : {1, 2, 3}) readings[number] = {0, 1, 0x40, 0};
    const auto list = [&](EventStatus& status) {
        SensorDeviceRecords sensors;
        status = operations.getTemperatureSensorDeviceRecords(sensors);
        return sensors.size();
    };
    EventStatus status;
    // The third record leads back to the first, the second, itself or on to the fourth. The fourth
    // is a copy of the first with the same identifier 3, so it adds no sensor either, and the walk
    // ends without an event.
    for (const UINT16 back : {0, 1, 2, 3}) {
        repository.links[2] = back;
        EXPECT_EQ(list(status), 3u);
        EXPECT_EQ(status.getEventCount(), 0u);
    }
    // The second record now leads nowhere: the two sensors found so far stay listed, and the last
    // event names the record that couldn't be read.
    repository.links[1] = 77;  // no such record
    EXPECT_EQ(list(status), 2u);
    ASSERT_EQ(status.getEventCount(), 2u);
    EXPECT_EQ(status.getEventByIndex(1), Evt::sdrReadingFailure + Msg::recordID_N % UINT16(77));
}

TEST_F(SensorOperationsTest, AControllerWithoutARepositoryHasRecordsOfItsOwn) {
    becomeSensorDevice();
    repository.add(FakeSensorRecord().full());
    readings[1] = {0, 1, 0x40, 0};
    SensorDeviceRecords sensors;
    operations.getTemperatureSensorDeviceRecords(sensors);
    EXPECT_EQ(sensors.size(), 1u);
    EXPECT_EQ(countRequests(0x23), 0u);

    // The walk then falls back to the repository, and the sensor found there joins the one already
    // in the list.
    device.answer(SENSOR, 0x21, 6, {0xC1});  // it says so and can't
    operations.getTemperatureSensorDeviceRecords(sensors);
    EXPECT_EQ(sensors.size(), 2u);
}

TEST_F(SensorOperationsTest, TellsWhereAnInventoryDeviceIs) {
    // Byte 3 is the record type, byte 6 the inventory device's ID and byte 15 the type and length
    // of the name, which leaves the 16 bytes from 16 to 31 for the name itself.
    ByteVector bytes(32, '#');
    bytes[3] = 0x11;
    bytes[6] = 9;
    bytes[15] = 0xDF;
    repository.add(bytes);
    FRUDeviceLocatorRecord record;
    EXPECT_EQ(operations.getSDR_Record(0, record).getEventCount(), 0u);
    EXPECT_EQ(record.nextRecordID, LAST_SDR_RECORD);
    EXPECT_EQ(record.recordType, FRU_DEVICE_RECORD_TYPE);
    EXPECT_EQ(record.fruDeviceID, 9);
    EXPECT_EQ(record.deviceID_StringTypeLength, 0xDF);
    EXPECT_EQ(std::string(std::begin(record.deviceID_String), std::end(record.deviceID_String)),
              std::string(16, '#'));
    // There is no second record, and the failure leaves the contents from the call before.
    EXPECT_TRUE(operations.getSDR_Record(1, record).hasEventWithKeyOf(Evt::sdrReadingFailure));
    EXPECT_EQ(record.fruDeviceID, 9);
}

}  // namespace
}  // namespace IPMI
