// A backplane for drives (type 236).
#pragma once

#include "smbios/DecodedStructure.h"

class BackplaneFRU_Information : public DecodedStructure<236> {
public:
    BackplaneFRU_Information() = default;
    BackplaneFRU_Information(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                             const DecimalString& version);

    Optional<UINT8> getI2C_Address() const { return get("i2cAddress"); }
    Optional<UINT16> getBox_Number() const { return get("boxNumber"); }
    Optional<UINT16> getNVRAM_ID() const { return get("nvramID"); }
    Optional<UINT64> getSAS_ExpanderID() const { return get("expanderWWID"); }
    Optional<UINT8> getTotal_Bays() const { return get("totalBays"); }
};
