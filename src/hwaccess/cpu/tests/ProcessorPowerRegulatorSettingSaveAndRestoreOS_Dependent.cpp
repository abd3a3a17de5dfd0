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

/// Governors and frequencies go through the shell: nothing else is taken for one.
bool isWord(const std::string& text) {
    return !text.empty() && text.find_first_not_of(
                                "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"
                                "0123456789_-") == std::string::npos;
}

EventStatus execute(shell::ShellTransport& shell, const std::string& command) {
    const int exitCode = shell.execute(command);
    if (exitCode == 0) return EventStatus();
    return Evt::shellCommandFailure + Msg::actualExpected % exitCode % 0 + Msg::command % command;
}

EventStatus readFile(const FileSystemOperations& files, const std::string& path, std::string& word) {
    if (!files.createTextFileAccessor(path)->fileExists())
        return Evt::driverFileDoesNotExist + Msg::filename % path;
    word = files.readTextFileContents(path);
    return isWord(word) ? EventStatus() : Evt::unexpectedFileOperationError + Msg::filename % path;
}

EventStatus writeFile(const FileSystemOperations& files, shell::ShellTransport& shell,
                      const std::string& path, const std::string& word, const char* logText) {
    if (!files.createTextFileAccessor(path)->fileExists())
        return Evt::driverFileDoesNotExist + Msg::filename % path;
    const std::string command = "echo " + word + " > " + path;
    dbg::info(0) << logText << command << std::endl;
    return execute(shell, command);
}

}  // namespace

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::Initialize() {
    eventStatus = EventStatus();
    isModuleOurs = shellTransport->execute(
                       "rc=`lsmod | grep cpufreq_userspace > /dev/null 2>&1;echo $?`; exit $rc") != 0;
    if (isModuleOurs) eventStatus.append(execute(*shellTransport, "modprobe cpufreq_userspace"));
    findProcessors();
    std::vector<ServerSetting> governors;
    for (const std::string& processor : processors) {
        governors.push_back(governorOf(processor));
        eventStatus.append(owedSettings.save(governors.back()));
        std::string governor;
        governors.back().read(governor);
        if (governor != USERSPACE) continue;
        eventStatus.append(owedSettings.save(frequencyOf(processor)));
        withChosenFrequency.insert(processor);
    }
    if (eventStatus.hasFailureEvents()) return;
    dbg::info(0) << "Cycling through all cpus..." << std::endl;
    eventStatus.append(owedSettings.change(governors, USERSPACE));
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::deInitialize() {
    // Fails for a module that is built into the kernel, which is no harm.
    if (isModuleOurs) shellTransport->execute("rmmod cpufreq_userspace");
    isModuleOurs = false;
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::findProcessors() {
    static const boost::regex NAME("cpu[0-9]+");
    processors.clear();
    withChosenFrequency.clear();
    for (const std::string& entry : fileSystemOperations->getDirectoryEntries("/sys/devices/system/cpu")) {
        const bool isProcessor = boost::regex_match(entry, NAME);
        dbg::info(0) << "Matching " << entry << std::endl;
        dbg::info(0) << (isProcessor ? "Matched " : "Didn't matched ") << std::endl;
        // Those that can't be switched off lack the file.
        if (isProcessor && fileSystemOperations->readTextFileContents(PROCESSORS + entry + "/online") != "0")
            processors.push_back(entry);
    }
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetGlobalMinFrequency() {
    setGlobalFrequency(MINIMUM, "Min frequency: ", "minFrequency");
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetGlobalMaxFrequency() {
    setGlobalFrequency(MAXIMUM, "Max frequency: ", "maxFrequency");
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::setGlobalFrequency(
    const std::string& limitFile, const char* logText, const char* name) {
    const std::string& first = processors.at(0);
    std::string frequency;
    eventStatus.append(readFile(*fileSystemOperations, PROCESSORS + first + limitFile, frequency));
    if (eventStatus.hasFailureEvents()) return;
    dbg::info(0) << logText << frequency << std::endl;
    dbg::info(0) << name << " obtained from " << first << ": " << frequency << std::endl;
    dbg::info(0) << "Cycling through all cpus..." << std::endl;
    for (const std::string& processor : processors) SetFrequency(frequency, processor);
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetFrequency(std::string frequency,
                                                                            std::string processor) {
    const ServerSetting setting = frequencyOf(processor);
    eventStatus.append(withChosenFrequency.count(processor) ? owedSettings.change({setting}, frequency)
                                                            : setting.write(frequency));
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::governorOf(
    const std::string& processor) const {
    const std::string path = PROCESSORS + processor + GOVERNOR;
    return {path, Msg::governorStays % processor,
            [files = fileSystemOperations, path](std::string& governor) {
                return readFile(*files, path, governor);
            },
            [files = fileSystemOperations, shell = shellTransport, path](const std::string& governor) {
                EventStatus status = writeFile(*files, *shell, path, governor, "Running system command: ");
                if (status.hasFailureEvents()) return status;
                // The exit status of the command can get lost.
                std::string present;
                status = readFile(*files, path, present);
                if (!status.hasFailureEvents() && present != governor)
                    status = Evt::shellCommandFailure + Msg::actualExpected % present % governor;
                return status;
            }};
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::frequencyOf(
    const std::string& processor) const {
    const std::string path = PROCESSORS + processor + FREQUENCY;
    return {path, Msg::frequencyStays % processor,
            [files = fileSystemOperations, path](std::string& frequency) {
                return readFile(*files, path, frequency);
            },
            [files = fileSystemOperations, shell = shellTransport, path](const std::string& frequency) {
                return writeFile(*files, *shell, path, frequency, "Setting frequency to: ");
            }};
}

}  // namespace cpu
