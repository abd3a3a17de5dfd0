// A power supply's bay (type 39).
#pragma once

#include "smbios/DecodedStructure.h"

class SystemPowerSupply : public DecodedStructure<39> {
public:
    SystemPowerSupply() = default;
    SystemPowerSupply(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                      const DecimalString& version);

    Optional<UINT8> getPowerUnitGroup() const { return get("powerUnitGroup"); }
    Optional<std::string> getLocation() const { return get("location"); }
    Optional<std::string> getDeviceName() const { return get("deviceName"); }
    Optional<std::string> getManufacturer() const { return get("manufacturer"); }
    Optional<std::string> getSerialNumber() const { return get("serialNumber"); }
    Optional<std::string> getAssetTagNumber() const { return get("assetTagNumber"); }
    Optional<std::string> getModelPartNumber() const { return get("modelPartNumber"); }
    Optional<std::string> getRevisionLevel() const { return get("revisionLevel"); }
    Optional<UINT16> getMaxPowerCapacity() const { return get("maxPowerCapacity"); }
    Optional<bool> isHotReplaceable() const { return get("hotReplaceable"); }
    Optional<bool> isPresent() const { return get("present"); }
    Optional<bool> isUnpluggedFromWall() const { return get("unpluggedFromWall"); }
    Optional<UINT8> getDMTF_InputVoltageRangeSwitching() const {
        return get("dmtfInputVoltageRangeSwitching");
    }
    Optional<UINT8> getStatus() const { return get("status"); }
    Optional<UINT8> getDMTF_PowerSupplyType() const { return get("dmtfPowerSupplyType"); }
    Optional<UINT16> getInputVoltageProbeHandle() const { return get("inputVoltageProbeHandle"); }
    Optional<UINT16> getCoolingDeviceHandle() const { return get("coolingDeviceHandle"); }
    Optional<UINT16> getInputCurrentProbeHandle() const { return get("inputCurrentProbeHandle"); }
};
