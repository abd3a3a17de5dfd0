#include "hwaccess/cpu/Command/CPUID/Instruction.h"

#include <boost/make_shared.hpp>

#include "events/Errors.h"

extern "C" void cpuid(cpu::CPUID::Registers* block);

namespace cpu::CPUID {

static_assert(sizeof(Registers) == 16);

Registers InstructionX86::execute(Registers input) {
    cpuid(&input);
    return input;
}

InstructionPtr InstructionFactory::create() {
    return boost::make_shared<InstructionX86>();
}

const InstructionPtr& requireInstruction(const char* constructor, const InstructionPtr& instruction) {
    if (!instruction)
        throw err::SoftwareAssertionError(constructor, "Constructor was passed an empty InstructionPtr");
    return instruction;
}

Registers readLeaf(const InstructionPtr& instruction, UINT32 leaf, UINT32 subLeaf) {
    Registers input;
    input.eax = leaf;
    input.ecx = subLeaf;
    return instruction->execute(input);
}

}  // namespace cpu::CPUID
