// A segment of the I2C buses (type 228).
#pragma once

#include "smbios/DecodedStructure.h"

class I2CDeviceInfo : public DecodedStructure<228> {
public:
    I2CDeviceInfo() = default;
    I2CDeviceInfo(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                  const DecimalString& version);

    Optional<UINT8> getI2CSegmentNumber() const { return get("i2cSegmentNumber"); }
    Optional<UINT8> getI2CMux() const { return get("i2cMux"); }
    Optional<UINT8> getI2CAddress() const { return get("i2cAddress"); }
    Optional<UINT8> getReserved1() const { return get("reserved1"); }
    Optional<UINT8> getMaskRegisterToClear() const { return get("maskRegisterToClear"); }
    Optional<UINT8> getMaskRegisterToSet() const { return get("maskRegisterToSet"); }
    Optional<UINT8> getReserved2() const { return get("reserved2"); }
    Optional<UINT8> getParentSegment() const { return get("parentSegment"); }
    Optional<UINT8> getSegmentInformation() const { return get("segmentInformation"); }
    Optional<UINT8> getReserved3() const { return get("reserved3"); }
};
