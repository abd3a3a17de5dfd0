#include "os/CpuinfoParser.h"

#include <algorithm>

#include "events/OperationGuard.h"
#include "foundation/Utility.h"
#include "model/DevicePropertyNames.h"

namespace {

typedef std::map<std::string, std::string> Attributes;

struct CpuinfoContents {
    UINT64 processorCount = 0;
    Attributes attributes;
};

CpuinfoContents parse(const std::string& text) {
    CpuinfoContents contents;
    for (const std::string& line : Utility::tokenize(text, "\n")) {
        if (std::count(line.begin(), line.end(), ':') != 1) continue;
        const std::size_t colon = line.find(':');
        std::string name = line.substr(0, colon);
        std::string value = line.substr(colon + 1);
        Utility::trimWhitespace(name);
        Utility::trimWhitespace(value);
        if (name == "processor")
            ++contents.processorCount;
        else if (name == "CPU implementer" && value == "0x41")
            contents.attributes[DevicePropertyNames::VENDOR_ID] = "ARM";
        else if (name != "BogoMIPS")
            contents.attributes[name] = value;
    }
    if (contents.processorCount == 0 && !contents.attributes.empty()) contents.processorCount = 1;
    return contents;
}

}  // namespace

EventStatus cpu::CpuinfoParser::parseCPU_info(LogicalProcessorAttributeMap& result) {
    return guardOperation(
        "virtual EventStatus cpu::CpuinfoParser::parseCPU_info(std::map<unsigned long, std::map<string, "
        "string> >&)",
        [&](EventStatus&) {
            const CpuinfoContents contents = parse(fileSystem.readTextFileContents("/proc/cpuinfo"));
            const Linux_sysfsBrowser::Paths directories = sysfsBrowser->findCPU_Devices();
            for (UINT64 ii = 0; ii < contents.processorCount; ++ii) {
                const std::string index = std::to_string(ii);
                const std::string directory = "/sys/devices/system/cpu/cpu" + index + "/";
                const bool exists =
                    std::find(directories.begin(), directories.end(), directory) != directories.end();
                const auto read = [&](const char* attribute) {
                    return exists ? sysfsBrowser->getDeviceAttribute(directory, attribute) : "";
                };
                Attributes attributes = contents.attributes;
                attributes["physical_package_id"] = read("topology/physical_package_id");
                attributes["cpuinfo_max_freq"] = read("cpufreq/cpuinfo_max_freq");
                attributes["cpuinfo_cur_freq"] = read("cpufreq/cpuinfo_cur_freq");
                attributes["logical_processor_index"] = index;
                result[ii] = attributes;
            }
        });
}
