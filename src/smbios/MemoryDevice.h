// A memory module's socket (type 17).
#pragma once

#include "smbios/DecodedStructure.h"

class MemoryDevice : public DecodedStructure<17> {
public:
    MemoryDevice() = default;
    MemoryDevice(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                 const DecimalString& version);

    Optional<UINT16> getPhysicalMemoryArrayHandle() const { return get("physicalMemoryArrayHandle"); }
    Optional<UINT16> getMemoryErrorInformationHandle() const { return get("memoryErrorInformationHandle"); }
    Optional<UINT16> getTotalWidth() const { return get("totalWidth"); }
    Optional<UINT16> getDataWidth() const { return get("dataWidth"); }
    Optional<UINT16> getSize() const { return get("size"); }
    Optional<UINT8> getFormFactor() const { return get("formFactor"); }
    Optional<UINT8> getDeviceSet() const { return get("deviceSet"); }
    Optional<std::string> getDeviceLocator() const { return get("deviceLocator"); }
    Optional<std::string> bankLocator() const { return get("bankLocator"); }
    Optional<UINT8> getMemoryType() const { return get("memoryType"); }
    Optional<UINT16> getTypeDetail() const { return get("typeDetail"); }
    Optional<UINT16> getSpeed() const { return get("speed"); }
    Optional<std::string> getManufacturer() const { return get("manufacturer"); }
    Optional<std::string> getSerialNumber() const { return get("serialNumber"); }
    Optional<std::string> getAssetTag() const { return get("assetTag"); }
    Optional<std::string> getPartNumber() const { return get("partNumber"); }
    Optional<UINT8> getAttributes() const { return get("attributes"); }
    Optional<UINT32> getExtendedSize() const { return get("extendedSize"); }
    Optional<UINT16> getConfiguredMemoryClockSpeed() const { return get("configuredMemoryClockSpeed"); }
    Optional<UINT16> getMinimumVoltage() const { return get("minimumVoltage"); }
    Optional<UINT16> getMaximumVoltage() const { return get("maximumVoltage"); }
    Optional<UINT16> getConfiguredVoltage() const { return get("configuredVoltage"); }
};
