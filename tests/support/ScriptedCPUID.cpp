#include "support/ScriptedCPUID.h"

#include <cstring>

using namespace cpu::CPUID;

ScriptedCPUID::ScriptedCPUID(const std::string& vendorID, UINT32 highestStandard, UINT32 highestExtended)
    : ScriptedCPUID() {
    char text[12] = {};
    vendorID.copy(text, sizeof(text));
    Registers vendor;
    std::memcpy(&vendor.ebx, text, 4);
    std::memcpy(&vendor.edx, text + 4, 4);
    std::memcpy(&vendor.ecx, text + 8, 4);
    vendor.eax = highestStandard;
    answer(0, vendor);
    vendor.eax = highestExtended;
    answer(0x80000000, vendor);
}

void ScriptedCPUID::answer(UINT32 leaf, UINT32 subLeaf, const Registers& registers) {
    instruction->answers[{leaf, subLeaf}] = registers;
}

void ScriptedCPUID::answerOn(UINT64 processor, UINT32 leaf, const Registers& registers, UINT32 subLeaf) {
    instruction->answersOfProcessors[{processor, leaf, subLeaf}] = registers;
}

void ScriptedCPUID::answerName(const std::string& name) {
    Registers blocks[3];
    name.copy(reinterpret_cast<char*>(blocks), sizeof(blocks));
    for (UINT32 ii = 0; ii < 3; ++ii) answer(0x80000002 + ii, blocks[ii]);
}

Registers ScriptedCPUID::ScriptedInstruction::execute(Registers input) {
    executed.push_back({input.eax, input.ecx});
    const auto own = answersOfProcessors.find({processor, input.eax, input.ecx});
    if (own != answersOfProcessors.end()) return own->second;
    const auto common = answers.find({input.eax, input.ecx});
    return common != answers.end() ? common->second : Registers();
}

#define CREATOR(name, command)                           \
    boost::shared_ptr<command> ScriptedCPUID::name() {   \
        return boost::make_shared<command>(instruction); \
    }

CREATOR(createAMD_ExtendedFunction0001_Command, AMD::ExtendedFunction0001_Command)
CREATOR(createAMD_ExtendedFunction0005_Command, AMD::ExtendedFunction0005_Command)
CREATOR(createAMD_ExtendedFunction0006_Command, AMD::ExtendedFunction0006_Command)
CREATOR(createAMD_ExtendedFunction0008_Command, AMD::ExtendedFunction0008_Command)
CREATOR(createIntelStandardFunction0004_Command, Intel::StandardFunction0004_Command)
CREATOR(createIntelStandardFunction0006_Command, Intel::StandardFunction0006_Command)
CREATOR(createIntelStandardFunction000B_Command, Intel::StandardFunction000B_Command)
CREATOR(createExtendedFunction0000_Command, ExtendedFunction0000_Command)
CREATOR(createProcessorNameStringCommand, ProcessorNameStringCommand)
CREATOR(createStandardFunction0000_Command, StandardFunction0000_Command)
CREATOR(createStandardFunction0001_Command, StandardFunction0001_Command)

#undef CREATOR
