// A processor socket and what is in it (type 4).
#pragma once

#include "smbios/DecodedStructure.h"

class ProcessorInformation : public DecodedStructure<4> {
public:
    ProcessorInformation() = default;
    ProcessorInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                         const DecimalString& version);

    Optional<std::string> getSocketDesignation() const { return get("socketDesignation"); }
    Optional<UINT8> getProcessorType() const { return get("processorType"); }
    Optional<UINT8> getProcessorFamily() const { return get("processorFamily"); }
    Optional<std::string> getProcessorManufacturer() const { return get("processorManufacturer"); }
    Optional<UINT64> getProcessorID() const { return get("processorID"); }
    Optional<std::string> getProcessorVersion() const { return get("processorVersion"); }
    Optional<UINT8> getVoltage() const { return get("voltage"); }
    /// In MHz, as the two speeds.
    Optional<UINT16> getExternalClock() const { return get("externalClock"); }
    Optional<UINT16> getMaxSpeed() const { return get("maxSpeed"); }
    Optional<UINT16> getCurrentSpeed() const { return get("currentSpeed"); }
    Optional<UINT8> getCPU_Status() const { return get("cpuStatus"); }
    Optional<bool> isSocketPopulated() const { return get("socketPopulated"); }
    Optional<UINT8> getProcessorUpgrade() const { return get("processorUpgrade"); }
    /// 0xFFFF: the processor has no such cache.
    Optional<SMBIOS_StructureHandle> getL1_CacheHandle() const { return get("l1_CacheHandle"); }
    Optional<SMBIOS_StructureHandle> getL2_CacheHandle() const { return get("l2_CacheHandle"); }
    Optional<SMBIOS_StructureHandle> getL3_CacheHandle() const { return get("l3_CacheHandle"); }
    Optional<std::string> getSerialNumber() const { return get("serialNumber"); }
    Optional<std::string> getAssetTag() const { return get("assetTag"); }
    Optional<std::string> getPartNumber() const { return get("partNumber"); }
    Optional<UINT8> getCoreCount() const { return get("coreCount"); }
    Optional<UINT8> getCoreEnabled() const { return get("coreEnabled"); }
    Optional<UINT8> getThreadCount() const { return get("threadCount"); }
    Optional<bool> is64_BitCapable() const { return get("is64_BitCapable"); }
    Optional<UINT16> getProcessorFamily2() const { return get("processorFamily2"); }
};
