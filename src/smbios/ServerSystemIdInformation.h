// The maker's identifier of the server model (type 195).
#pragma once

#include "smbios/DecodedStructure.h"

class ServerSystemIdInformation : public DecodedStructure<195> {
public:
    ServerSystemIdInformation() = default;
    ServerSystemIdInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                              const DecimalString& version);

    Optional<std::string> getServerSystemId() const { return get("stringHandle"); }
    Optional<UINT8> getPlatformIdLow() const { return get("platformIdLow"); }
    Optional<UINT8> getPlatformIdHigh() const { return get("platformIdHigh"); }
};
