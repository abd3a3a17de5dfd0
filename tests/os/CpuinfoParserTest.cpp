/*
 * Checks how the text of /proc/cpuinfo and the files under /sys are merged into one map of
 * attributes for each logical processor. A test first writes the /sys files it needs to the fake
 * file system and then calls parse(), which adds the cpuinfo text, runs a new parser and expects
 * no failure events.
 */
#include "os/CpuinfoParser.h"

#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include "support/FakeFileSystem.h"
#include "support/FakeIO_Connection.h"

namespace {

typedef std::map<std::string, std::string> Attributes;

class CpuinfoParserTest : public testing::Test {
protected:
    // Replaces the cpuinfo text of an earlier call, while other files in the fake file system
    // stay.
    cpu::LogicalProcessorAttributeMap parse(const std::string& cpuinfo) {
        fileSystem.write("/proc/cpuinfo", cpuinfo);
        cpu::CpuinfoParser parser(
            fileSystem, boost::make_shared<Linux_sysfsBrowser>(fileSystem, connections,
                                                               boost::make_shared<Linux_DeviceProperties>()));
        cpu::LogicalProcessorAttributeMap result;
        EXPECT_FALSE(parser.parseCPU_info(result).hasFailureEvents());
        return result;
    }

    FakeFileSystemOperations fileSystem;
    FakeIO_ConnectionOperations connections;
};

TEST_F(CpuinfoParserTest, GivesEachProcessorTheLastBlockAndItsOwnDirectory) {
    std::string cpuinfo;
    for (int ii = 0; ii < 12; ++ii) {
        const std::string number = std::to_string(ii);
        // Includes an attribute without a value and a line with two colons; the first is expected
        // in the result as an empty text, the second not at all.
        cpuinfo += "processor\t: " + number + "\nmodel name\t: Model " + number +
                   "\nbogomips\t: 1\naddress sizes\t:\nodd: a:b\n\n";
        fileSystem.write("/sys/devices/system/cpu/cpu" + number + "/topology/physical_package_id",
                         ii < 6 ? "0\n" : "1\n");
    }
    fileSystem.write("/sys/devices/system/cpu/cpu2/cpufreq/cpuinfo_max_freq", "3700000\n");
    const cpu::LogicalProcessorAttributeMap result = parse(cpuinfo);

    ASSERT_EQ(result.size(), 12u);
    // Processor 2 gets "Model 11" from the last block, not "Model 2"; only its index and the /sys
    // values are its own. The current frequency has no file and comes out empty.
    EXPECT_EQ(result.at(2), (Attributes{{"model name", "Model 11"},
                                        {"bogomips", "1"},
                                        {"address sizes", ""},
                                        {"physical_package_id", "0"},
                                        {"cpuinfo_max_freq", "3700000"},
                                        {"cpuinfo_cur_freq", ""},
                                        {"logical_processor_index", "2"}}));
    // Guards against mixing up text and number order: cpu1 and cpu2 belong to package 0, but cpu10
    // to package 1.
    EXPECT_EQ(result.at(10).at("physical_package_id"), "1");
}

TEST_F(CpuinfoParserTest, KnowsOtherArchitecturesAndBareFiles) {
    const auto arm = parse("processor : 0\nBogoMIPS : 50\nCPU implementer : 0x41\n");
    ASSERT_EQ(arm.size(), 1u);
    EXPECT_EQ(arm.at(0).at("vendor_ID"), "ARM");
    EXPECT_EQ(arm.at(0).count("BogoMIPS"), 0u);

    // A block that names no processor is filed under index 0.
    const auto withoutProcessorLine = parse("CPU implementer : 0x42\n");
    ASSERT_EQ(withoutProcessorLine.size(), 1u);
    EXPECT_EQ(withoutProcessorLine.at(0).at("CPU implementer"), "0x42");

    EXPECT_TRUE(parse("").empty());
}

}  // namespace
