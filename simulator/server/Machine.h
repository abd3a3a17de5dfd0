// The real machine's processors, so that the simulated firmware tables fit them: CPUID can't be simulated.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct ProcessorPackage {
    std::vector<unsigned int> logicalProcessors;
    unsigned int cores = 0;
    unsigned int apicID = 0;  // of its first logical processor
};

struct Machine {
    /// Reads /proc/cpuinfo, CPUID and what the C library knows of the caches.
    static Machine read();

    bool isAMD = false;
    std::string vendor;
    std::string model;
    std::uint64_t processorID = 0;            // registers EAX and EDX of CPUID leaf 1
    std::uint64_t cacheSizes[3] = {0, 0, 0};  // in bytes, for one core; level 3 for the package
    std::vector<ProcessorPackage> packages;
};
