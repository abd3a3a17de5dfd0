// An extension board (type 245).
#pragma once

#include "smbios/DecodedStructure.h"

class Extension_Board_Inventory_Record_Information : public DecodedStructure<245> {
public:
    Extension_Board_Inventory_Record_Information() = default;
    Extension_Board_Inventory_Record_Information(const ByteVector& formattedArea,
                                                 const std::vector<std::string>& strings,
                                                 const DecimalString& version);

    Optional<UINT8> getExtension_Board_Type() const { return get("boardType"); }

    // Risers only, which are of board type 0.
    Optional<UINT8> getRiser_Position() const { return get("riserPosition"); }
    Optional<UINT8> getRiser_ID() const { return get("riserID"); }
    Optional<UINT8> getRiser_CPLD_Revision() const { return get("riserCPLDRevision"); }
    Optional<std::string> getRiser_Name() const { return get("riser_Name"); }
};
