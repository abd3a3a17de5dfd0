// The CPUID leaves that are asked of Intel processors: caches, thermal features, topology.
#pragma once

#include <vector>

#include "events/EventStatus.h"
#include "hwaccess/cpu/Command/CPUID/Instruction.h"

namespace cpu::CPUID::Intel {

/// One cache. Sizes are in bytes.
class CacheParameterStructure {
public:
    explicit CacheParameterStructure(const Registers& answer);
    /// 0: there is no further cache.
    UINT8 getCacheType() const { return cacheType; }
    UINT8 getCacheLevel() const { return cacheLevel; }
    UINT8 getMaximumCoreIDsPerPackage() const { return maximumCoreIDsPerPackage; }
    UINT16 getCoherencyLineSize() const { return coherencyLineSize; }

private:
    UINT8 cacheType;
    UINT8 cacheLevel;
    UINT8 maximumCoreIDsPerPackage;
    UINT16 coherencyLineSize;
};

class DigitalThermalSensorParameterStructure {
public:
    DigitalThermalSensorParameterStructure() = default;
    explicit DigitalThermalSensorParameterStructure(const Registers& answer);
    virtual ~DigitalThermalSensorParameterStructure() {}
    bool isPackageThermalManagementAvailable() const { return packageThermalManagement; }

private:
    bool packageThermalManagement = false;
};

/// Leaf 4, all its sub-leaves.
class StandardFunction0004_Command : boost::noncopyable {
public:
    explicit StandardFunction0004_Command(InstructionPtr instruction);
    virtual ~StandardFunction0004_Command() {}
    virtual EventStatus execute();
    virtual std::vector<CacheParameterStructure> getCacheParameterStructures() const { return caches; }

private:
    InstructionPtr instruction;
    std::vector<CacheParameterStructure> caches;
};

/// Leaf 6.
class StandardFunction0006_Command : boost::noncopyable {
public:
    explicit StandardFunction0006_Command(InstructionPtr instruction);
    virtual ~StandardFunction0006_Command() {}
    virtual EventStatus execute();
    virtual DigitalThermalSensorParameterStructure getDigitalThermalSensorParameterStructure() const {
        return sensor;
    }

private:
    InstructionPtr instruction;
    DigitalThermalSensorParameterStructure sensor;
};

/// Leaf 0Bh, all its levels. A processor without the leaf sets the initial-APIC flag: ask leaf 1 instead.
class StandardFunction000B_Command : boost::noncopyable {
public:
    explicit StandardFunction000B_Command(InstructionPtr instruction);
    virtual ~StandardFunction000B_Command() {}
    virtual EventStatus execute();
    virtual UINT32 getX2_APIC_ID() const { return x2APIC_ID; }
    virtual UINT32 getPackageID() const { return packageID; }
    virtual UINT32 getCoreID() const { return coreID; }
    virtual UINT32 getCoreSupportedLogicalProcessorCount() const { return logicalProcessorsPerCore; }
    virtual UINT32 getPackageSupportedLogicalProcessorCount() const { return logicalProcessorsPerPackage; }
    /// The bits of the x2APIC ID below the package ID.
    virtual UINT8 getCoreID_Size() const { return coreID_Size; }
    virtual UINT32 getLevelLogicalProcessorCount() const { return 0; }
    virtual bool getIsInitialApic() const { return isInitialApic; }

private:
    InstructionPtr instruction;
    UINT32 x2APIC_ID = 0;
    UINT32 packageID = 0;
    UINT32 coreID = 0;
    UINT32 logicalProcessorsPerCore = 0;
    UINT32 logicalProcessorsPerPackage = 0;
    UINT8 coreID_Size = 0;
    bool isInitialApic = false;
};

}  // namespace cpu::CPUID::Intel
