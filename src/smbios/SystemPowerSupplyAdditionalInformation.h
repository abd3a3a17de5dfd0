// What the maker adds to a type-39 structure: texts, and where the inventory data is (type 230).
#pragma once

#include "smbios/DecodedStructure.h"

class SystemPowerSupplyAdditionalInformation : public DecodedStructure<230> {
public:
    SystemPowerSupplyAdditionalInformation() = default;
    SystemPowerSupplyAdditionalInformation(const ByteVector& formattedArea,
                                           const std::vector<std::string>& strings,
                                           const DecimalString& version);

    Optional<UINT16> getType39Handle() const { return get("type39Handle"); }
    Optional<std::string> getManufacturer() const { return get("manufacturer"); }
    Optional<std::string> getRevisionLevel() const { return get("revisionLevel"); }
    /// 0: the inventory data can't be reached.
    Optional<UINT8> getFRU_AccessMethod() const { return get("fruAccessMethod"); }
    Optional<UINT8> getFRU_I2C_BusNumber() const { return get("bus"); }
    Optional<UINT8> getFRU_I2C_Address() const { return get("address"); }
};
