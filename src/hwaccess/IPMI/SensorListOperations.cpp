// The sensors of a kind, each with what it reports now.
#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/IPMI_Operations.h"

namespace IPMI {

namespace {

constexpr UINT8 TEMPERATURE_SENSOR_TYPE = 0x01;
constexpr UINT8 POWER_METER_SENSOR_TYPE = 0x03;  // they are reported as sensors of a current
constexpr UINT8 FAN_SENSOR_TYPE = 0x04;
constexpr UINT8 POWER_SUPPLY_SENSOR_TYPE = 0x08;

constexpr UINT8 INVALID_ENTITY_INSTANCE_BIT = 0x80;

bool isListed(const SensorDeviceRecord& record, UINT8 sensorType) {
    return record.sensorType == sensorType && !(record.entityInstance & INVALID_ENTITY_INSTANCE_BIT) &&
           record.sensorNumber != RESERVED_SENSOR_NUMBER;
}

EventStatus listSensors(IPMI_Operations& operations, const char* operation, UINT8 sensorType,
                        bool indexByInstance, SensorDeviceRecords& records) {
    return runOperation(operation, "IPMI::SensorDeviceRecords&", [&](EventStatus& status) {
        status.append(operations.getSensorDeviceRecordsByType(sensorType, records, indexByInstance));
    });
}

}  // namespace

EventStatus IPMI_Operations::getSensorDeviceRecordsByType(UINT8 sensorType, SensorDeviceRecords& records,
                                                          bool indexByInstance) {
    const auto complete = [&](SensorDeviceRecord& record) {
        readSensor(record);
        const EventStatus asking =
            guardOperation("IPMI::IPMI_Operations::getSensorDeviceRecordsByType", [&](EventStatus& status) {
                status.append(executeGetThresholdsCommand(record.sensorNumber, record.entityID));
            });
        if (asking.hasFailureEvents())
            dbg::info(0) << "Error retrieving sensor thresholds for Sensor Type: "
                         << std::to_string(sensorType) << std::endl;
        else
            record.thresholds = thresholds[record.sensorNumber];
    };
    return runOperation(
        "getSensorDeviceRecordsByType", "UINT8, IPMI::SensorDeviceRecords&, bool",
        [&](EventStatus& status) {
            const bool isDeviceSDR = isDeviceSDR_Supported();
            UINT8 count = 0;
            status = walkSDR_Records<SensorDeviceRecord>(
                [&](UINT16 recordID, SensorDeviceRecord& record) {
                    return readSensorRecord(isDeviceSDR, recordID, record);
                },
                [&](SensorDeviceRecord& record) {
                    if (!isListed(record, sensorType)) return;
                    complete(record);
                    record.sensorIndex = indexByInstance ? record.entityInstance : ++count;
                    records.push_back(record);
                });
            dbg::info(0) << "EventStatus IPMI::IPMI_Operations::getSensorDeviceRecordsByType(UINT8, "
                            "IPMI::SensorDeviceRecords&, bool)Result: size="
                         << std::to_string(records.size()) << std::endl;
        },
        " : sensorType=" + std::to_string(sensorType));
}

EventStatus IPMI_Operations::getPowerSupplyDeviceRecords(SensorDeviceRecords& records) {
    return listSensors(*this, "getPowerSupplyDeviceRecords", POWER_SUPPLY_SENSOR_TYPE, true, records);
}

EventStatus IPMI_Operations::getTemperatureSensorDeviceRecords(SensorDeviceRecords& records) {
    return listSensors(*this, "getTemperatureSensorDeviceRecords", TEMPERATURE_SENSOR_TYPE, false, records);
}

EventStatus IPMI_Operations::getFanSensorDeviceRecords(SensorDeviceRecords& records) {
    return listSensors(*this, "getFanSensorDeviceRecords", FAN_SENSOR_TYPE, true, records);
}

EventStatus IPMI_Operations::getPowerMeterDeviceRecords(SensorDeviceRecords& records) {
    return listSensors(*this, "getPowerMeterDeviceRecords", POWER_METER_SENSOR_TYPE, false, records);
}

}  // namespace IPMI
