#include "hwaccess/cpu/tests/ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent.h"

#include <boost/regex.hpp>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"

namespace cpu {

namespace {

const std::string PROCESSORS = "/sys/devices/system/cpu/";
const std::string GOVERNOR = "/cpufreq/scaling_governor";
const std::string FREQUENCY = "/cpufreq/scaling_setspeed";
const std::string MINIMUM = "/cpufreq/scaling_min_freq";
const std::string MAXIMUM = "/cpufreq/scaling_max_freq";
const std::string USERSPACE = "userspace";

}  // namespace

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::Initialize() {
    eventStatus = EventStatus();
    isModuleOurs = shellTransport->execute(
                       "rc=`lsmod | grep cpufreq_userspace > /dev/null 2>&1;echo $?`; exit $rc") != 0;
    if (isModuleOurs) executeShellCommand("modprobe cpufreq_userspace");
    findProcessors();
    saveGovernors();
    dbg::info(0) << "Cycling through all cpus..." << std::endl;
    for (const std::string& processor : processors)
        // A governor that isn't known couldn't be put back.
        if (originals.count(processor))
            writeFile(PROCESSORS + processor + GOVERNOR, USERSPACE, "Running system command: ");
}

EventStatus ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::deInitialize() {
    const EventStatus before = eventStatus;
    eventStatus = EventStatus();
    for (auto original = originals.begin(); original != originals.end();) {
        const std::size_t eventCount = eventStatus.getEventCount();
        restore(original->first, original->second);
        original =
            eventStatus.getEventCount() == eventCount ? originals.erase(original) : std::next(original);
    }
    // Fails for a module that is built into the kernel, which is no harm.
    if (isModuleOurs) shellTransport->execute("rmmod cpufreq_userspace");
    isModuleOurs = false;
    const EventStatus failures = eventStatus;
    eventStatus = before;
    eventStatus.append(failures);
    return failures;
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::findProcessors() {
    static const boost::regex NAME("cpu[0-9]+");
    processors.clear();
    for (const std::string& entry : fileSystemOperations->getDirectoryEntries("/sys/devices/system/cpu")) {
        const bool isProcessor = boost::regex_match(entry, NAME);
        dbg::info(0) << "Matching " << entry << std::endl;
        dbg::info(0) << (isProcessor ? "Matched " : "Didn't matched ") << std::endl;
        if (isProcessor) processors.push_back(entry);
    }
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::saveGovernors() {
    for (const std::string& processor : processors) {
        if (originals.count(processor)) continue;
        Original original;
        original.governor = readFile(PROCESSORS + processor + GOVERNOR);
        if (original.governor == USERSPACE) original.frequency = readFile(PROCESSORS + processor + FREQUENCY);
        if (!original.governor.empty()) originals[processor] = original;
    }
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::restore(const std::string& processor,
                                                                       const Original& original) {
    writeFile(PROCESSORS + processor + GOVERNOR, original.governor, "Running system command: ");
    if (!original.frequency.empty()) SetFrequency(original.frequency, processor);
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetGlobalMinFrequency() {
    setGlobalFrequency(MINIMUM, "Min frequency: ", "minFrequency");
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetGlobalMaxFrequency() {
    setGlobalFrequency(MAXIMUM, "Max frequency: ", "maxFrequency");
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::setGlobalFrequency(
    const std::string& limitFile, const char* logText, const char* name) {
    const std::string frequency = readFile(PROCESSORS + "cpu0" + limitFile);
    dbg::info(0) << logText << frequency << std::endl;
    dbg::info(0) << name << " obtained from cpu0: " << frequency << std::endl;
    dbg::info(0) << "Cycling through all cpus..." << std::endl;
    for (const std::string& processor : processors) SetFrequency(frequency, processor);
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetFrequency(std::string frequency,
                                                                            std::string processor) {
    writeFile(PROCESSORS + processor + FREQUENCY, frequency, "Setting frequency to: ");
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::writeFile(const std::string& path,
                                                                         const std::string& value,
                                                                         const char* logText) {
    if (!fileExists(path)) return;
    const std::string command = "echo " + value + " > " + path;
    dbg::info(0) << logText << command << std::endl;
    executeShellCommand(command);
}

std::string ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::readFile(const std::string& path) {
    return fileExists(path) ? fileSystemOperations->readTextFileContents(path) : "";
}

bool ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::fileExists(const std::string& path) {
    const bool exists = fileSystemOperations->createTextFileAccessor(path)->fileExists();
    if (!exists) eventStatus.append(Evt::driverFileDoesNotExist + Msg::filename % path);
    return exists;
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::executeShellCommand(
    const std::string& command) {
    const int exitCode = shellTransport->execute(command);
    if (exitCode == 0) return;
    eventStatus.append(Evt::shellCommandFailure + Msg::actualExpected % exitCode % 0 +
                       Msg::command % command);
}

}  // namespace cpu
