// The revision of the microcode that runs in a processor package.
#pragma once

#include <istream>
#include <map>
#include <string>

#include "hwaccess/cpu/discovery/DevicePropertyOperation.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"

namespace cpu {

/// Microcode revisions by package ID, as the kernel writes them.
typedef std::map<UINT32, std::string> MicrocodeMap;

/// From the text of /proc/cpuinfo. A malformed package ID ends it; the packages before it are kept.
MicrocodeMap parseProcessorMicrocode(std::istream& cpuinfo);
MicrocodeMap getProcessorMicrocodeMap();
/// Empty for an unknown package. /proc/cpuinfo is read once.
std::string getMicrocodeVersion(PackageID packageID);

class ProcessorFirmware_PropertyOperation : public DevicePropertyOperation {
public:
    explicit ProcessorFirmware_PropertyOperation(const ProcessorPackageHandle& package) : package(package) {}
    Property getProperty() override;

private:
    ProcessorPackageHandle package;
};

}  // namespace cpu
