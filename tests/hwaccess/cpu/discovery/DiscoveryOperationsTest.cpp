/*
 * Exercises the search for processor packages: it pins the thread to one logical processor after
 * another, reads that processor's APIC ID through CPUID, drops the bits below the package and
 * groups the processors by what remains. The groups are matched with the sockets of the SMBIOS
 * table, and the counts are compared with each other and with what Linux reports. Tests script the
 * inputs first, then call find(), which returns the packages as text and leaves the events in
 * status.
 */
#include "hwaccess/cpu/discovery/DiscoveryOperations.h"

#include <gtest/gtest.h>

#include <bit>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/VendorID.h"
#include "support/FakeFileSystem.h"
#include "support/FakeSMBIOS_Operations.h"
#include "support/FakeThreadOperations.h"
#include "support/MessageOf.h"
#include "support/ScriptedCPUID.h"

namespace cpu {
namespace {

class DiscoveryOperationsTest : public testing::Test {
protected:
    /// The topology leaf of a processor with so many ID bits below the package.
    static void answerTopology(ScriptedCPUID& cpuid, UINT64 processor, UINT32 apicID, UINT32 bits) {
        // The first level covers two threads with one ID bit, the second the whole package. With 4
        // bits, ID 0x13 belongs to package 0x13 >> 4 = 1 and ID 0x03 to package 0.
        cpuid.answerOn(processor, 0x0B, {.eax = 1, .ebx = 2, .ecx = 0x100, .edx = apicID}, 0);
        cpuid.answerOn(processor, 0x0B, {.eax = bits, .ebx = 1u << bits, .ecx = 0x201, .edx = apicID}, 1);
    }

    // Returns one group in braces per package: package ID, socket handle, logical processors. Each
    // call that returns replaces status, so events have to be checked before the next call.
    std::string find(ScriptedCPUID& cpuid) {
        // Pinning selects the processor whose CPUID answers are given. The lambda refers to the
        // caller's cpuid, which may be a local that is gone after the test's next step, so it is
        // set anew in each call.
        threads.onPinning = [&](LogicalProcessorIndex index) { cpuid.runOn(index); };
        FakeSMBIOS_Operations smbios(table);
        ProcessorPackageHandles packages;
        status = DiscoveryOperationsX86(threads, cpuid, smbios, files).findProcessorPackages(packages);
        return Utility::stringify(packages);
    }

    FakeThreadOperations threads;
    SMBIOS_TableBuilder table;
    FakeFileSystemOperations files;
    EventStatus status;
};

TEST_F(DiscoveryOperationsTest, PairsPackagesWithPopulatedSockets) {
    ScriptedCPUID cpuid(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    // Odd processors have ID 0x03 and even ones 0x13, so package 0 holds 1 and 3. The empty socket
    // has handle 4096 and is passed over: the packages get 4097 and 4098.
    for (UINT64 processor = 0; processor < 4; ++processor)
        answerTopology(cpuid, processor, processor % 2 ? 0x03 : 0x13, 4);
    table.add(ProcessorRecord{.socketPopulated = false});
    table.add(ProcessorRecord());
    table.add(ProcessorRecord());
    EXPECT_EQ(find(cpuid), "{0 4097 1 3}{1 4098 0 2}");
    EXPECT_EQ(status.getEventCount(), 0u);
}

TEST_F(DiscoveryOperationsTest, ReportsACountThatDiffersFromTheSockets) {
    ScriptedCPUID cpuid(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    for (UINT64 processor = 0; processor < 4; ++processor)
        answerTopology(cpuid, processor, processor << 4, 4);
    table.add(ProcessorRecord());
    // Only one socket record exists: the first package gets its handle, 4096, and the others get
    // 65535 for no record.
    EXPECT_EQ(find(cpuid), "{0 4096 0}{1 65535 1}{2 65535 2}{3 65535 3}");
    EXPECT_EQ(status.getAllEvents(),
              std::vector<Event>{Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID % 1u % 4u});
}

TEST_F(DiscoveryOperationsTest, TheProcessorThatTheBIOS_HasSwitchedOffIsTheOneWithoutPackage) {
    table.add(ProcessorRecord{.socketDesignation = "Proc 1", .status = 3});
    table.add(ProcessorRecord{.socketDesignation = "Proc 2"});
    table.add(ProcessorRecord{.socketDesignation = "Proc 3", .status = 2});
    table.add(ProcessorRecord{.socketDesignation = "Proc 4"});
    const auto findPackages = [&](UINT32 count) {
        ScriptedCPUID cpuid(AMD_VENDOR_ID, 0x0D, 0x8000001E);
        threads.logicalProcessorCount = count;
        for (UINT64 processor = 0; processor < count; ++processor)
            answerTopology(cpuid, processor, processor << 4, 4);
        return find(cpuid);
    };
    // Two packages are lacking and two records have status 2 or 3. The numbers agree, so those
    // sockets are skipped and named.
    EXPECT_EQ(findPackages(2), "{0 4097 0}{1 4099 1}");
    EXPECT_EQ(status.getAllEvents(),
              std::vector<Event>{Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID % 4u % 2u +
                                 Msg::socketsWithoutProcessor % "Proc 1, Proc 3"});

    // Which one is missing, the records don't tell.
    EXPECT_EQ(findPackages(3), "{0 4097 0}{1 4099 1}{2 4096 2}");
    // One package is lacking but two records could explain it. The other two sockets are given out
    // first, then 4096, and no socket is named.
    EXPECT_EQ(status.getAllEvents(),
              std::vector<Event>{Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID % 4u % 3u});

    // All are there, whatever their records say.
    EXPECT_EQ(findPackages(4), "{0 4096 0}{1 4097 1}{2 4098 2}{3 4099 3}");
}

TEST_F(DiscoveryOperationsTest, APackageIsInTheSocketWhoseAPIC_ID_RunsInIt) {
    ScriptedCPUID cpuid(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    threads.logicalProcessorCount = 2;
    answerTopology(cpuid, 0, 0x00, 4);
    answerTopology(cpuid, 1, 0x20, 4);
    // Each pass uses two handles, one for the socket and one for the maker's record: ID 0x20 gets
    // 4096, 0x10 gets 4098 and 0x00 gets 4100. Plain table order would give 4096 to package 0, but
    // by its ID it belongs to package 2.
    for (const UINT8 apicID : {0x20, 0x10, 0x00}) {
        const std::string number = std::to_string(apicID >> 4);
        const UINT16 socket = table.add(ProcessorRecord{.socketDesignation = "Proc " + number});
        table.add(MakersProcessorRecord{.type4Handle = socket, .apicID = apicID});
    }
    EXPECT_EQ(find(cpuid), "{0 4100 0}{2 4096 1}");
    EXPECT_EQ(status.getAllEvents(),
              std::vector<Event>{Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID % 3u % 2u +
                                 Msg::socketsWithoutProcessor % "Proc 1"});

    // It may be the one that this process may not use.
    threads.logicalProcessorCount = 3;
    threads.refused = {2};
    // The search goes on past refused indexes until it has as many processors as expected. The
    // higher ones must refuse as well, or index 3 would be taken in place of 2 and no processor
    // would be lacking.
    for (UINT64 index = 3; index < LOGICAL_PROCESSOR_LIMIT; ++index) threads.refused.insert(index);
    find(cpuid);
    EXPECT_EQ(status.getAllEvents(),
              (std::vector<Event>{
                  Evt::valueNotAvailable + Msg::actualExpected % 2u % 3u,
                  Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID % 3u % 2u,
              }));
}

TEST_F(DiscoveryOperationsTest, OfflineProcessorsAreSkipped) {
    ScriptedCPUID cpuid(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    threads.logicalProcessorCount = 3;
    threads.refused = {0, 2, 3};
    table.add(ProcessorRecord());
    EXPECT_EQ(find(cpuid), "{0 4096 1 4 5}");
    EXPECT_EQ(status.getEventCount(), 0u);

    threads.logicalProcessorCount = 10000;
    find(cpuid);
    // Index 8191 is the last one tried. Three of these 8192 refuse, which leaves 8189 of the 10000
    // expected.
    EXPECT_EQ(threads.takePinned().back(), 8191u);
    EXPECT_EQ(status.getAllEvents(),
              std::vector<Event>{Evt::valueNotAvailable + Msg::actualExpected % 8189u % 10000u});
}

TEST_F(DiscoveryOperationsTest, ProcessorsThatLinuxHasSwitchedOffAreAWarning) {
    // The expected number is that of the present processors, halved when the second threads are
    // off or forceoff: 0-9 gives 10 / 2 = 5, one more than the 4 that run. With notsupported
    // nothing is halved, so 0-7,16-23 stays 16.
    const struct {
        const char* name;
        const char* present;
        const char* online;
        const char* secondThreads;
        UINT32 expected;
    } cases[] = {
        {"None", "0-3", "0-3", "on", 4},
        {"One", "0-4", "0-2,4", "on", 5},
        {"Several", "0-7,16-23", "0,5,16-17", "notsupported", 16},
        {"SecondThreads", "0-7", "0-3", "off", 4},
        {"SecondThreadsForGood", "0-7", "0-3", "forceoff", 4},
        {"SecondThreadsAndOneCore", "0-9", "0-3", "off", 5},
    };
    ScriptedCPUID cpuid(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    table.add(ProcessorRecord());
    for (const auto& row : cases) {
        files.write("/sys/devices/system/cpu/present", row.present);
        files.write("/sys/devices/system/cpu/online", row.online);
        files.write("/sys/devices/system/cpu/smt/control", row.secondThreads);
        find(cpuid);
        const std::vector<Event> warning = {Evt::valueNotAvailable + Msg::actualExpected % 4u % row.expected};
        EXPECT_EQ(status.getAllEvents(), row.expected > 4 ? warning : std::vector<Event>()) << row.name;
    }
}

TEST_F(DiscoveryOperationsTest, ProcessorsThatLinuxWasToldToLeaveOutAreAWarning) {
    ScriptedCPUID cpuid(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    // Both lists agree on four processors, so the fifth can only be noticed through the APIC
    // table.
    files.write("/sys/devices/system/cpu/present", "0-3");
    files.write("/sys/devices/system/cpu/online", "0-3");
    // Five processors: two of them are in entries of both kinds. Three places are empty.
    const std::string entries[] = {{0, 8, 0, 0x00, 1, 0, 0, 0},
                                   {0, 8, 1, 0x02, 1, 0, 0, 0},
                                   {0, 8, 2, 0x04, 1, 0, 0, 0},
                                   {0, 8, 3, 0x06, 0, 0, 0, 0},
                                   {0, 8, 3, '\xFF', 1, 0, 0, 0},
                                   {1, 4, 0, 0},
                                   {9, 16, 0, 0, 0x02, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0},
                                   {9, 16, 0, 0, 0x04, 0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0},
                                   {9, 16, 0, 0, 0x08, 0, 0, 0, 1, 0, 0, 0, 4, 0, 0, 0},
                                   {9, 16, 0, 0, 0x04, 1, 0, 0, 1, 0, 0, 0, 5, 0, 0, 0},
                                   {9, 16, 0, 0, 0x05, 1, 0, 0, 0, 0, 0, 0, 6, 0, 0, 0}};
    std::string list(44, '\0');
    for (const std::string& entry : entries) list += entry;
    table.add(ProcessorRecord());
    // One package is lacking and one record is switched off, which would get this socket named if
    // Linux had reached all processors.
    table.add(ProcessorRecord{.socketDesignation = "Proc 2", .status = 3});
    // The second number of an entry is its length. Two zero bytes thus form an entry of length 0,
    // on which a walk by lengths would not advance, and the last ending claims 8 bytes where 2 are
    // left. Neither may change the count.
    for (const std::string& damage : {std::string(), std::string(2, '\0'), std::string("\0\x08", 2)}) {
        files.write("/sys/firmware/acpi/tables/APIC", list + damage);
        find(cpuid);
        // No socket is named: its processor is only out of reach.
        EXPECT_EQ(
            status.getAllEvents(),
            (std::vector<Event>{Evt::valueNotAvailable + Msg::actualExpected % 4u % 5u,
                                Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID % 2u % 1u}));
    }
}

TEST_F(DiscoveryOperationsTest, IntelPackagesComeFromTheLeavesThatTheProcessorHas) {
    struct Case {
        const char* name;
        UINT32 highestLeaf;
        bool hasTopology;
        const char* packages;
    };
    const Case cases[] = {
        {"Topology", 0x16, true, "{5 4096 0}"},
        {"EmptyTopology", 0x0B, false, "{2 4096 0}"},
        {"NoTopologyLeaf", 0x0A, true, "{2 4096 0}"},
        {"Oldest", 4, true, "{2 4096 0}"},
    };
    threads.logicalProcessorCount = 1;
    table.add(ProcessorRecord());
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        ScriptedCPUID cpuid(INTEL_VENDOR_ID, row.highestLeaf, 0x80000008);
        // Without topology the package comes from leaf 1: the initial APIC ID is 0x23 and 16 IDs
        // per package take 4 bits, so 0x23 >> 4 = 2. The topology leaf gives 0x53 >> 4 = 5, which
        // tells the two ways apart.
        cpuid.answer(1, {.ebx = 0x23100800, .edx = 1 << 28});
        if (row.hasTopology) answerTopology(cpuid, 0, 0x53, 4);
        EXPECT_EQ(find(cpuid), row.packages);
    }
}

TEST_F(DiscoveryOperationsTest, AMD_PackagesWithoutTopologyLeafComeFromTheInitialAPIC_ID) {
    const struct {
        const char* name;
        UINT32 highestLeaf;
        UINT32 coreCounts;  // register ECX of leaf 80000008h
        UINT32 lastOfFirstPackage;
    } cases[] = {
        {"OneCore", 1, 0x0000, 0},
        {"TwoCores", 1, 0x0001, 1},
        {"SixCores", 5, 0x3005, 5},
        {"EmptyTopology", 0x0D, 0x602F, 0x3D},
    };
    threads.logicalProcessorCount = 2;
    table.add(ProcessorRecord());
    table.add(ProcessorRecord());
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        ScriptedCPUID cpuid(AMD_VENDOR_ID, row.highestLeaf, 0x8000001E);
        cpuid.answer(0x80000008, {.ecx = row.coreCounts});
        // Beyond the highest leaf an answer means nothing.
        if (row.highestLeaf < 0x0B) answerTopology(cpuid, 1, 0, 4);
        // Processor 0 has the last ID of the first package and processor 1 the first ID of the
        // next, so a wrong width shows. For six cores the IDs are 5 and 8, and only a shift by 3
        // bits gives packages 0 and 1.
        cpuid.answerOn(0, 1, {.ebx = row.lastOfFirstPackage << 24});
        cpuid.answerOn(1, 1, {.ebx = std::bit_ceil(row.lastOfFirstPackage + 1) << 24});
        EXPECT_EQ(find(cpuid), "{0 4096 0}{1 4097 1}");
    }

    ScriptedCPUID virtualMachine(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    // Bit 31 of ECX tells of a hypervisor. The IDs 0xD5 and 0x1E differ in their highest bit, yet
    // both processors are expected in package 0.
    virtualMachine.answerOn(0, 1, {.ebx = 0xD5000000, .ecx = 1u << 31});
    virtualMachine.answerOn(1, 1, {.ebx = 0x1E000000, .ecx = 1u << 31});
    EXPECT_EQ(find(virtualMachine), "{0 4096 0 1}");
}

TEST_F(DiscoveryOperationsTest, AProcessorThatDoesNotTellItsPackageEndsTheSearch) {
    ScriptedCPUID tooOld(INTEL_VENDOR_ID, 3, 0x80000008);
    ScriptedCPUID otherMaker("SomebodyElse", 0x16, 0x80000008);
    ScriptedCPUID endlessTopology(AMD_VENDOR_ID, 0x0D, 0x8000001E);
    // None of these levels ends the list, so the search has to stop by a limit of its own.
    for (UINT32 level = 0; level < 256; ++level)
        endlessTopology.answer(0x0B, level, {.eax = 1, .ebx = 2, .ecx = 0x100});
    for (ScriptedCPUID* cpuid : {&tooOld, &otherMaker, &endlessTopology})
        EXPECT_EQ(messageOf<std::runtime_error>([&] { find(*cpuid); }),
                  "Processor Detection failed invalid APIC detection");
}

}  // namespace
}  // namespace cpu
