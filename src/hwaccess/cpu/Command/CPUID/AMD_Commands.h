// The CPUID leaves that are asked of AMD processors: package type, caches, address sizes, cores. Sizes are in
// bytes.
#pragma once

#include "events/EventStatus.h"
#include "hwaccess/cpu/Command/CPUID/Instruction.h"

namespace cpu::CPUID::AMD {

/// Leaf 80000001h.
class ExtendedFunction0001_Command : boost::noncopyable {
public:
    explicit ExtendedFunction0001_Command(InstructionPtr instruction);
    virtual ~ExtendedFunction0001_Command() {}
    virtual EventStatus execute();
    /// The socket that the package is made for. What a number means depends on the processor's family.
    virtual UINT8 getPackageType() const { return packageType; }

private:
    InstructionPtr instruction;
    UINT8 packageType = 0;
};

/// Leaf 80000005h.
class ExtendedFunction0005_Command : boost::noncopyable {
public:
    explicit ExtendedFunction0005_Command(InstructionPtr instruction);
    virtual ~ExtendedFunction0005_Command() {}
    virtual EventStatus execute();
    virtual UINT32 getL1_DataCacheSize() const { return l1_Size; }
    virtual UINT8 getL1_DataCacheLineSize() const { return l1_LineSize; }

private:
    InstructionPtr instruction;
    UINT32 l1_Size = 0;
    UINT8 l1_LineSize = 0;
};

/// Leaf 80000006h.
class ExtendedFunction0006_Command : boost::noncopyable {
public:
    explicit ExtendedFunction0006_Command(InstructionPtr instruction);
    virtual ~ExtendedFunction0006_Command() {}
    virtual EventStatus execute();
    virtual UINT32 getL2_CacheSize() const { return l2_Size; }
    virtual UINT8 getL2_CacheLineSize() const { return l2_LineSize; }
    virtual UINT32 getL3_CacheSize() const { return l3_Size; }
    virtual UINT8 getL3_CacheLineSize() const { return l3_LineSize; }

private:
    InstructionPtr instruction;
    UINT32 l2_Size = 0;
    UINT8 l2_LineSize = 0;
    UINT32 l3_Size = 0;
    UINT8 l3_LineSize = 0;
};

/// Leaf 80000008h. Address and ID sizes are in bits.
class ExtendedFunction0008_Command : boost::noncopyable {
public:
    explicit ExtendedFunction0008_Command(InstructionPtr instruction);
    virtual ~ExtendedFunction0008_Command() {}
    virtual EventStatus execute();
    virtual UINT8 getPhysicalAddressSize() const { return physicalAddressSize; }
    virtual UINT8 getLinearAddressSize() const { return linearAddressSize; }
    virtual UINT8 getGuestPhysicalAddressSize() const { return guestPhysicalAddressSize; }
    /// 1 to 256.
    virtual UINT16 getPhysicalCoreCount() const { return physicalCoreCount; }
    virtual UINT8 getCoreID_Size() const { return coreID_Size; }

private:
    InstructionPtr instruction;
    UINT8 physicalAddressSize = 0;
    UINT8 linearAddressSize = 0;
    UINT8 guestPhysicalAddressSize = 0;
    UINT16 physicalCoreCount = 0;
    UINT8 coreID_Size = 0;
};

}  // namespace cpu::CPUID::AMD
