// What a sensor reports now, and its thresholds.
#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/ConstantThresholdValues.h"
#include "hwaccess/IPMI/IPMI_Operations.h"

namespace IPMI {

namespace {

constexpr UINT8 OWN_CONTROLLER = 0x20;
constexpr UINT8 ANALOG_READING_TYPE = 0x01;  // all others are discrete
constexpr int RETRIES = 4;
constexpr unsigned int DEFAULTWAIT = 5000;  // milliseconds

}  // namespace

GetSensorReadingCommandPtr IPMI_Operations::createReadingCommand(UINT8 sensorNumber, UINT8 ownerID, UINT8 lun,
                                                                 UINT8 channel) {
    return commandFactory->createGetSensorReadingCommand(
        ownerID == OWN_CONTROLLER ? transport : transportFactory->createIPMB(ownerID, lun, channel),
        sensorNumber);
}

/// Asks up to four times, with a pause after each answer that isn't one.
EventStatus IPMI_Operations::awaitReading(GetSensorReadingCommand& command, const std::string& place,
                                          const boost::function<bool()>& isAnswered) {
    EventStatus status;
    for (int pending = RETRIES; pending > 0; --pending) {
        dbg::info(0)
            << place
            << "\nAbout to execute get sensor reading command, pending retries( default retries: 4 ): "
            << std::to_string(pending) << std::endl;
        status.append(command.execute());
        if (status.hasFailureEvents() || isAnswered()) break;
        dbg::info(0) << "\nSensor reading was unavailable.\n" << std::endl;
        timeOperations->sleepMilliseconds(DEFAULTWAIT);
    }
    return status;
}

EventStatus IPMI_Operations::getSensorReading(UINT16 recordID, UINT8 sensorNumber, double& reading) {
    const auto read = [&](EventStatus& status) {
        const bool isDeviceSDR = isDeviceSDR_Supported();
        const SDR_CommandPtr description = createSDR_Command(isDeviceSDR, recordID);
        const EventStatus describing = description->execute();
        if (!isDeviceSDR) status.append(describing);
        const UINT8 describedNumber = description->getSensorNumber();
        const UINT8 ownerID = description->getSensorOwnerID();
        const UINT8 lun = description->getSensorOwnerLUN();
        const UINT8 channel = description->getSensorChannel();
        dbg::info(0) << "deviceSDR_Supported " << (isDeviceSDR ? "true " : "false  ")
                     << "sensorNumberFromCommand:" << std::to_string(describedNumber)
                     << " sensorOwnerIDFromCommand:" << std::to_string(ownerID)
                     << " sensorOwnerLUNFromCommand:" << std::to_string(lun)
                     << " sensorChannelFromCommand:" << std::to_string(channel) << std::endl;
        if (describedNumber != sensorNumber) {
            status.append(Evt::sensorNumberMismatch +
                          Msg::sensorNumberMismatchValues % sensorNumber % describedNumber);
            return;
        }

        const GetSensorReadingCommandPtr command = createReadingCommand(sensorNumber, ownerID, lun, channel);
        status.append(awaitReading(*command, "", [&] { return command->isReadingAvailable(); }));
        const Event unavailable = Evt::sensorReadingUnavailable + Msg::sensorN % sensorNumber;
        if (command->isSensorScanningDisabled())
            status.append(Evt::sensorScanningDisabled + Msg::sensorN % sensorNumber);
        if (!command->isReadingAvailable()) status.append(unavailable);

        if (status.hasFailureEvents()) {
            status.append(unavailable);
        } else if (isDeviceSDR && description->getReadingType() != ANALOG_READING_TYPE) {
            reading = command->getDiscreteSensorReading();
        } else {
            const UINT8 rawReading = command->getSensorReading();
            dbg::info(0)
                << "virtual EventStatus IPMI::IPMI_Operations::getSensorReading(UINT16, UINT8, double&)"
                << "Reading From Get Sensor Reading Command: " << std::to_string(rawReading) << std::endl;
            ByteVector response;
            description->getSDR_DataBuffer(response);
            reading = sensorReadingHelper->getComputedReading(response, rawReading);
        }
    };
    return runOperation(
        "getSensorReading", "UINT16, UINT8, double&",
        [&](EventStatus& status) {
            read(status);
            dbg::info(0)
                << "virtual EventStatus IPMI::IPMI_Operations::getSensorReading(UINT16, UINT8, double&)"
                << "Result: " << reading << std::endl;
        },
        " : recordID=" + std::to_string(recordID) + " , sensorNumber=" + std::to_string(sensorNumber));
}

void IPMI_Operations::readSensor(SensorDeviceRecord& record) {
    const EventStatus status =
        guardOperation("void IPMI::IPMI_Operations::readSensor", [&](EventStatus& status) {
            const GetSensorReadingCommandPtr command = createReadingCommand(
                record.sensorNumber, record.sensorOwnerID, record.sensorOwnerLUN, record.sensorChannel);
            bool isAnswered = false;
            status.append(awaitReading(*command, "SensorReadingOperations.cpp", [&] {
                return isAnswered = command->isSensorScanningDisabled() || command->isReadingAvailable();
            }));
            if (!isAnswered) return;
            record.scanningDisabled = command->isSensorScanningDisabled();
            record.rawReading = command->getSensorReading();
            record.readingAvailable = command->isReadingAvailable();
            record.atOrBelowLowerNonCritical = command->isSensorLessOrEqualLowerNonCriticalThreshold();
            record.atOrBelowLowerCritical = command->isSensorLessOrEqualLowerCriticalThreshold();
        });
    if (!status.hasFailureEvents()) return;
    record.scanningDisabled = 1;
    dbg::info(0) << "Error retrieving sensor reading for Sensor Type: " << std::to_string(record.sensorType)
                 << " Sensor Number " << std::to_string(record.sensorNumber) << std::endl;
}

EventStatus IPMI_Operations::executeGetThresholdsCommand(UINT8 sensorNumber, UINT8 entityID) {
    return logCall("IPMI::IPMI_Operations::executeGetThresholdsCommand", [&] {
        EventStatus status;
        if (thresholds.contains(sensorNumber)) return status;
        const GetSensorThresholdsCommandPtr command =
            commandFactory->createGetSensorThresholdsCommand(transport, sensorNumber);
        status.append(command->execute());
        if (!status.hasFailureEvents()) cacheThresholds(sensorNumber, entityID, *command);
        dbg::info(0)
            << "EventStatus IPMI::IPMI_Operations::executeGetThresholdsCommand(UINT8, UINT8)Result: OK"
            << std::endl;
        return status;
    });
}

void IPMI_Operations::cacheThresholds(UINT8 sensorNumber, UINT8 entityID,
                                      const GetSensorThresholdsCommand& command) {
    SensorThresholds values;
    values.lowerCritical = ConstantThresholdValues::getLowerThresholdsByEntityID(entityID);
    if (!values.lowerCritical.assigned()) values.lowerCritical = command.getLowerCriticalThreshold();
    dbg::info(0) << "thresholdValues.lowerCritical = " << values.lowerCritical << std::endl;
    values.upperCritical = ConstantThresholdValues::getUpperThresholdsByEntityID(entityID);
    if (!values.upperCritical.assigned()) values.upperCritical = command.getUpperCriticalThreshold();
    dbg::info(0) << "thresholdValues.upperCritical = " << values.upperCritical << std::endl;
    thresholds[sensorNumber] = values;
}

EventStatus IPMI_Operations::getThreshold(const std::string& operation, const std::string& name,
                                          Optional<UINT8> SensorThresholds::*kind, UINT8 sensorNumber,
                                          UINT8 entityID, Optional<UINT8>& threshold) {
    const std::string types = "UINT8, UINT8, Optional<unsigned char>&";
    return runOperation(
        operation, types,
        [&](EventStatus& status) {
            executeGetThresholdsCommand(sensorNumber, entityID);
            threshold = thresholds[sensorNumber].*kind;  // a sensor that didn't answer isn't asked again
            if (!threshold.assigned())
                status.append(Evt::sensorThresholdUnreadable + Msg::sensorN % sensorNumber +
                              Msg::sensorThresholdX % name);
            dbg::info(0) << "virtual EventStatus IPMI::IPMI_Operations::" << operation << "(" << types
                         << ")Result: " << threshold << std::endl;
        },
        " : sensorNumber=" + std::to_string(sensorNumber) + " , entityID=" + std::to_string(entityID));
}

EventStatus IPMI_Operations::getSensorLowerThreshold(UINT8 sensorNumber, UINT8 entityID,
                                                     Optional<UINT8>& threshold) {
    return getThreshold("getSensorLowerThreshold", "Lower Non Critical", &SensorThresholds::lowerCritical,
                        sensorNumber, entityID, threshold);
}

EventStatus IPMI_Operations::getSensorUpperThreshold(UINT8 sensorNumber, UINT8 entityID,
                                                     Optional<UINT8>& threshold) {
    return getThreshold("getSensorUpperThreshold", "Upper Non Critical", &SensorThresholds::upperCritical,
                        sensorNumber, entityID, threshold);
}

}  // namespace IPMI
