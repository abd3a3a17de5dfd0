/*
 * Turns the text of /proc/cpuinfo into a map from package ID to microcode revision and answers the
 * firmware property from it. The map is built at the first lookup and shared by all later ones, so
 * a revision loaded afterwards isn't seen until the process restarts.
 */
#include "hwaccess/cpu/discovery/ProcessorFirmware.h"

#include <fstream>
#include <stdexcept>

#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

MicrocodeMap parseProcessorMicrocode(std::istream& cpuinfo) {
    MicrocodeMap result;
    std::string microcode;
    try {
        // The kernel writes a processor's microcode before its package.
        for (std::string line; std::getline(cpuinfo, line);) {
            const std::vector<std::string> pieces = Utility::tokenize(line, ":");
            // Skips lines without a value, such as the blank ones between processors.
            if (pieces.size() < 2) continue;
            std::string value = pieces[1];
            Utility::trimWhitespace(value);
            // Kept across lines until the package ID follows. For "microcode : 0x1f" and then
            // "physical id : 1", the map gets 1 -> "0x1f".
            if (line.find("microcode") != std::string::npos) microcode = value;
            // Each logical processor repeats its package's ID, so the last one listed decides the
            // package's revision.
            if (line.find("physical id") != std::string::npos)
                result[Utility::our_lexical_cast<UINT32>(value)] = microcode;
        }
        for (const auto& [packageID, version] : result)
            dbg::info(0) << "Physical ID: " << packageID << "  - Microcode: " << version << std::endl;
    } catch (const std::invalid_argument&) {
        dbg::info(0) << "Error in opening the /proc/cpuinfo file " << std::endl;
    }
    return result;
}

MicrocodeMap getProcessorMicrocodeMap() {
    // A file that can't be opened yields no lines, and so an empty map.
    std::ifstream cpuinfo("/proc/cpuinfo");
    return parseProcessorMicrocode(cpuinfo);
}

std::string getMicrocodeVersion(PackageID packageID) {
    static const auto& microcode = *lasting(getProcessorMicrocodeMap());
    const auto found = microcode.find(packageID);
    return found != microcode.end() ? found->second : "";
}

Property ProcessorFirmware_PropertyOperation::getProperty() {
    dbg::info(0) << "CPU Package ID: " << package.getPackageID() << std::endl;
    const std::string version = getMicrocodeVersion(package.getPackageID());
    dbg::info(0) << "CPU Firmware Version: " << version << std::endl;
    return Property(DevicePropertyNames::FIRMWARE_VERSION,
                    version.empty() ? Property::NOT_AVAILABLE : version);
}

}  // namespace cpu
