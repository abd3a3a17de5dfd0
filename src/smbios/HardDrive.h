// A drive of the server (type 242).
#pragma once

#include "smbios/DecodedStructure.h"

class HardDrive : public DecodedStructure<242> {
public:
    HardDrive() = default;
    HardDrive(const ByteVector& formattedArea, const std::vector<std::string>& strings,
              const DecimalString& version);

    Optional<UINT16> getCorrelationHandle() const { return get("correlationHandle"); }
    Optional<UINT8> getDriveType() const { return get("driveType"); }
    Optional<UINT32> getCapacity() const { return get("capacity"); }
    Optional<std::string> getSerial() const { return get("serial"); }
    Optional<std::string> getModel() const { return get("model"); }
    Optional<std::string> getFW_Rev() const { return get("fwRev"); }
    Optional<std::string> getHardDriveLocator() const { return get("uefiDevicePath"); }
};
