// The enclosure (type 3).
#pragma once

#include "smbios/DecodedStructure.h"

class SystemEnclosureChassisInformation : public DecodedStructure<3> {
public:
    SystemEnclosureChassisInformation() = default;
    SystemEnclosureChassisInformation(const ByteVector& formattedArea,
                                      const std::vector<std::string>& strings, const DecimalString& version);

    Optional<std::string> getManufacturer() const { return get("manufacturer"); }
    Optional<UINT8> getChassisTypeEnum() const { return get("chassisTypeEnum"); }
    Optional<bool> getChassisLock() const { return get("chassisLock"); }
    Optional<std::string> getVersion() const { return get("version"); }
    Optional<std::string> getSerialNumber() const { return get("serialNumber"); }
    Optional<std::string> getAssetTagNumber() const { return get("assetTag"); }
    Optional<UINT8> getBootUpState() const { return get("bootUpState"); }
    Optional<UINT8> getPowerSupplyState() const { return get("powerSupplyState"); }
    Optional<UINT8> getThermalState() const { return get("thermalState"); }
    Optional<UINT8> getSecurityStatus() const { return get("securityStatus"); }
    Optional<UINT32> getOEMDefined() const { return get("oemDefined"); }
    Optional<UINT8> getHeight() const { return get("height"); }
    Optional<UINT8> getPowerCords() const { return get("powerCords"); }
    Optional<UINT8> getContainedElementCount() const { return get("containedElementsCount"); }
    Optional<UINT8> getContainedElementRecordLength() const { return get("containedElementsRecordLength"); }
    Optional<std::string> getSkuNumber() const { return get("skuNumber"); }
};
