// Where a management controller finds the inventory data of a replaceable unit.
#pragma once

#include <vector>

#include "foundation/Types.h"

namespace IPMI {

/// The identifier of the next record, then the record's bytes in their order.
struct FRUDeviceLocatorRecord {
    UINT16 nextRecordID = 0;
    UINT16 recordID = 0;
    UINT8 sdrVersion = 0;
    UINT8 recordType = 0;
    UINT8 recordLength = 0;
    UINT8 deviceAccessAddress = 0;
    UINT8 fruDeviceID = 0;
    UINT8 accessLUN_BusID = 0;
    UINT8 channelNumber = 0;
    UINT8 reserved = 0;
    UINT8 deviceType = 0;
    UINT8 deviceTypeModifier = 0;
    UINT8 fruEntityID = 0;
    UINT8 fruEntityInstance = 0;
    UINT8 oem = 0;
    UINT8 deviceID_StringTypeLength = 0;
    UINT8 deviceID_String[16] = {};  // not terminated when it fills the field
};

typedef std::vector<FRUDeviceLocatorRecord> FRUDeviceLocatorRecords;

}  // namespace IPMI
