// A sensor of the server, as a management controller describes it.
#pragma once

#include <string>
#include <vector>

#include "foundation/Optional.h"
#include "foundation/Types.h"

namespace IPMI {

struct SensorThresholds {
    Optional<UINT8> lowerCritical;
    Optional<UINT8> upperCritical;
};

struct SensorDeviceRecord {
    UINT8 sensorNumber = 0xFF;
    UINT16 recordID = 0;
    UINT8 entityID = 0;
    UINT8 entityInstance = 0;
    std::string entityName;
    UINT8 sensorType = 0;
    UINT8 readingType = 0;
    UINT8 sensorUnits = 0;
    std::string sensorUnitsName;
    UINT16 nextRecordID = 0;
    SensorThresholds thresholds;
    UINT8 sensorIndex = 0;  // the record's place in a sorted list

    // The last reading. All but the raw byte are flags.
    UINT8 readingAvailable = 0;
    UINT8 scanningDisabled = 0;  // also after a failed reading
    UINT8 rawReading = 0;

    std::string sensorID_String;
    UINT8 sensorOwnerID = 0;
    UINT8 sensorOwnerLUN = 0;
    UINT8 sensorChannel = 0;

    // Flags of the last reading.
    UINT8 atOrBelowLowerNonCritical = 0;
    UINT8 atOrBelowLowerCritical = 0;

    bool operator<(const SensorDeviceRecord& other) const { return sensorIndex < other.sensorIndex; }
};

typedef std::vector<SensorDeviceRecord> SensorDeviceRecords;

}  // namespace IPMI
