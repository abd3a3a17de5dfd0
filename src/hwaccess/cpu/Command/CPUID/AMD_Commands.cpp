#include "hwaccess/cpu/Command/CPUID/AMD_Commands.h"

#include "events/OperationGuard.h"

namespace cpu::CPUID::AMD {

ExtendedFunction0001_Command::ExtendedFunction0001_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::AMD::ExtendedFunction0001_Command::"
                                     "ExtendedFunction0001_Command(cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus ExtendedFunction0001_Command::execute() {
    return guardOperation(
        "virtual EventStatus cpu::CPUID::AMD::ExtendedFunction0001_Command::execute()",
        [&](EventStatus&) { packageType = bits(readLeaf(instruction, 0x80000001).ebx, 31, 28); });
}

ExtendedFunction0005_Command::ExtendedFunction0005_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::AMD::ExtendedFunction0005_Command::"
                                     "ExtendedFunction0005_Command(cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus ExtendedFunction0005_Command::execute() {
    return guardOperation("virtual EventStatus cpu::CPUID::AMD::ExtendedFunction0005_Command::execute()",
                          [&](EventStatus&) {
                              const Registers answer = readLeaf(instruction, 0x80000005);
                              l1_Size = bits(answer.ecx, 31, 24) * 1024;
                              l1_LineSize = bits(answer.ecx, 7, 0);
                          });
}

ExtendedFunction0006_Command::ExtendedFunction0006_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::AMD::ExtendedFunction0006_Command::"
                                     "ExtendedFunction0006_Command(cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus ExtendedFunction0006_Command::execute() {
    return guardOperation("virtual EventStatus cpu::CPUID::AMD::ExtendedFunction0006_Command::execute()",
                          [&](EventStatus&) {
                              const Registers answer = readLeaf(instruction, 0x80000006);
                              l2_Size = bits(answer.ecx, 31, 16) * 1024;
                              l2_LineSize = bits(answer.ecx, 7, 0);
                              l3_Size = bits(answer.edx, 31, 18) * 512 * 1024;
                              l3_LineSize = bits(answer.edx, 7, 0);
                          });
}

ExtendedFunction0008_Command::ExtendedFunction0008_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::AMD::ExtendedFunction0008_Command::"
                                     "ExtendedFunction0008_Command(cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus ExtendedFunction0008_Command::execute() {
    return guardOperation("virtual EventStatus cpu::CPUID::AMD::ExtendedFunction0008_Command::execute()",
                          [&](EventStatus&) {
                              const Registers answer = readLeaf(instruction, 0x80000008);
                              const UINT8 guestSize = bits(answer.eax, 23, 16);
                              physicalAddressSize = bits(answer.eax, 7, 0);
                              linearAddressSize = bits(answer.eax, 15, 8);
                              guestPhysicalAddressSize = guestSize != 0 ? guestSize : physicalAddressSize;
                              physicalCoreCount = bits(answer.ecx, 7, 0) + 1;
                              coreID_Size = bits(answer.ecx, 15, 12);
                          });
}

}  // namespace cpu::CPUID::AMD
