// What `id` reports of the machine's processors, compared with what the system's own tools say.
#include <gtest/gtest.h>

#include <boost/regex.hpp>

#include <fstream>
#include <map>

#include "support/RunCommand.h"

namespace {

typedef std::map<std::string, std::string> Values;

/// The properties of each device of a class.
std::vector<Values> findDevices(const std::string& reply, const std::string& deviceClass) {
    std::vector<Values> devices;
    const boost::regex device("<device class=\"" + deviceClass + "\".*?</device>");
    const boost::regex property("<property name=\"([^\"]*)\"[^>]* value=\"([^\"]*)\"");
    for (boost::sregex_iterator found(reply.begin(), reply.end(), device), end; found != end; ++found) {
        const std::string text = found->str();
        devices.emplace_back();
        for (boost::sregex_iterator each(text.begin(), text.end(), property); each != end; ++each)
            devices.back()[each->str(1)] = each->str(2);
    }
    return devices;
}

/// Lines "name: value"; of equal names the first counts.
Values readLines(const std::string& text) {
    Values values;
    const boost::regex line("^([^:\\n]*?)\\s*:[ \\t]*(.*?)$");
    for (boost::sregex_iterator found(text.begin(), text.end(), line, boost::match_not_dot_newline), end;
         found != end; ++found)
        values.insert({boost::regex_replace(found->str(1), boost::regex("^\\s+"), ""), found->str(2)});
    return values;
}

/// What the kernel says of each package, with the numbers of its processors under "processors".
std::map<std::string, Values> readPackages() {
    std::map<std::string, Values> packages;
    std::ifstream cpuinfo("/proc/cpuinfo");
    std::string block;
    for (std::string line; std::getline(cpuinfo, line);) {
        block += line + "\n";
        if (!line.empty()) continue;
        const Values processor = readLines(block);
        block.clear();
        Values& package = packages[processor.count("physical id") ? processor.at("physical id") : "0"];
        package.insert(processor.begin(), processor.end());
        std::string& processors = package["processors"];
        processors += (processors.empty() ? "" : " ") + processor.at("processor");
    }
    return packages;
}

/// Family, model and stepping in a processor signature, as the kernel counts them.
Values decodeSignature(const std::string& text) {
    const unsigned long signature = std::stoul(text, nullptr, 16);
    const unsigned long family = signature >> 8 & 0xF;
    const unsigned long extendedModel = family == 6 || family == 15 ? signature >> 12 & 0xF0 : 0;
    return {{"cpu family", std::to_string(family == 15 ? family + (signature >> 20 & 0xFF) : family)},
            {"model", std::to_string(extendedModel + (signature >> 4 & 0xF))},
            {"stepping", std::to_string(signature & 0xF)}};
}

TEST(IdentificationTest, ProcessorsAreReportedAsTheSystemKnowsThem) {
    const std::string reply = runTestController("id");
    const std::vector<Values> devices = findDevices(reply, "processorPackage");
    const std::map<std::string, Values> packages = readPackages();
    const Values lscpu = readLines(runCommand("LC_ALL=C lscpu"));
    ASSERT_EQ(devices.size(), packages.size()) << reply;
    // Stands for every name in the shipped list that the component doesn't know.
    EXPECT_EQ(reply.find("UNSUPPORTED"), std::string::npos) << reply;

    for (Values device : devices) {
        SCOPED_TRACE("package " + device["packageID"]);
        ASSERT_TRUE(packages.count(device["packageID"]));
        Values kernel = packages.at(device["packageID"]);
        EXPECT_EQ(device["vendor_ID"], lscpu.at("Vendor ID"));
        EXPECT_EQ(device["model"], lscpu.at("Model name"));
        EXPECT_EQ(device["numberOfCores"], lscpu.at("Core(s) per socket"));
        EXPECT_EQ(device["numberOfCoresEnabled"], lscpu.at("Core(s) per socket"));
        EXPECT_EQ(device["hyperThreadingEnabled"], lscpu.at("Thread(s) per core") == "1" ? "No" : "Yes");
        EXPECT_EQ(device["steppingID"], kernel["stepping"]);
        EXPECT_EQ(device["logicalProcessorSet"], kernel["processors"]);
        EXPECT_EQ(device["firmwareVersion"],
                  kernel.count("microcode") ? kernel["microcode"] : "(Not Available)");
        EXPECT_EQ(device["l1CacheLineSize"], kernel["clflush size"] + " bytes");
        for (const auto& [name, value] : decodeSignature(device["CPU_ID"])) EXPECT_EQ(value, kernel[name]);
        // Only the simulated firmware tables know it.
        EXPECT_TRUE(device["socketDesignation"].starts_with("Proc ")) << device["socketDesignation"];
    }
    EXPECT_EQ(findDevices(reply, "processorSubsystem").at(0)["compositeCacheLineSize"],
              packages.begin()->second.at("clflush size"));
}

}  // namespace
