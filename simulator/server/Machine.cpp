#include "simulator/server/Machine.h"

#include <cpuid.h>
#include <unistd.h>

#include <fstream>
#include <map>

namespace {

/// The fields of one processor's block.
typedef std::map<std::string, std::string> Block;

std::vector<Block> readCpuinfo() {
    std::vector<Block> blocks;
    std::ifstream cpuinfo("/proc/cpuinfo");
    for (std::string line; std::getline(cpuinfo, line);) {
        const std::size_t colon = line.find(':');
        if (colon == std::string::npos) continue;
        const std::string name = line.substr(0, line.find_last_not_of("\t ", colon - 1) + 1);
        if (name == "processor") blocks.emplace_back();
        if (!blocks.empty()) blocks.back()[name] = line.size() > colon + 2 ? line.substr(colon + 2) : "";
    }
    return blocks;
}

unsigned int numberOf(const Block& block, const std::string& name, unsigned int fallback) {
    const auto field = block.find(name);
    return field == block.end() ? fallback : static_cast<unsigned int>(std::stoul(field->second));
}

std::uint64_t cacheSize(int name) {
    const long size = sysconf(name);
    return size > 0 ? static_cast<std::uint64_t>(size) : 0;
}

}  // namespace

Machine Machine::read() {
    Machine machine;
    std::map<unsigned int, ProcessorPackage> packages;
    for (const Block& block : readCpuinfo()) {
        ProcessorPackage& package = packages[numberOf(block, "physical id", 0)];
        if (package.logicalProcessors.empty()) {
            package.apicID = numberOf(block, "apicid", 0);
            package.cores = numberOf(block, "cpu cores", 1);
        }
        package.logicalProcessors.push_back(numberOf(block, "processor", 0));
        machine.vendor = block.count("vendor_id") ? block.at("vendor_id") : "";
        machine.model = block.count("model name") ? block.at("model name") : "";
    }
    for (const auto& [id, package] : packages) machine.packages.push_back(package);
    machine.isAMD = machine.vendor == "AuthenticAMD";

    unsigned int eax = 0, ebx = 0, ecx = 0, edx = 0;
    __get_cpuid(1, &eax, &ebx, &ecx, &edx);
    machine.processorID = static_cast<std::uint64_t>(edx) << 32 | eax;
    machine.cacheSizes[0] = cacheSize(_SC_LEVEL1_DCACHE_SIZE);
    machine.cacheSizes[1] = cacheSize(_SC_LEVEL2_CACHE_SIZE);
    machine.cacheSizes[2] = cacheSize(_SC_LEVEL3_CACHE_SIZE);
    return machine;
}
