/*
 * Checks the processor properties that discovery derives from SMBIOS records, CPUID leaves,
 * /proc/cpuinfo and PCI configuration space. A test scripts the raw answers, asks for properties
 * by name and compares their text. Much of it is about precedence: a record goes before the
 * processor's own answer, and older leaves serve where newer ones don't exist. A leaf or value
 * that the processor doesn't have gives NOT_AVAILABLE, while an expected source without an answer
 * can be a HardwareError.
 */
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Msg.h"
#include "hwaccess/cpu/discovery/ModelPropertyOperation.h"
#include "hwaccess/cpu/discovery/ProcessorFirmware.h"
#include "hwaccess/cpu/discovery/ProcessorProperties.h"
#include "model/DevicePropertyNames.h"
#include "support/DebugLogRecorder.h"

namespace cpu {
namespace {

namespace Names = DevicePropertyNames;

/// Of a package without an SMBIOS record, so that the processor itself is asked.
std::vector<std::string> getCoreProperties(ProcessorProperties& processor) {
    const LogicalProcessorSet processors = processor.package.getLogicalProcessors();
    processor.package = ProcessorPackageHandle(1, 0xFFFF, processors);
    std::vector<std::string> values;
    for (const PropertyName& name : {Names::NUMBER_OF_CORES, Names::NUMBER_OF_CORES_ENABLED,
                                     Names::HYPERTHREADING_CAPABLE, Names::HYPERTHREADING_ENABLED}) {
        const std::string value = processor.get(name);
        // The stringifier's own texts for yes and no are turned into fixed ones, so the
        // expectations don't depend on its wording.
        values.push_back(value == processor.stringifier.getString(Msg::yes)  ? "yes"
                         : value == processor.stringifier.getString(Msg::no) ? "no"
                                                                             : value);
    }
    return values;
}

typedef std::vector<std::string> Values;

TEST(CPUID_PropertiesTest, RecordedCoreCountsGoBeforeThoseOfTheProcessor) {
    ProcessorProperties processor(AMD_VENDOR_ID);
    // By itself this leaf would mean 63 + 1 = 64 cores, so an answer of 8 can only come from the
    // record.
    processor.cpuid.answer(0x80000008, {.ecx = 63});
    processor.table.add(ProcessorRecord{.coreCount = 8, .coreEnabled = 2});
    EXPECT_EQ(processor.get(Names::NUMBER_OF_CORES), "8");
    EXPECT_EQ(processor.get(Names::NUMBER_OF_CORES_ENABLED), "2");
    EXPECT_EQ(processor.get(Names::HYPERTHREADING_ENABLED), processor.stringifier.getString(Msg::yes));
}

TEST(CPUID_PropertiesTest, CoresAreCountedByTheTopologyLeaf) {
    ProcessorProperties processor;
    for (UINT32 ii = 4; ii < 8; ++ii) {
        // Level 0 describes the threads of a core, 2 with an ID shift of 1, and level 1 the
        // package, 16 with a shift of 4. Both 16 / 2 and 2^(4 - 1) give 8 cores. The IDs 0x34 to
        // 0x37 shifted by 1 leave 0x1A and 0x1B, which are 2 enabled cores.
        processor.cpuid.answerOn(ii, 0x0B, {.eax = 1, .ebx = 2, .ecx = 0x100, .edx = 0x30 + ii}, 0);
        processor.cpuid.answerOn(ii, 0x0B, {.eax = 4, .ebx = 16, .ecx = 0x201, .edx = 0x30 + ii}, 1);
    }
    EXPECT_EQ(getCoreProperties(processor), (Values{"8", "2", "yes", "yes"}));
}

TEST(CPUID_PropertiesTest, OlderIntelCoresAreCountedByAPIC_ID) {
    const std::string none = Property::NOT_AVAILABLE;
    // The highest leaf is 0x0A, so the topology leaf 0x0B doesn't exist and leaves 1 and 4 have to
    // do.
    ProcessorProperties processor(INTEL_VENDOR_ID, 0x0A);
    // Leaf 4 holds the number of core IDs less one, 7 for 8, and leaf 1 has 16 logical processors,
    // so a core has 2 threads. The APIC IDs 0x24 to 0x27 without their lowest bit then name 2
    // cores.
    processor.cpuid.answer(4, {.eax = 7u << 26 | 0x21});
    for (UINT32 ii = 4; ii < 8; ++ii)
        processor.cpuid.answerOn(ii, 1, {.ebx = (0x20 + ii) << 24 | 16 << 16, .edx = 1 << 28});
    EXPECT_EQ(getCoreProperties(processor), (Values{none, "2", "yes", "yes"}));

    ProcessorProperties withoutThreads(INTEL_VENDOR_ID, 0x0A);
    withoutThreads.cpuid.answer(4, {.eax = 7u << 26 | 0x21});
    // With 8 logical processors for 8 core IDs there is one thread per core, so the same four APIC
    // IDs are four cores.
    for (UINT32 ii = 4; ii < 8; ++ii)
        withoutThreads.cpuid.answerOn(ii, 1, {.ebx = (0x20 + ii) << 24 | 8 << 16, .edx = 1 << 28});
    EXPECT_EQ(getCoreProperties(withoutThreads), (Values{none, "4", none, "no"}));

    // Leaf 4 exists here but has no answer, which is an error. The oldest processor below ends at
    // leaf 3, so there the values are merely not available.
    ProcessorProperties withoutCaches(INTEL_VENDOR_ID, 0x0A);
    EXPECT_THROW(getCoreProperties(withoutCaches), err::HardwareError);

    ProcessorProperties oldest(INTEL_VENDOR_ID, 3);
    EXPECT_EQ(getCoreProperties(oldest), (Values{none, none, none, none}));
}

TEST(CPUID_PropertiesTest, AMD_PackagesMayHave256Cores) {
    ProcessorProperties processor(AMD_VENDOR_ID);
    // The field is the core count less one. 255 + 1 no longer fits in a byte, where it would
    // become 0.
    processor.cpuid.answer(0x80000008, {.ecx = 0xFF});
    LogicalProcessorSet processors;
    for (UINT64 ii = 0; ii < 256; ++ii) processors.insert(ii);
    processor.package = ProcessorPackageHandle(0, 0xFFFF, processors);
    EXPECT_EQ(getCoreProperties(processor), (Values{"256", "256", "no", "no"}));
}

TEST(CPUID_PropertiesTest, LineSizesComeFromTheLeavesOfTheMaker) {
    const std::string none = Property::NOT_AVAILABLE;
    const auto getSizes = [](ProcessorProperties& processor) {
        return Values{processor.get(Names::L1_CACHE_LINE_SIZE), processor.get(Names::L2_CACHE_LINE_SIZE),
                      processor.get(Names::L3_CACHE_LINE_SIZE),
                      processor.getOfSubsystem(Names::COMPOSITE_CACHE_LINE_SIZE)};
    };
    ProcessorProperties intel;
    // Leaf 1 counts the line in units of 8 bytes: 8 * 8 = 64. It is the one source for the
    // composite size.
    intel.cpuid.answer(1, {.ebx = 8 << 8});
    // EAX holds the cache type in its low bits and the level from bit 5 up; EBX holds the line
    // size less one. Level 1 has a data cache of 64 bytes and an instruction cache of 32, and the
    // 32 is reported. No answer describes a level 3.
    intel.cpuid.answerOn(4, 4, {.eax = 0x21, .ebx = 63}, 0);
    intel.cpuid.answerOn(4, 4, {.eax = 0x22, .ebx = 31}, 1);
    intel.cpuid.answerOn(4, 4, {.eax = 0x43, .ebx = 63}, 2);
    EXPECT_EQ(getSizes(intel), (Values{"32 bytes", "64 bytes", none, "64"}));

    ProcessorProperties oldIntel(INTEL_VENDOR_ID, 3);
    EXPECT_EQ(getSizes(oldIntel), (Values{none, none, none, "0"}));

    // The highest standard leaf is 0, so leaf 1 is missing and there is no composite size.
    ProcessorProperties amd(AMD_VENDOR_ID, 0);
    // The AMD leaves give the line size directly in the low byte, 0x40 = 64. A level 3 of 0 is
    // still an answer, hence "0 bytes" and not NOT_AVAILABLE.
    amd.cpuid.answerOn(4, 0x80000005, {.ecx = 0x40020140});
    amd.cpuid.answerOn(4, 0x80000006, {.ecx = 0x02006140, .edx = 0});
    EXPECT_EQ(getSizes(amd), (Values{"64 bytes", "64 bytes", "0 bytes", none}));

    // The extended leaves end before 0x80000006, which describes levels 2 and 3.
    ProcessorProperties oldAMD(AMD_VENDOR_ID, 1, 0x80000005);
    oldAMD.cpuid.answer(0x80000005, {.ecx = 0x40020140});
    EXPECT_EQ(getSizes(oldAMD), (Values{"64 bytes", none, none, "0"}));
}

TEST(CPUID_PropertiesTest, TheModelComesFromTheFirstSourceThatHasOne) {
    // Replaces the kernel's source with a fixed name, so the test doesn't depend on the machine it
    // runs on.
    struct Strategies : ModelPropertyStrategyFactory {
        struct Strategy : ModelPropertyStrategy {
            std::string getModel() const override { return "Kernel's name"; }
        };
        using ModelPropertyStrategyFactory::ModelPropertyStrategyFactory;
        ModelPropertyStrategyPtr createCpuinfoStrategy() const override {
            return boost::make_shared<Strategy>();
        }
    };
    struct BrokenTable : SMBIOS_Operations {
        SMBIOS_TablePtr createSMBIOS_Table() override { throw std::runtime_error("broken"); }
    };
    struct Case {
        const char* name;
        bool hasTable;
        std::string recordedVersion;
        UINT32 highestExtended;
        std::string model;
    };
    // The order is the record, the name leaves up to 0x80000004, then the kernel. The record's
    // version is trimmed only after it has been chosen: blanks count as a version and end as an
    // empty model, whereas an empty version passes the question on. A table that throws is treated
    // like one without a version.
    const Case cases[] = {
        {"Record", true, "  Recorded name ", 0x80000004, "Recorded name"},
        {"BlankRecord", true, "  ", 0x80000004, ""},
        {"NoVersion", true, "", 0x80000004, "Own name"},
        {"BrokenTable", false, "", 0x80000004, "Own name"},
        {"NoNameLeaves", true, "", 0x80000003, "Kernel's name"},
    };
    const ProcessorPackageHandle package(0, 0x1000, {0});
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        SMBIOS_TableBuilder table;
        table.add(ProcessorRecord{.version = row.recordedVersion});
        FakeSMBIOS_Operations smbios(table);
        BrokenTable broken;
        ScriptedCPUID cpuid(INTEL_VENDOR_ID, 0x16, row.highestExtended);
        cpuid.answerName("Own name");
        // The two branches have different types, so one needs the cast to the common base.
        SMBIOS_Operations& operations = row.hasTable ? static_cast<SMBIOS_Operations&>(smbios) : broken;
        const Property property =
            ModelPropertyOperation(boost::make_shared<Strategies>(package), cpuid, operations, package)
                .getProperty();
        EXPECT_EQ(property.getValue(), row.model);
        // Falling back to a later source is normal and must leave no event behind, not even when
        // the table throws.
        EXPECT_EQ(property.getEventStatus().getEventCount(), 0u);
    }
}

TEST(CPUID_PropertiesTest, MicrocodeBelongsToThePackageThatFollowsIt) {
    const auto parse = [](const std::string& text) {
        std::istringstream cpuinfo(text);
        return parseProcessorMicrocode(cpuinfo);
    };
    // The value is trimmed on both sides, and each package takes the microcode line above its
    // physical id.
    EXPECT_EQ(parse("processor\t: 0\nmicrocode\t: 0x2f\nphysical id\t: 0\n\n"
                    "processor\t: 1\nmicrocode\t:\t0x30 \nphysical id\t: 1\n\n"),
              (MicrocodeMap{{0, "0x2f"}, {1, "0x30"}}));

    // Has to exist before the parsing starts, since it collects what is logged meanwhile.
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    // An empty microcode is kept as an empty string. The id "x" is logged once instead of thrown,
    // the packages read before it stay in the map, and package 2 doesn't get into it.
    EXPECT_EQ(parse("microcode\t: 1\nphysical id\t: 0\nmicrocode\t: \nphysical id\t: 1\n"
                    "microcode\t: 3\nphysical id\t: x\nphysical id\t: 2\n"),
              (MicrocodeMap{{0, "1"}, {1, ""}}));
    EXPECT_EQ(log.take(), "Error in opening the /proc/cpuinfo file \n");
}

TEST(CPUID_PropertiesTest, HyperTransportLinksAreReadFromTheNode) {
    ProcessorProperties processor(AMD_VENDOR_ID);
    processor.pci.headers = {PCI::PCI_Header(0, 0x19, 0, 0x1022, 0, 0, 0, 0, 0, 0, 0, 0)};
    FakeIO_Connection& node = processor.io.device("/sys/bus/pci/devices/0000:00:19.0/config");
    const auto getLink = [&] {
        return Values{processor.get(Names::HYPERTRANSPORT_INBOUND_LINK_WIDTH),
                      processor.get(Names::HYPERTRANSPORT_OUTBOUND_LINK_WIDTH),
                      processor.get(Names::HYPERTRANSPORT_LINK_FREQUENCY)};
    };
    // In the top byte of 0x84 the low half is the inbound width and the high half the outbound
    // one: code 1 is 16 bits and code 0 is 8. Code 5 at bit 8 of 0x88 stands for 800 MHz.
    node.setRegister(0x84, 0x01000020);
    node.setRegister(0x88, 5 << 8);
    node.setRegister(0x9C, 0);
    EXPECT_EQ(getLink(), (Values{"16", "8", "800.00 MHz"}));
    // Width code 4, now in both halves, and frequency code 1 have no value to show.
    node.setRegister(0x84, 0x44000020);
    node.setRegister(0x88, 1 << 8);
    EXPECT_EQ(getLink(), Values(3, Property::NOT_AVAILABLE));

    // A node that isn't there at all is an error, unlike a link with codes that can't be shown.
    processor.pci.headers.clear();
    EXPECT_THROW(getLink(), err::HardwareError);
}

}  // namespace
}  // namespace cpu
