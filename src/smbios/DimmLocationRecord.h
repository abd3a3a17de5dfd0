// Where a memory module is (type 202).
#pragma once

#include "smbios/DecodedStructure.h"

class DimmLocationRecord : public DecodedStructure<202> {
public:
    DimmLocationRecord() = default;
    DimmLocationRecord(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                       const DecimalString& version);

    Optional<UINT16> getType17Handle() const { return get("type17Handle"); }
    Optional<UINT8> getBoardNumber() const { return get("boardNumber"); }
    Optional<UINT8> getDimmNumber() const { return get("dimmNumber"); }
    Optional<UINT8> getProcessorNumber() const { return get("processorNumber"); }
    Optional<UINT8> getLogicalDimmNumber() const { return get("logicalDimmNumber"); }
    Optional<std::string> getUefiDevicePath() const { return get("uefiDevicePath"); }
    Optional<std::string> getUefiDeviceStructure() const { return get("uefiDeviceStructure"); }
    Optional<std::string> getDeviceName() const { return get("deviceName"); }
    Optional<UINT8> getMemoryControllerNumber() const { return get("memoryControllerNumber"); }
    Optional<UINT8> getMemoryChannelNumber() const { return get("memoryChannelNumber"); }
    Optional<UINT8> getIeDimmNumber() const { return get("ieDimmNumber"); }
    Optional<UINT8> getIePldmSensorId() const { return get("iePldmSensorId"); }
    Optional<UINT16> getVendorIdCode() const { return get("vendorIdCode"); }
    Optional<UINT16> getDeviceIdCode() const { return get("deviceIdCode"); }
    Optional<UINT16> getSubsystemControllerVendorId() const { return get("subsystemControllerVendorId"); }
    Optional<UINT16> getSubsystemControllerDeviceId() const { return get("subsystemControllerDeviceId"); }
    Optional<UINT8> getBestInterleavedSet() const { return get("bestInterleavedSet"); }
    Optional<std::string> getPartNumber() const { return get("partNumber"); }
    Optional<UINT8> getDimmIndexPerChannel() const { return get("dimmIndexPerChannel"); }
};
