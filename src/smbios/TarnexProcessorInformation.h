// What the server's maker adds to a processor's type-4 structure (type 197).
#pragma once

#include "smbios/DecodedStructure.h"

class TarnexProcessorInformation : public DecodedStructure<197> {
public:
    TarnexProcessorInformation() = default;
    TarnexProcessorInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                               const DecimalString& version);

    Optional<UINT16> getType4Handle() const { return get("type4Handle"); }
    Optional<UINT8> getApicID() const { return get("apicID"); }
    Optional<UINT8> getOemStatus() const { return get("oemStatus"); }
    Optional<UINT8> getPhysicalSlotDesignator() const { return get("physicalSlotDesignator"); }
    Optional<UINT8> getPhysicalSocketDesignator() const { return get("physicalSocketDesignator"); }
    Optional<UINT16> getProcessMaxWattage() const { return get("processMaxWattage"); }
    Optional<UINT32> getX2apicID() const { return get("x2apicID"); }
    Optional<UINT64> getProcessorUUID() const { return get("processorUUID"); }
    Optional<UINT16> getProcessorInterconnectSpeed() const { return get("processorInterconnectSpeed"); }
    /// The bytes' decimal numbers, run together.
    Optional<std::string> getProcessorQDFNumber() const { return get("processorQDFNumber"); }
};
