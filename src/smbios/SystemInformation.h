// The server as a product (type 1).
#pragma once

#include "smbios/DecodedStructure.h"

class SystemInformation : public DecodedStructure<1> {
public:
    SystemInformation() = default;
    SystemInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                      const DecimalString& version);

    Optional<std::string> getManufacturer() const { return get("manufacturer"); }
    Optional<std::string> getProductName() const { return get("productName"); }
    Optional<std::string> getVersion() const { return get("version"); }
    Optional<std::string> getSerialNumber() const { return get("serialNumber"); }
    /// The bytes' decimal numbers, run together.
    Optional<std::string> getUUID() const { return get("uuid"); }
    Optional<UINT8> getWakeupType() const { return get("wakeupType"); }
    Optional<std::string> getSKU_Number() const { return get("skuNumber"); }
    Optional<std::string> getFamily() const { return get("family"); }
};
