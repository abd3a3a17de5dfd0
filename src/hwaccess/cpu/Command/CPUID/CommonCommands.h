// The CPUID leaves that processors of all makers have.
//
// For this and the other commands: keep the thread on its processor from before execute() until the getters
// have been read. They don't check that the processor has the leaf. Before execute() all values are 0.
#pragma once

#include <string>

#include "events/EventStatus.h"
#include "hwaccess/cpu/Command/CPUID/Instruction.h"

namespace cpu::CPUID {

/// Leaf 0.
class StandardFunction0000_Command : boost::noncopyable {
public:
    explicit StandardFunction0000_Command(InstructionPtr instruction);
    virtual ~StandardFunction0000_Command() {}
    virtual EventStatus execute();
    virtual std::string getVendorID_String() const { return vendorID; }
    virtual UINT32 getHighestStandardFunction() const { return highestFunction; }

private:
    InstructionPtr instruction;
    std::string vendorID;
    UINT32 highestFunction = 0;
};

/// Leaf 80000000h.
class ExtendedFunction0000_Command : boost::noncopyable {
public:
    explicit ExtendedFunction0000_Command(InstructionPtr instruction);
    virtual ~ExtendedFunction0000_Command() {}
    virtual EventStatus execute();
    virtual std::string getVendorID_String() const { return vendorID; }
    virtual UINT32 getHighestExtendedFunction() const { return highestFunction; }

private:
    InstructionPtr instruction;
    std::string vendorID;
    UINT32 highestFunction = 0;
};

/// Leaf 1: signature, and the topology as far as the initial APIC ID tells it.
class StandardFunction0001_Command : boost::noncopyable {
public:
    explicit StandardFunction0001_Command(InstructionPtr instruction);
    virtual ~StandardFunction0001_Command() {}
    virtual EventStatus execute();
    virtual UINT32 getProcessorSignature() const { return processorSignature; }
    virtual UINT8 getInitialAPIC_ID() const { return initialAPIC_ID; }
    virtual UINT8 getPackageID() const { return packageID; }
    /// Of the package.
    virtual UINT8 getLogicalProcessorCount() const { return logicalProcessorCount; }
    /// In bytes.
    virtual UINT16 getCFLUSH_CacheLineSize() const { return cacheLineSize; }
    virtual bool getX2APIC_Supported() const { return x2APIC_Supported; }
    virtual bool isVirtualMachine() const { return virtualMachine; }

private:
    InstructionPtr instruction;
    UINT32 processorSignature = 0;
    UINT8 initialAPIC_ID = 0;
    UINT8 packageID = 0;
    UINT8 logicalProcessorCount = 0;
    UINT16 cacheLineSize = 0;
    bool x2APIC_Supported = false;
    bool virtualMachine = false;
};

/// Leaves 80000002h to 80000004h.
class ProcessorNameStringCommand : boost::noncopyable {
public:
    explicit ProcessorNameStringCommand(InstructionPtr instruction);
    virtual ~ProcessorNameStringCommand() {}
    virtual EventStatus execute();
    virtual std::string getProcessorNameString() const { return name; }

private:
    InstructionPtr instruction;
    std::string name;
};

}  // namespace cpu::CPUID
