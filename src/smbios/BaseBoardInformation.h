// The system board (type 2).
#pragma once

#include "smbios/DecodedStructure.h"

class BaseBoardInformation : public DecodedStructure<2> {
public:
    BaseBoardInformation() = default;
    BaseBoardInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                         const DecimalString& version);

    Optional<std::string> getManufacturer() const { return get("manufacturer"); }
    Optional<std::string> getProduct() const { return get("product"); }
    Optional<std::string> getVersion() const { return get("version"); }
    Optional<std::string> getSerialNumber() const { return get("serialNumber"); }
    Optional<std::string> getAssetTag() const { return get("assetTag"); }
};
