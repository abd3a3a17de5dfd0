#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"

#include "events/Errors.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"

namespace cpu::CPUID::Intel {

namespace {

constexpr UINT32 CACHE_LIMIT = 8;
constexpr UINT32 LEVEL_LIMIT = 256;

constexpr UINT8 SMT_LEVEL = 1;
constexpr UINT8 CORE_LEVEL = 2;

}  // namespace

CacheParameterStructure::CacheParameterStructure(const Registers& answer)
    : cacheType(bits(answer.eax, 4, 0)),
      cacheLevel(bits(answer.eax, 7, 5)),
      maximumCoreIDsPerPackage(bits(answer.eax, 31, 26) + 1),
      coherencyLineSize(bits(answer.ebx, 11, 0) + 1) {}

DigitalThermalSensorParameterStructure::DigitalThermalSensorParameterStructure(const Registers& answer)
    : packageThermalManagement(bit(answer.eax, 6)) {}

StandardFunction0004_Command::StandardFunction0004_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::Intel::StandardFunction0004_Command::"
                                     "StandardFunction0004_Command(cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus StandardFunction0004_Command::execute() {
    static const char SIGNATURE[] =
        "virtual EventStatus cpu::CPUID::Intel::StandardFunction0004_Command::execute()";
    return guardOperation(SIGNATURE, [&](EventStatus&) {
        caches.clear();
        for (UINT32 ii = 0; ii < CACHE_LIMIT; ++ii) {
            const CacheParameterStructure cache(readLeaf(instruction, 4, ii));
            if (cache.getCacheType() == 0) return;
            caches.push_back(cache);
        }
        throw err::HardwareError(SIGNATURE, "CPUID[eax=04h] produced >7 levels");
    });
}

StandardFunction0006_Command::StandardFunction0006_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::Intel::StandardFunction0006_Command::"
                                     "StandardFunction0006_Command(cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus StandardFunction0006_Command::execute() {
    return guardOperation(
        "virtual EventStatus cpu::CPUID::Intel::StandardFunction0006_Command::execute()",
        [&](EventStatus&) { sensor = DigitalThermalSensorParameterStructure(readLeaf(instruction, 6)); });
}

StandardFunction000B_Command::StandardFunction000B_Command(InstructionPtr instruction)
    : instruction(requireInstruction("cpu::CPUID::Intel::StandardFunction000B_Command::"
                                     "StandardFunction000B_Command(cpu::CPUID::InstructionPtr)",
                                     instruction)) {}

EventStatus StandardFunction000B_Command::execute() {
    static const char SIGNATURE[] =
        "virtual EventStatus cpu::CPUID::Intel::StandardFunction000B_Command::execute()";
    return guardOperation(SIGNATURE, [&](EventStatus&) {
        UINT8 smtShift = 0;
        UINT8 coreShift = 0;
        logicalProcessorsPerCore = 1;
        logicalProcessorsPerPackage = 1;
        for (UINT32 level = 0; level < LEVEL_LIMIT; ++level) {
            const Registers answer = readLeaf(instruction, 0x0B, level);
            dbg::info(0) << "levelNumber:" << level << "  eax:" << answer.eax << "  ebx:" << answer.ebx
                         << "  ecx:" << answer.ecx << "  edx:" << answer.edx << std::endl;
            if (level == 0 && answer.ebx == 0) isInitialApic = true;
            if (answer.eax == 0 && answer.ebx == 0) {
                packageID = x2APIC_ID >> coreShift;
                coreID = x2APIC_ID >> smtShift;
                coreID_Size = coreShift;
                return;
            }
            if (level == 0) x2APIC_ID = answer.edx;
            switch (bits(answer.ecx, 15, 8)) {
                case SMT_LEVEL:
                    smtShift = bits(answer.eax, 4, 0);
                    logicalProcessorsPerCore = bits(answer.ebx, 15, 0);
                    break;
                case CORE_LEVEL:
                    coreShift = bits(answer.eax, 4, 0);
                    logicalProcessorsPerPackage = bits(answer.ebx, 15, 0);
                    break;
                default:
                    dbg::info(0) << "Found unknown topography level type from CPUID instruction."
                                 << std::endl;
            }
        }
        throw err::HardwareError(SIGNATURE, "CPUID[eax=0Bh] produced >255 levels");
    });
}

}  // namespace cpu::CPUID::Intel
