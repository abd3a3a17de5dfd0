// A device on an I2C segment: an energy pack (device type 0) or a PMBus device (type 234).
#pragma once

#include "smbios/DecodedStructure.h"

class I2CDeviceAdditionalInfo : public DecodedStructure<234> {
public:
    I2CDeviceAdditionalInfo() = default;
    I2CDeviceAdditionalInfo(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                            const DecimalString& version);

    Optional<UINT16> getType228Handle() const { return get("type228Handle"); }
    Optional<UINT8> getI2C_Address() const { return get("i2cAddress"); }
    Optional<UINT8> getDeviceType() const { return get("deviceType"); }

    // Energy packs only.
    Optional<UINT8> getTorvelVersion() const { return get("torvelVersion"); }
    Optional<UINT8> getFRU_Address() const { return get("fruAddress"); }
    Optional<UINT16> getLoadCapacity() const { return get("loadCapacity"); }
    Optional<UINT16> getTotalRequestedLoad() const { return get("totalRequestedLoad"); }
    Optional<UINT8> getInfo() const { return get("info"); }
    Optional<UINT8> getReserved() const { return get("reserved"); }
};
