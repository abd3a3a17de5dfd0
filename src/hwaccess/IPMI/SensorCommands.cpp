#include "hwaccess/IPMI/SensorCommands.h"

#include <cstddef>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace IPMI {

namespace {

constexpr UINT8 READING_UNAVAILABLE = 0x20;
constexpr UINT8 SCANNING_ENABLED = 0x40;

std::string getConstructor(const std::string& className) {
    return "IPMI::" + className + "::" + className + "(IPMI::TransportPtr, UINT8)";
}

}  // namespace

SensorCommand::SensorCommand(const std::string& className, const TransportPtr& transport, UINT8 sensorNumber)
    : Command(getConstructor(className).c_str(), transport), sensorNumber(sensorNumber) {
    if (sensorNumber == RESERVED_SENSOR_NUMBER)
        throw err::SoftwareInvalidArgument(getConstructor(className), "The value is reserved", "sensorNumber",
                                           "0xFF");
}

GetSensorReadingCommand::GetSensorReadingCommand(TransportPtr transport, UINT8 sensorNumber)
    : SensorCommand("GetSensorReadingCommand", transport, sensorNumber) {}

EventStatus GetSensorReadingCommand::execute() {
    SensorReadingRequest request = {getSensorNumber()};
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    const EventStatus status = exchange("IPMI::GetSensorReadingCommand::execute", SENSOR_NETFN,
                                        SENSOR_READING_COMMAND_CODE, requestBytes, responseBytes);
    dbg::info(0) << "Sensor Reading Response Buffer: \n"
                 << Utility::hexdump(responseBytes.begin(), responseBytes.end(), true, 16) << std::endl;
    return status;
}

const SensorReadingResponse& GetSensorReadingCommand::answer(const char* getter) const {
    checkValid(getter);
    return response;
}

UINT8 GetSensorReadingCommand::getSensorReading() const {
    return answer("virtual UINT8 IPMI::GetSensorReadingCommand::getSensorReading()").reading;
}

UINT8 GetSensorReadingCommand::getDiscreteSensorReading() const {
    return answer("virtual UINT8 IPMI::GetSensorReadingCommand::getDiscreteSensorReading()").comparisons;
}

bool GetSensorReadingCommand::isReadingAvailable() const {
    return !(answer("virtual bool IPMI::GetSensorReadingCommand::isReadingAvailable()").state &
             READING_UNAVAILABLE);
}

bool GetSensorReadingCommand::isSensorScanningDisabled() const {
    return !(answer("virtual bool IPMI::GetSensorReadingCommand::isSensorScanningDisabled()").state &
             SCANNING_ENABLED);
}

GetSensorThresholdsCommand::GetSensorThresholdsCommand(TransportPtr transport, UINT8 sensorNumber)
    : SensorCommand("GetSensorThresholdsCommand", transport, sensorNumber) {}

EventStatus GetSensorThresholdsCommand::execute() {
    SensorThresholdsRequest request = {getSensorNumber()};
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    return exchange("IPMI::GetSensorThresholdsCommand::execute", SENSOR_NETFN, SENSOR_THRESHOLDS_COMMAND_CODE,
                    requestBytes, responseBytes);
}

Optional<UINT8> GetSensorThresholdsCommand::getThreshold(const std::string& name, unsigned int index) const {
    const std::string getter =
        "virtual Optional<unsigned char> IPMI::GetSensorThresholdsCommand::get" + name + "Threshold()";
    checkValid(getter);
    const bool hasCome = getResponseLength() > offsetof(SensorThresholdsResponse, thresholds) + index;
    const bool isReadable = hasCome && response.readable >> index & 1;
    const UINT8 value = response.thresholds[index];
    const std::string field =
        " response." + std::string(1, char(name[0] | 0x20)) + name.substr(1) + "Threshold";
    dbg::info(0) << getter << field << "Readable =  " << isReadable << field << " = " << std::to_string(value)
                 << std::endl;
    Optional<UINT8> threshold;
    if (isReadable) threshold = value;
    return threshold;
}

Optional<UINT8> GetSensorThresholdsCommand::getLowerNonCriticalThreshold() const {
    return getThreshold("LowerNonCritical", 0);
}

Optional<UINT8> GetSensorThresholdsCommand::getLowerCriticalThreshold() const {
    return getThreshold("LowerCritical", 1);
}

Optional<UINT8> GetSensorThresholdsCommand::getLowerNonRecoverableThreshold() const {
    return getThreshold("LowerNonRecoverable", 2);
}

Optional<UINT8> GetSensorThresholdsCommand::getUpperNonCriticalThreshold() const {
    return getThreshold("UpperNonCritical", 3);
}

Optional<UINT8> GetSensorThresholdsCommand::getUpperCriticalThreshold() const {
    return getThreshold("UpperCritical", 4);
}

Optional<UINT8> GetSensorThresholdsCommand::getUpperNonRecoverableThreshold() const {
    return getThreshold("UpperNonRecoverable", 5);
}

}  // namespace IPMI
