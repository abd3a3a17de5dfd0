// A processor cache (type 7).
#pragma once

#include "smbios/DecodedStructure.h"

class CacheInformation : public DecodedStructure<7> {
public:
    CacheInformation() = default;
    CacheInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                     const DecimalString& version);

    Optional<std::string> getSocketDesignation() const { return get("socketDesignation"); }
    /// 0 for a level-1 cache.
    Optional<UINT16> getCacheLevel() const { return get("cacheLevel"); }
    Optional<bool> isCacheSocketed() const { return get("cacheSocketed"); }
    Optional<UINT16> getLocation() const { return get("location"); }
    Optional<bool> isEnabled() const { return get("enabled"); }
    Optional<UINT16> getOperationalMode() const { return get("operationalMode"); }
    /// Sizes count units of 1 kB where the granularity is 0, of 64 kB where it is 1.
    Optional<UINT16> getMaximumSize() const { return get("maximumSize"); }
    Optional<UINT16> getMaximumSizeGranularity() const { return get("maximumSizeGranularity"); }
    Optional<UINT16> getInstalledSize() const { return get("installedSize"); }
    Optional<UINT16> getInstalledSizeGranularity() const { return get("installedSizeGranularity"); }
    Optional<UINT16> getSupportedSRAM_Types() const { return get("supportedSRAM_Types"); }
    Optional<UINT16> getCurrentSRAM_Type() const { return get("currentSRAM_Type"); }
    Optional<UINT8> getCacheSpeed() const { return get("cacheSpeed"); }
    Optional<UINT8> getErrorCorrectionType() const { return get("errorCorrectionType"); }
    Optional<UINT8> getSystemCacheType() const { return get("systemCacheType"); }
    Optional<UINT8> getAssociativity() const { return get("associativity"); }
};
