// The trusted platform module (type 224).
#pragma once

#include "smbios/DecodedStructure.h"

class TPM_Information : public DecodedStructure<224> {
public:
    TPM_Information() = default;
    TPM_Information(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                    const DecimalString& version);

    Optional<UINT8> getPresent() const { return get("present"); }
    Optional<UINT8> getOptionROM_Measuring() const { return get("optionROM_Measuring"); }
    Optional<UINT8> getDisableReason() const { return get("disableReason"); }
    Optional<UINT8> getErrorCondition() const { return get("errorCondition"); }
    Optional<UINT8> getTrustedModuleType() const { return get("trustedModuleType"); }
    Optional<SMBIOS_StructureHandle> getFwVersionhandle() const { return get("fwVersionhandle"); }
    Optional<UINT16> getChipIdentifier() const { return get("chipIdentifier"); }
};
