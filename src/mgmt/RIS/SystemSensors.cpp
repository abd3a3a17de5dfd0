/*
 * Turns the library's temperature and fan entries into IPMI sensor records. For each entry
 * createSensor() sets the numbers that follow from its position, and then a table of attributes
 * leads through small readers that store thresholds, readings and flags. Temperatures go into an
 * emptied list in the order of the library, while fans are added to the list and sorted together
 * with those already there.
 */
#include <boost/python.hpp>

#include <algorithm>

#include "datafiles/DecimalNumber.h"
#include "foundation/Utility.h"
#include "mgmt/RIS/RecordReader.h"
#include "mgmt/RIS/System.h"

namespace python = boost::python;

using IPMI::SensorDeviceRecord;

namespace {

// Stored as the lower critical threshold of fans and temperatures alike, whatever value the
// library gives.
constexpr UINT8 LOWER_LIMIT = 10;

/// The low 8 bits of a number.
Optional<UINT8> lowByte(const python::object& value) {
    // For example, 300 becomes 44 and -1 becomes 255. Without a number the result is empty, not 0.
    const Optional<int> number = extractPython<int>(value);
    Optional<UINT8> byte;
    if (number.valid()) byte = static_cast<UINT8>(number.get());
    return byte;
}

void readLowerLimit(const python::object& value, SensorDeviceRecord& record) {
    lowByte(value);  // a number out of range is reported, all others give way
    record.thresholds.lowerCritical = LOWER_LIMIT;
}

// A missing limit is passed on as empty here, whereas readTemperatureLimit() puts 0xFF in its
// place.
void readFanLimit(const python::object& value, SensorDeviceRecord& record) {
    record.thresholds.upperCritical = lowByte(value);
}

// A limit of 95 is stored as 95; 0 or no number at all gives 0xFF.
void readTemperatureLimit(const python::object& value, SensorDeviceRecord& record) {
    const Optional<int> limit = extractPython<int>(value);
    record.thresholds.upperCritical =
        limit.valid() && limit.get() != 0 ? static_cast<UINT8>(limit.get()) : UINT8(0xFF);
}

void readState(const python::object& value, SensorDeviceRecord& record) {
    std::string state;
    // Without a text both flags stay as they were. Otherwise they are opposites, and only the
    // exact word "Enabled" makes the reading available.
    if (!readIfText(value, state)) return;
    record.readingAvailable = state == "Enabled";
    record.scanningDisabled = state != "Enabled";
}

void readPresence(const python::object& value, SensorDeviceRecord& record) {
    readState(value, record);
    // For fans this flag repeats the presence and says nothing about a threshold. It copies what
    // readState() has just settled, so it must come second.
    record.atOrBelowLowerNonCritical = record.readingAvailable;
}

// True stands for "OK" here, so the flag must not be taken for a comparison with the lower limit.
void readHealth(const python::object& value, SensorDeviceRecord& record) {
    record.atOrBelowLowerCritical = extractPythonString(value) == "OK";
}

void ignore(const python::object&, SensorDeviceRecord&) {}

constexpr Attribute<SensorDeviceRecord> TEMPERATURE_ATTRIBUTES[] = {
    {"sensor_number", into<&SensorDeviceRecord::sensorNumber, lowByte>},
    {"reading", into<&SensorDeviceRecord::rawReading, lowByte>},
    {"name", into<&SensorDeviceRecord::sensorID_String>},
    {"units", into<&SensorDeviceRecord::sensorUnitsName>},
    {"lower_threshold_critical", readLowerLimit},
    {"upper_threshold_critical", readTemperatureLimit},
    {"context", ignore},
    {"state", readState},
};

constexpr Attribute<SensorDeviceRecord> FAN_ATTRIBUTES[] = {
    {"reading", into<&SensorDeviceRecord::rawReading, lowByte>},
    {"name", into<&SensorDeviceRecord::sensorID_String>},
    {"units", into<&SensorDeviceRecord::sensorUnitsName>},
    {"lower_threshold_critical", readLowerLimit},
    {"upper_threshold_critical", readFanLimit},
    {"state", readPresence},
    {"health", readHealth},
};

// The index counts from 0, the sensorIndex from 1: the first sensor has recordID 0 and sensorIndex
// 1. The values kept in a byte wrap around, so index 255 gives sensorIndex 0.
SensorDeviceRecord createSensor(UINT16 index) {
    SensorDeviceRecord sensor;
    sensor.recordID = index;
    sensor.entityInstance = static_cast<UINT8>(index);
    sensor.sensorType = 1;
    sensor.readingType = 10;
    sensor.sensorUnits = 1;
    sensor.nextRecordID = 1;
    sensor.sensorIndex = static_cast<UINT8>(index + 1);
    return sensor;
}

}  // namespace

EventStatus System::getTemperatureSensors(IPMI::SensorDeviceRecords& sensors) {
    sensors.clear();
    return call(
        {.signature = "virtual EventStatus System::getTemperatureSensors(IPMI::SensorDeviceRecords&)",
         .method = "component_metrics",
         .statusLine = "statusCode = boost::python::extract<int>(temperatureSensorsMethodReturn[0].attr("
                       "status_code))"},
        [&](const python::object& payload) {
            return readIfList(payload, [&](const python::object& entry) {
                SensorDeviceRecord sensor = createSensor(static_cast<UINT16>(sensors.size()));
                readAttributes(entry, TEMPERATURE_ATTRIBUTES, sensor);
                sensors.push_back(sensor);
            });
        });
}

EventStatus System::getFanSensorDeviceRecords(IPMI::SensorDeviceRecords& fans) {
    // Fans already in the list don't count for the position: with four of them there, the first
    // new one still gets index 0.
    const std::size_t before = fans.size();
    return call(
        {.signature = "virtual EventStatus System::getFanSensorDeviceRecords(IPMI::SensorDeviceRecords&)",
         .method = "temperature_fan_metrics",
         .statusLine =
             "statusCode = boost::python::extract<int>(fanSensorsMethodReturn[0].attr(status_code))",
         .refusalIsFailure = true},
        [&](const python::object& payload) {
            const bool isList = readIfList(payload, [&](const python::object& entry) {
                SensorDeviceRecord fan = createSensor(static_cast<UINT16>(fans.size() - before));
                // FAN_ATTRIBUTES has no sensor number, so the position serves instead. It is
                // copied before the name can replace sensorIndex: a third fan named "Fan 7" ends
                // with sensorNumber 3 and sensorIndex 7.
                fan.sensorNumber = fan.sensorIndex;
                readAttributes(entry, FAN_ATTRIBUTES, fan);
                const std::string number = Utility::ExtractFirstIntegerNumber(fan.sensorID_String);
                if (!number.empty()) fan.sensorIndex = static_cast<UINT8>(parseDecimalNumber<UINT32>(number));
                fans.push_back(fan);
            });
            // Sorts the earlier fans as well, so positions the caller remembers may no longer fit.
            // Fans that compare equal can end up in either order.
            if (isList) std::sort(fans.begin(), fans.end());
            return isList;
        });
}
