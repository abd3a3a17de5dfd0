// An expansion slot (type 9).
#pragma once

#include "smbios/DecodedStructure.h"

class SystemSlot : public DecodedStructure<9> {
public:
    SystemSlot() = default;
    SystemSlot(const ByteVector& formattedArea, const std::vector<std::string>& strings,
               const DecimalString& version);

    Optional<std::string> getSlotDesignation() const { return get("slotDesignation"); }
    Optional<UINT8> getSlotType() const { return get("slotType"); }
    Optional<UINT8> getSlotDataBusWidth() const { return get("slotDataBusWidth"); }
    Optional<UINT8> getCurrentUsage() const { return get("currentUsage"); }
    Optional<UINT8> getSlotLength() const { return get("slotLength"); }
    Optional<UINT16> getSlotID() const { return get("slotID"); }
    Optional<bool> characteristicsUnknown() const { return get("characteristicsUnknown"); }
    Optional<bool> provides5_0_Volts() const { return get("provides5_0_Volts"); }
    Optional<bool> provides3_3_Volts() const { return get("provides3_3_Volts"); }
    Optional<bool> isShared() const { return get("shared"); }
    Optional<bool> supportsPC_Card16() const { return get("supportsPC_Card16"); }
    Optional<bool> supportsPC_CardBus() const { return get("supportsPC_CardBus"); }
    Optional<bool> supportsZoomVideo() const { return get("supportsZoomVideo"); }
    Optional<bool> supportsModemRingResume() const { return get("supportsModemRingResume"); }
    Optional<bool> supportsPowerManagementEnable() const { return get("supportsPowerManagementEnable"); }
    Optional<bool> supportsHotPlug() const { return get("supportsHotPlug"); }
    Optional<bool> supportsSM_Bus() const { return get("supportsSM_Bus"); }
    Optional<UINT16> getSegmentGroupNumber() const { return get("segmentGroupNumber"); }
    Optional<UINT8> getBusNumber() const { return get("busNumber"); }
    Optional<UINT8> getFunctionNumber() const { return get("functionNumber"); }
    Optional<UINT8> getDeviceNumber() const { return get("deviceNumber"); }
};
