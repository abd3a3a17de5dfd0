// Ask a management controller for the current reading of a sensor and for its thresholds.
#pragma once

#include "foundation/Optional.h"
#include "hwaccess/IPMI/Command.h"

namespace IPMI {

constexpr UINT8 RESERVED_SENSOR_NUMBER = 0xFF;  // no sensor

struct SensorReadingRequest {
    UINT8 sensorNumber;
};
struct SensorReadingResponse {
    UINT8 completionCode;
    UINT8 reading;
    UINT8 state;        // bit 5: no reading now; bit 6 clear: the sensor isn't scanned
    UINT8 comparisons;  // a bit for each threshold that is reached; of discrete sensors, states 0 to 7
    UINT8 moreStates;   // of discrete sensors: 8 to 14
};

struct SensorThresholdsRequest {
    UINT8 sensorNumber;
};
struct SensorThresholdsResponse {
    UINT8 completionCode;
    UINT8 readable;  // a bit for each threshold
    UINT8 thresholds[6];
};

/// Throws err::SoftwareInvalidArgument for the reserved sensor number.
class SensorCommand : public Command {
public:
    virtual UINT8 getSensorNumber() const { return sensorNumber; }

protected:
    SensorCommand(const std::string& className, const TransportPtr& transport, UINT8 sensorNumber);

private:
    const UINT8 sensorNumber;
};

class GetSensorReadingCommand : public SensorCommand {
public:
    GetSensorReadingCommand(TransportPtr transport, UINT8 sensorNumber);
    EventStatus execute() override;

    /// The raw byte: the sensor's record tells what it means.
    virtual UINT8 getSensorReading() const;
    virtual UINT8 getDiscreteSensorReading() const;
    virtual bool isReadingAvailable() const;
    virtual bool isSensorScanningDisabled() const;

    // These answer without a good response too.
    virtual bool isSensorLessOrEqualLowerNonCriticalThreshold() const { return response.comparisons & 0x01; }
    virtual bool isSensorLessOrEqualLowerCriticalThreshold() const { return response.comparisons & 0x02; }
    virtual bool isSensorLessOrEqualLowerNonRecoverableThreshold() const {
        return response.comparisons & 0x04;
    }
    virtual bool isSensorMoreOrEqualUpperNonCriticalThreshold() const { return response.comparisons & 0x08; }
    virtual bool isSensorMoreOrEqualUpperCriticalThreshold() const { return response.comparisons & 0x10; }
    virtual bool isSensorMoreOrEqualUpperNonRecoverableThreshold() const {
        return response.comparisons & 0x20;
    }
    virtual bool isSensorState8Asserted() const { return response.moreStates & 0x01; }
    virtual bool isSensorState9Asserted() const { return response.moreStates & 0x02; }

private:
    const SensorReadingResponse& answer(const char* getter) const;

    SensorReadingResponse response = {};
};

/// A threshold that the sensor doesn't have, or doesn't tell, is absent.
class GetSensorThresholdsCommand : public SensorCommand {
public:
    GetSensorThresholdsCommand(TransportPtr transport, UINT8 sensorNumber);
    EventStatus execute() override;

    virtual Optional<UINT8> getLowerNonCriticalThreshold() const;
    virtual Optional<UINT8> getLowerCriticalThreshold() const;
    virtual Optional<UINT8> getLowerNonRecoverableThreshold() const;
    virtual Optional<UINT8> getUpperNonCriticalThreshold() const;
    virtual Optional<UINT8> getUpperCriticalThreshold() const;
    virtual Optional<UINT8> getUpperNonRecoverableThreshold() const;

private:
    Optional<UINT8> getThreshold(const std::string& name, unsigned int index) const;

    SensorThresholdsResponse response = {};
};

typedef boost::shared_ptr<GetSensorReadingCommand> GetSensorReadingCommandPtr;
typedef boost::shared_ptr<GetSensorThresholdsCommand> GetSensorThresholdsCommandPtr;

}  // namespace IPMI
