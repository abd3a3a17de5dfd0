// CPUID answers from a script, so that the roads of every maker run on any machine.
//
//     ScriptedCPUID cpuid(cpu::AMD_VENDOR_ID, 0x0D, 0x8000001E);
//     cpuid.answer(0x80000008, {.ecx = 7});
//     cpuid.answerOn(3, 1, {.ebx = 0x03000000});  // on processor 3 only
#pragma once

#include <boost/make_shared.hpp>

#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "hwaccess/cpu/Command/CPUID/AMD_Commands.h"
#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"

/// Leaves without an answer give zeros.
class ScriptedCPUID : public cpu::CPUID::CommandFactory {
public:
    typedef cpu::CPUID::Registers Registers;

    ScriptedCPUID() : instruction(boost::make_shared<ScriptedInstruction>()) {}
    /// Answers the leaves 0 and 80000000h.
    ScriptedCPUID(const std::string& vendorID, UINT32 highestStandard, UINT32 highestExtended);

    void answer(UINT32 leaf, const Registers& registers) { answer(leaf, 0, registers); }
    void answer(UINT32 leaf, UINT32 subLeaf, const Registers& registers);
    void answerOn(UINT64 processor, UINT32 leaf, const Registers& registers, UINT32 subLeaf = 0);
    /// Answers the leaves 80000002h to 80000004h.
    void answerName(const std::string& name);

    /// Whose answers follow; a fake affinity context sets it. 0 at first.
    void runOn(UINT64 processor) { instruction->processor = processor; }
    /// Every leaf and sub-leaf executed so far, in order.
    const std::vector<std::pair<UINT32, UINT32>>& getExecuted() const { return instruction->executed; }
    cpu::CPUID::InstructionPtr getInstruction() const { return instruction; }

    boost::shared_ptr<cpu::CPUID::AMD::ExtendedFunction0001_Command> createAMD_ExtendedFunction0001_Command()
        override;
    boost::shared_ptr<cpu::CPUID::AMD::ExtendedFunction0005_Command> createAMD_ExtendedFunction0005_Command()
        override;
    boost::shared_ptr<cpu::CPUID::AMD::ExtendedFunction0006_Command> createAMD_ExtendedFunction0006_Command()
        override;
    boost::shared_ptr<cpu::CPUID::AMD::ExtendedFunction0008_Command> createAMD_ExtendedFunction0008_Command()
        override;
    boost::shared_ptr<cpu::CPUID::Intel::StandardFunction0004_Command>
    createIntelStandardFunction0004_Command() override;
    boost::shared_ptr<cpu::CPUID::Intel::StandardFunction0006_Command>
    createIntelStandardFunction0006_Command() override;
    boost::shared_ptr<cpu::CPUID::Intel::StandardFunction000B_Command>
    createIntelStandardFunction000B_Command() override;
    boost::shared_ptr<cpu::CPUID::ExtendedFunction0000_Command> createExtendedFunction0000_Command() override;
    boost::shared_ptr<cpu::CPUID::ProcessorNameStringCommand> createProcessorNameStringCommand() override;
    boost::shared_ptr<cpu::CPUID::StandardFunction0000_Command> createStandardFunction0000_Command() override;
    boost::shared_ptr<cpu::CPUID::StandardFunction0001_Command> createStandardFunction0001_Command() override;

private:
    struct ScriptedInstruction : cpu::CPUID::Instruction {
        Registers execute(Registers input) override;

        std::map<std::pair<UINT32, UINT32>, Registers> answers;
        std::map<std::tuple<UINT64, UINT32, UINT32>, Registers> answersOfProcessors;
        std::vector<std::pair<UINT32, UINT32>> executed;
        UINT64 processor = 0;
    };

    boost::shared_ptr<ScriptedInstruction> instruction;
};
