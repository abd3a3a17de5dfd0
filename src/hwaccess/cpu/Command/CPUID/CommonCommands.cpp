#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"

#include <cstring>

#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace cpu::CPUID {

namespace {

void readVendorLeaf(const InstructionPtr& instruction, UINT32 leaf, UINT32& highestFunction,
                    std::string& vendorID) {
    const Registers answer = readLeaf(instruction, leaf);
    highestFunction = answer.eax;
    const UINT32 text[] = {answer.ebx, answer.edx, answer.ecx};
    const char* first = reinterpret_cast<const char*>(text);
    vendorID.assign(first, strnlen(first, sizeof(text)));
}

}  // namespace

StandardFunction0000_Command::StandardFunction0000_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::StandardFunction0000_Command::StandardFunction0000_Command("
                                     "cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus StandardFunction0000_Command::execute() {
    return guardOperation("virtual EventStatus cpu::CPUID::StandardFunction0000_Command::execute()",
                          [&](EventStatus&) { readVendorLeaf(instruction, 0, highestFunction, vendorID); });
}

ExtendedFunction0000_Command::ExtendedFunction0000_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::ExtendedFunction0000_Command::ExtendedFunction0000_Command("
                                     "cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus ExtendedFunction0000_Command::execute() {
    return guardOperation(
        "virtual EventStatus cpu::CPUID::ExtendedFunction0000_Command::execute()",
        [&](EventStatus&) { readVendorLeaf(instruction, 0x80000000, highestFunction, vendorID); });
}

StandardFunction0001_Command::StandardFunction0001_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::StandardFunction0001_Command::StandardFunction0001_Command("
                                     "cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus StandardFunction0001_Command::execute() {
    return guardOperation(
        "virtual EventStatus cpu::CPUID::StandardFunction0001_Command::execute()", [&](EventStatus&) {
            const Registers answer = readLeaf(instruction, 1);
            const bool countIsValid = bit(answer.edx, 28);

            processorSignature = answer.eax;
            initialAPIC_ID = bits(answer.ebx, 31, 24);
            logicalProcessorCount = countIsValid ? bits(answer.ebx, 23, 16) : 1;
            packageID = initialAPIC_ID >> getQuantityBitfieldWidth(logicalProcessorCount);
            cacheLineSize = bits(answer.ebx, 15, 8) * 8;
            x2APIC_Supported = bit(answer.ecx, 21);
            virtualMachine = bit(answer.ecx, 31);

            dbg::info(0) << "StandardFunction0001_Command: " << std::endl
                         << Utility::formatText("  eax:0x%x\n  ebx:0x%x\n  ecx:0x%x\n  edx:0x%x", answer.eax,
                                                answer.ebx, answer.ecx, answer.edx)
                         << std::endl;
        });
}

ProcessorNameStringCommand::ProcessorNameStringCommand(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::ProcessorNameStringCommand::ProcessorNameStringCommand("
                                     "cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus ProcessorNameStringCommand::execute() {
    return guardOperation("virtual EventStatus cpu::CPUID::ProcessorNameStringCommand::execute()",
                          [&](EventStatus&) {
                              name.clear();
                              for (const UINT32 leaf : {0x80000002, 0x80000003, 0x80000004}) {
                                  const Registers answer = readLeaf(instruction, leaf);
                                  const char* first = reinterpret_cast<const char*>(&answer);
                                  const std::size_t length = strnlen(first, sizeof(answer));
                                  name.append(first, length);
                                  if (length < sizeof(answer)) break;
                              }
                              Utility::trimWhitespace(name);
                          });
}

}  // namespace cpu::CPUID
