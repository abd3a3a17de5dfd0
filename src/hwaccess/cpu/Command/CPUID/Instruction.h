// The CPUID instruction, behind an interface. It answers for the processor that the calling thread runs on.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "foundation/Types.h"

namespace cpu::CPUID {

/// Before the instruction: the leaf in eax, the sub-leaf in ecx. After it: the answer.
struct Registers {
    UINT32 eax = 0;
    UINT32 ebx = 0;
    UINT32 ecx = 0;
    UINT32 edx = 0;
};

class Instruction : boost::noncopyable {
public:
    virtual ~Instruction() {}
    virtual Registers execute(Registers input) = 0;
};

typedef boost::shared_ptr<Instruction> InstructionPtr;

class InstructionX86 : public Instruction {
public:
    Registers execute(Registers input) override;
};

class InstructionFactory {
public:
    InstructionPtr create();
};

// What the commands share.

/// The pointer itself; err::SoftwareAssertionError when it is empty.
const InstructionPtr& requireInstruction(const char* constructor, const InstructionPtr& instruction);
Registers readLeaf(const InstructionPtr& instruction, UINT32 leaf, UINT32 subLeaf = 0);

/// Bits `high` to `low` of a register.
constexpr UINT32 bits(UINT32 value, unsigned int high, unsigned int low) {
    return value >> low & (0xFFFFFFFFu >> (31 - (high - low)));
}
constexpr bool bit(UINT32 value, unsigned int position) {
    return value >> position & 1;
}
/// The number of bits that it takes to number `count` items.
constexpr unsigned int getQuantityBitfieldWidth(UINT8 count) {
    unsigned int width = 0;
    while (count > 1u << width) ++width;
    return width;
}

}  // namespace cpu::CPUID
