// Ties a slot and an I2C record to the device in them (type 203).
#pragma once

#include "smbios/DecodedStructure.h"

class DeviceCorrelationRecord : public DecodedStructure<203> {
public:
    DeviceCorrelationRecord() = default;
    DeviceCorrelationRecord(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                            const DecimalString& version);

    Optional<UINT16> getType9Handle() const { return get("deviceHandle"); }
    Optional<UINT16> getType228Handle() const { return get("smbusHandle"); }
    Optional<UINT16> getVendorID() const { return get("vendorID"); }
    Optional<UINT16> getDeviceID() const { return get("deviceID"); }
    Optional<UINT16> getSubsystemVendorID() const { return get("subsystemVendorID"); }
    Optional<UINT16> getSubsystemDeviceID() const { return get("subsystemDeviceID"); }
    Optional<UINT8> getClassCode() const { return get("classCode"); }
    Optional<UINT8> getSubClassCode() const { return get("subClassCode"); }
    Optional<UINT8> getBay() const { return get("bay"); }
    Optional<UINT8> getEnclosure() const { return get("enclosure"); }
    Optional<std::string> getUEFI_Location() const { return get("uefiLocation"); }
};
