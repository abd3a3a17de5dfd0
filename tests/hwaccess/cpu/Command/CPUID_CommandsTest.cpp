#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "support/DebugLogRecorder.h"
#include "support/ScriptedCPUID.h"

using namespace cpu::CPUID;

namespace {

bool succeeded(const EventStatus& status) {
    return status.getEventCount() == 0;
}

TEST(CPUID_CommandsTest, TheInstructionAnswersAsTheProcessorDoes) {
    Registers plain;
    Registers withGarbage;
    withGarbage.ebx = withGarbage.edx = 0xDEADBEEF;
    const InstructionPtr instruction = InstructionFactory().create();
    const Registers answer = instruction->execute(plain);
    const Registers second = instruction->execute(withGarbage);
    EXPECT_EQ((std::vector<UINT32>{answer.eax, answer.ebx, answer.ecx, answer.edx}),
              (std::vector<UINT32>{second.eax, second.ebx, second.ecx, second.edx}));

    const auto command = CommandFactory().createStandardFunction0000_Command();
    EXPECT_EQ(command->getVendorID_String(), "");
    ASSERT_TRUE(succeeded(command->execute()));
    EXPECT_EQ(command->getHighestStandardFunction(), answer.eax);
    EXPECT_EQ(command->getVendorID_String().size(), 12u);
}

TEST(CPUID_CommandsTest, AnEmptyInstructionIsRefused) {
    try {
        AMD::ExtendedFunction0005_Command command{InstructionPtr()};
        FAIL() << "nothing thrown";
    } catch (const err::SoftwareAssertionError& error) {
        EXPECT_EQ(error.getReason(), "Constructor was passed an empty InstructionPtr");
        EXPECT_EQ(error.getCaller(),
                  "cpu::CPUID::AMD::ExtendedFunction0005_Command::ExtendedFunction0005_Command("
                  "cpu::CPUID::InstructionPtr)");
    }
}

TEST(CPUID_CommandsTest, VendorTextsEndAtTheFirstNulAndReplaceEachOther) {
    ScriptedCPUID cpuid("GenuineIntel", 0x16, 0x80000008);
    const auto standard = cpuid.createStandardFunction0000_Command();
    const auto extended = cpuid.createExtendedFunction0000_Command();
    for (int ii = 0; ii < 2; ++ii) {
        EXPECT_TRUE(succeeded(standard->execute()));
        EXPECT_EQ(standard->getVendorID_String(), "GenuineIntel");
    }
    EXPECT_EQ(standard->getHighestStandardFunction(), 0x16u);

    cpuid.answer(0x80000000, {.eax = 0x80000004, .ebx = 0x00434241, .ecx = 0x44444444, .edx = 0x44444444});
    EXPECT_TRUE(succeeded(extended->execute()));
    EXPECT_EQ(extended->getVendorID_String(), "ABC");
    EXPECT_EQ(extended->getHighestExtendedFunction(), 0x80000004u);
}

TEST(CPUID_CommandsTest, Leaf1GivesThePackageFromTheInitialAPIC_ID) {
    struct Case {
        const char* name;
        UINT32 ebx;
        UINT32 edx;
        UINT32 count;
        UINT32 package;
    };
    const Case cases[] = {
        {"CountNotValid", 0x23100800, 0, 1, 35},    {"CountZero", 0x23000800, 1 << 28, 0, 35},
        {"PowerOfTwo", 0x23100800, 1 << 28, 16, 2}, {"Between", 0x230C0800, 1 << 28, 12, 2},
        {"Two", 0x07020800, 1 << 28, 2, 3},         {"Most", 0xFFFF0800, 1 << 28, 255, 0},
    };
    ScriptedCPUID cpuid;
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        cpuid.answer(1, {.eax = 0x306F2, .ebx = row.ebx, .ecx = 1 << 21, .edx = row.edx});
        const auto command = cpuid.createStandardFunction0001_Command();
        EXPECT_TRUE(succeeded(command->execute()));
        EXPECT_EQ(command->getProcessorSignature(), 0x306F2u);
        EXPECT_EQ(command->getInitialAPIC_ID(), row.ebx >> 24);
        EXPECT_EQ(command->getLogicalProcessorCount(), row.count);
        EXPECT_EQ(command->getPackageID(), row.package);
        EXPECT_EQ(command->getCFLUSH_CacheLineSize(), 64);
        EXPECT_TRUE(command->getX2APIC_Supported());
    }
}

TEST(CPUID_CommandsTest, Leaf1IsLoggedInHexadecimalAndTheLogStaysDecimal) {
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    ScriptedCPUID cpuid;
    cpuid.answer(1, {.eax = 0xABC, .ebx = 0, .ecx = 0x10, .edx = 0xFFFFFFFF});
    cpuid.createStandardFunction0001_Command()->execute();
    dbg::info(0) << 16 << std::endl;
    EXPECT_EQ(log.take(),
              "StandardFunction0001_Command: \n  eax:0xabc\n  ebx:0x0\n  ecx:0x10\n  edx:0xffffffff\n16\n");
}

TEST(CPUID_CommandsTest, TheNameEndsAtTheFirstNulAndLosesItsOuterBlanks) {
    struct Case {
        const char* name;
        std::string text;
        std::string result;
        std::size_t leaves;
    };
    const Case cases[] = {
        {"Short", "  Some  CPU ", "Some  CPU", 1},
        {"Empty", "", "", 1},
        {"OneLeafFull", std::string(16, 'a'), std::string(16, 'a'), 2},
        {"WithoutNul", std::string(48, 'x'), std::string(48, 'x'), 3},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        ScriptedCPUID cpuid;
        cpuid.answerName(row.text);
        const auto command = cpuid.createProcessorNameStringCommand();
        EXPECT_TRUE(succeeded(command->execute()));
        EXPECT_EQ(command->getProcessorNameString(), row.result);
        EXPECT_EQ(cpuid.getExecuted().size(), row.leaves);
        command->execute();
        EXPECT_EQ(command->getProcessorNameString(), row.result);
    }
}

TEST(CPUID_CommandsTest, Leaf4ListsTheCachesUpToTheFirstWithoutAType) {
    ScriptedCPUID cpuid;
    const auto command = cpuid.createIntelStandardFunction0004_Command();
    EXPECT_TRUE(succeeded(command->execute()));
    EXPECT_TRUE(command->getCacheParameterStructures().empty());

    cpuid.answer(4, 0, {.eax = 0x1C004121, .ebx = 0x01C0003F, .ecx = 0xFFFFFFFF});
    cpuid.answer(4, 1, {.eax = 0xFC01C163, .ebx = 0x01C00FFF});
    EXPECT_TRUE(succeeded(command->execute()));
    const auto caches = command->getCacheParameterStructures();
    ASSERT_EQ(caches.size(), 2u);
    EXPECT_EQ(caches[0].getCacheType(), 1);
    EXPECT_EQ(caches[0].getCacheLevel(), 1);
    EXPECT_EQ(caches[0].getCoherencyLineSize(), 64);
    EXPECT_EQ(caches[0].getMaximumCoreIDsPerPackage(), 8);
    EXPECT_EQ(caches[1].getCacheLevel(), 3);
    EXPECT_EQ(caches[1].getCoherencyLineSize(), 4096);
    EXPECT_EQ(caches[1].getMaximumCoreIDsPerPackage(), 64);
}

TEST(CPUID_CommandsTest, EndlessListsAreCutAndReported) {
    ScriptedCPUID cpuid;
    for (UINT32 ii = 0; ii < 300; ++ii) {
        cpuid.answer(4, ii, {.eax = 0x21});
        cpuid.answer(0x0B, ii, {.eax = 1, .ebx = 2, .ecx = 0x100});
    }
    const auto caches = cpuid.createIntelStandardFunction0004_Command();
    EXPECT_EQ(caches->execute().getAllEvents(),
              (std::vector<Event>{Evt::unexpectedHardwareProblem +
                                  Msg::exceptionMessage % "CPUID[eax=04h] produced >7 levels"}));
    EXPECT_EQ(caches->getCacheParameterStructures().size(), 8u);
    EXPECT_EQ(cpuid.getExecuted().size(), 8u);

    EXPECT_EQ(cpuid.createIntelStandardFunction000B_Command()->execute().getAllEvents(),
              (std::vector<Event>{Evt::unexpectedHardwareProblem +
                                  Msg::exceptionMessage % "CPUID[eax=0Bh] produced >255 levels"}));
    EXPECT_EQ(cpuid.getExecuted().size(), 8u + 256u);
}

TEST(CPUID_CommandsTest, Leaf6TellsWhetherThePackageHasAThermalStatus) {
    ScriptedCPUID cpuid;
    const auto command = cpuid.createIntelStandardFunction0006_Command();
    EXPECT_FALSE(command->getDigitalThermalSensorParameterStructure().isPackageThermalManagementAvailable());
    cpuid.answer(6, {.eax = ~0x40u, .ebx = ~0u, .ecx = ~0u, .edx = ~0u});
    EXPECT_TRUE(succeeded(command->execute()));
    EXPECT_FALSE(command->getDigitalThermalSensorParameterStructure().isPackageThermalManagementAvailable());
    cpuid.answer(6, {.eax = 0x40});
    EXPECT_TRUE(succeeded(command->execute()));
    EXPECT_TRUE(command->getDigitalThermalSensorParameterStructure().isPackageThermalManagementAvailable());
}

TEST(CPUID_CommandsTest, Leaf0BGivesTheTopologyOfItsLevels) {
    ScriptedCPUID cpuid;
    cpuid.answer(0x0B, 0, {.eax = 1, .ebx = 2, .ecx = 0x100, .edx = 35});
    cpuid.answer(0x0B, 1, {.eax = 5, .ebx = 16, .ecx = 0x201, .edx = 99});
    cpuid.answer(0x0B, 2, {.eax = 7, .ebx = 64, .ecx = 0x502, .edx = 99});  // an unknown type is passed over
    cpuid.answer(0x0B, 3, {.eax = 0, .ebx = 0, .ecx = 3, .edx = 99});
    const auto command = cpuid.createIntelStandardFunction000B_Command();
    EXPECT_TRUE(succeeded(command->execute()));
    EXPECT_EQ(command->getX2_APIC_ID(), 35u);
    EXPECT_EQ(command->getCoreSupportedLogicalProcessorCount(), 2u);
    EXPECT_EQ(command->getPackageSupportedLogicalProcessorCount(), 16u);
    EXPECT_EQ(command->getCoreID(), 17u);
    EXPECT_EQ(command->getPackageID(), 1u);
    EXPECT_EQ(command->getCoreID_Size(), 5);
    EXPECT_FALSE(command->getIsInitialApic());
}

TEST(CPUID_CommandsTest, WithoutLeaf0BTheInitialAPIC_ID_Counts) {
    ScriptedCPUID cpuid;
    const auto command = cpuid.createIntelStandardFunction000B_Command();
    EXPECT_TRUE(succeeded(command->execute()));
    EXPECT_TRUE(command->getIsInitialApic());
    EXPECT_EQ(command->getCoreSupportedLogicalProcessorCount(), 1u);
    EXPECT_EQ(command->getPackageSupportedLogicalProcessorCount(), 1u);
    EXPECT_EQ(command->getPackageID(), 0u);
    EXPECT_EQ(cpuid.getExecuted().size(), 1u);
}

TEST(CPUID_CommandsTest, AMD_LeavesGiveCachesAddressSizesAndCores) {
    ScriptedCPUID cpuid;
    cpuid.answer(0x80000005, {.ecx = 0x40020140});
    cpuid.answer(0x80000006, {.ecx = 0x02006140, .edx = 0x0083FF20});
    const auto l1 = cpuid.createAMD_ExtendedFunction0005_Command();
    EXPECT_TRUE(succeeded(l1->execute()));
    EXPECT_EQ(l1->getL1_DataCacheSize(), 65536u);
    EXPECT_EQ(l1->getL1_DataCacheLineSize(), 64);
    const auto l2 = cpuid.createAMD_ExtendedFunction0006_Command();
    EXPECT_TRUE(succeeded(l2->execute()));
    EXPECT_EQ(l2->getL2_CacheSize(), 512u * 1024);
    EXPECT_EQ(l2->getL2_CacheLineSize(), 64);
    EXPECT_EQ(l2->getL3_CacheSize(), 16777216u);
    EXPECT_EQ(l2->getL3_CacheLineSize(), 32);

    struct Case {
        const char* name;
        UINT32 eax;
        UINT32 ecx;
        UINT32 guestSize;
        UINT32 cores;
    };
    const Case cases[] = {
        {"GuestAsPhysical", 0x00003930, 0x3007, 48, 8},
        {"GuestOfItsOwn", 0x00283930, 0x3007, 40, 8},
        {"Cores256", 0x00003930, 0x30FF, 48, 256},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        cpuid.answer(0x80000008, {.eax = row.eax, .ecx = row.ecx});
        const auto command = cpuid.createAMD_ExtendedFunction0008_Command();
        EXPECT_TRUE(succeeded(command->execute()));
        EXPECT_EQ(command->getPhysicalAddressSize(), 48);
        EXPECT_EQ(command->getLinearAddressSize(), 57);
        EXPECT_EQ(command->getGuestPhysicalAddressSize(), row.guestSize);
        EXPECT_EQ(command->getPhysicalCoreCount(), row.cores);
        EXPECT_EQ(command->getCoreID_Size(), 3);
    }
}

TEST(CPUID_CommandsTest, AFailingInstructionBecomesAnEvent) {
    struct Broken : Instruction {
        Registers execute(Registers) override { throw std::runtime_error("broken"); }
    };
    AMD::ExtendedFunction0008_Command command(boost::make_shared<Broken>());
    EXPECT_EQ(command.execute().getAllEvents(),
              (std::vector<Event>{Evt::operationException + Msg::exceptionMessage % "broken"}));
    EXPECT_EQ(command.getPhysicalCoreCount(), 0);
}

}  // namespace
