// The sensor data records (SDRs): which ones a controller has, and one of them.
#include <algorithm>
#include <iterator>

#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/IPMI_Operations.h"
#include "hwaccess/IPMI/StringValues.h"

namespace IPMI {

namespace {

std::string describe(UINT16 recordID) {
    return " : recordID=" + std::to_string(recordID);
}

/// Whatever stops the getters becomes one event that names the record.
void decode(EventStatus& status, UINT16 recordID, const boost::function<void()>& readGetters) {
    const EventStatus decoding =
        guardOperation("IPMI::IPMI_Operations::getSDR_Record", [&](EventStatus&) { readGetters(); });
    if (decoding.hasFailureEvents()) status.append(Evt::sdrReadingFailure + Msg::recordID_N % recordID);
}

void fill(SensorDeviceRecord& record, const SDR_Command& command) {
    record.sensorNumber = command.getSensorNumber();
    record.entityID = command.getEntityID();
    record.entityInstance = command.getEntityInstance();
    record.entityName = StringValues::getEntityId(record.entityID);
    record.sensorType = command.getSensorType();
    record.readingType = command.getReadingType();
    record.sensorUnits = command.getSensorUnits();
    record.sensorUnitsName = StringValues::getSensorUnit(record.sensorUnits);
    record.nextRecordID = command.getNextRecordID();
    record.sensorID_String = command.getSensorID_String();
    record.sensorOwnerID = command.getSensorOwnerID();
    record.sensorOwnerLUN = command.getSensorOwnerLUN();
    record.sensorChannel = command.getSensorChannel();
}

void fill(FRUDeviceLocatorRecord& record, const SDR_Command& command) {
    const SDR_Response response = command.getSDR_Response();
    record.recordID = command.getRecordID();
    record.recordType = command.getRecordType();
    record.nextRecordID = command.getNextRecordID();
    record.fruDeviceID = command.getFruID();
    std::copy_n(response.record + 16, std::size(record.deviceID_String), record.deviceID_String);
    record.deviceID_StringTypeLength = response.record[15];
}

}  // namespace

SDR_CommandPtr IPMI_Operations::createSDR_Command(bool isDeviceSDR, UINT16 recordID) {
    if (isDeviceSDR) return commandFactory->createGetDeviceSDR_Command(transport, recordID);
    return commandFactory->createGetSDR_Command(transport, recordID);
}

EventStatus IPMI_Operations::readSensorRecord(bool isDeviceSDR, UINT16 recordID, SensorDeviceRecord& record) {
    return runOperation(
        isDeviceSDR ? "getDeviceSDR_Record" : "getSDR_Record", "UINT16, IPMI::SensorDeviceRecord&",
        [&](EventStatus& status) {
            const SDR_CommandPtr command = createSDR_Command(isDeviceSDR, recordID);
            status.append(command->execute());
            record.recordID = command->getRecordID();
            decode(status, recordID, [&] { fill(record, *command); });
        },
        describe(recordID));
}

EventStatus IPMI_Operations::getSDR_Record(UINT16 recordID, SensorDeviceRecord& record) {
    return readSensorRecord(false, recordID, record);
}

EventStatus IPMI_Operations::getDeviceSDR_Record(UINT16 recordID, SensorDeviceRecord& record) {
    return readSensorRecord(true, recordID, record);
}

EventStatus IPMI_Operations::getSDR_Record(UINT16 recordID, FRUDeviceLocatorRecord& record) {
    return runOperation(
        "getSDR_Record", "UINT16, IPMI::FRUDeviceLocatorRecord&",
        [&](EventStatus& status) {
            const SDR_CommandPtr command = createSDR_Command(false, recordID);
            status.append(command->execute());
            decode(status, recordID, [&] {
                fill(record, *command);
                dbg::info(0) << "IPMI::IPMI_Operations::getSDR_Record" << describe(recordID)
                             << " record:" << std::to_string(record.recordType)
                             << " Next RecordID: " << std::to_string(record.nextRecordID) << std::endl;
            });
        },
        describe(recordID));
}

bool IPMI_Operations::isDeviceSDR_Supported() {
    bool isSupported = false;
    const EventStatus asking =
        guardOperation("bool IPMI::IPMI_Operations::isDeviceSDR_Supported()", [&](EventStatus& status) {
            const GetDeviceID_CommandPtr device = commandFactory->createGetDeviceID_Command(transport);
            device->execute();
            isSupported = device->isDeviceSDR_Supported();
            SensorDeviceRecord first;
            if (isSupported) status.append(getDeviceSDR_Record(FIRST_SDR_RECORD, first));
        });
    if (asking.hasFailureEvents()) isSupported = false;
    dbg::info(0) << "isDeviceSDR_Supported() is " << isSupported << std::endl;
    return isSupported;
}

}  // namespace IPMI
