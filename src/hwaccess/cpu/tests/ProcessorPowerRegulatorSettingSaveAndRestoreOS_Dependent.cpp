#include "hwaccess/cpu/tests/ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent.h"

#include <boost/regex.hpp>

#include <algorithm>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"

namespace cpu {

namespace {

const std::string PROCESSORS = "/sys/devices/system/cpu/";
const std::string GOVERNOR = "/cpufreq/scaling_governor";
const std::string GOVERNORS = "/cpufreq/scaling_available_governors";
const std::string FREQUENCY = "/cpufreq/scaling_setspeed";
const std::string MINIMUM = "/cpufreq/scaling_min_freq";
const std::string MAXIMUM = "/cpufreq/scaling_max_freq";
const std::string LOWEST = "/cpufreq/cpuinfo_min_freq";  // whatever minimum somebody has chosen
const std::string USERSPACE = "userspace";
const std::string NO_FREQUENCY = "<unsupported>";  // the governor is another one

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
    findProcessors();
    offerUserspace();
    forEachProcessor([this](const std::string& processor) {
        eventStatus.append(owedSettings.save(minimumOf(processor)));
        ServerSetting frequency = frequencyOf(processor);
        if (isUserspaceOffered) {
            const ServerSetting governor = governorOf(processor);
            eventStatus.append(owedSettings.save(governor));
            std::string present;
            governor.read(present);
            if (present != USERSPACE) return;
            // Whoever chooses another governor leaves no frequency to put back.
            frequency.write = [frequency](const std::string& original) {
                const EventStatus status = frequency.write(original);
                std::string present;
                frequency.read(present);
                return present == NO_FREQUENCY ? EventStatus() : status;
            };
        }
        eventStatus.append(owedSettings.save(frequency));
        withChosenFrequency.insert(processor);
    });
    if (!isUserspaceOffered || eventStatus.hasFailureEvents()) return;
    dbg::info(0) << "Cycling through all cpus..." << std::endl;
    forEachProcessor([this](const std::string& processor) {
        eventStatus.append(owedSettings.change(governorOf(processor), USERSPACE));
    });
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::offerUserspace() {
    const auto isOffered = [this] {
        return std::all_of(processors.begin(), processors.end(), [this](const std::string& processor) {
            return fileSystemOperations->readTextFileContents(PROCESSORS + processor + GOVERNORS)
                       .find(USERSPACE) != std::string::npos;
        });
    };
    isUserspaceOffered = isOffered();
    if (isUserspaceOffered) return;
    isModuleOurs = shellTransport->execute(
                       "rc=`lsmod | grep cpufreq_userspace > /dev/null 2>&1;echo $?`; exit $rc") != 0;
    if (isModuleOurs) shellTransport->execute("modprobe cpufreq_userspace");
    isUserspaceOffered = isOffered();
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::deInitialize() {
    // Fails for a module that is built into the kernel, which is no harm.
    if (isModuleOurs) shellTransport->execute("rmmod cpufreq_userspace");
    isModuleOurs = false;
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::findProcessors() {
    static const auto& NAME = *lasting(boost::regex("cpu[0-9]+"));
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
    setGlobalFrequency(LOWEST, "Min frequency: ");
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetGlobalMaxFrequency() {
    setGlobalFrequency(MAXIMUM, "Max frequency: ");
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::setGlobalFrequency(
    const std::string& limitFile, const char* logText) {
    dbg::info(0) << "Cycling through all cpus..." << std::endl;
    forEachProcessor([&](const std::string& processor) {
        std::string frequency;
        eventStatus.append(readFile(*fileSystemOperations, PROCESSORS + processor + limitFile, frequency));
        dbg::info(0) << logText << frequency << std::endl;
        if (eventStatus.hasFailureEvents()) return;
        // Before the frequency, which can't be lower. Some governors always take the minimum.
        eventStatus.append(owedSettings.change(minimumOf(processor), frequency));
        if (!eventStatus.hasFailureEvents()) SetFrequency(frequency, processor);
    });
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::forEachProcessor(
    const boost::function<void(const std::string&)>& action) const {
    for (const std::string& processor : processors)
        if (!eventStatus.hasFailureEvents()) action(processor);
}

void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::SetFrequency(std::string frequency,
                                                                            std::string processor) {
    const ServerSetting setting = frequencyOf(processor);
    eventStatus.append(withChosenFrequency.count(processor) ? owedSettings.change(setting, frequency)
                                                            : setting.write(frequency));
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::governorOf(
    const std::string& processor) const {
    return settingOf(PROCESSORS + processor + GOVERNOR, Msg::governorStays % processor,
                     "Running system command: ");
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::frequencyOf(
    const std::string& processor) const {
    const auto& [file, message] = isUserspaceOffered ? std::pair(FREQUENCY, Msg::frequencyStays)
                                                     : std::pair(MAXIMUM, Msg::maximumFrequencyStays);
    return settingOf(PROCESSORS + processor + file, message % processor, "Setting frequency to: ");
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::minimumOf(
    const std::string& processor) const {
    return settingOf(PROCESSORS + processor + MINIMUM, Msg::minimumFrequencyStays % processor,
                     "Setting minimum frequency to: ");
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::settingOf(const std::string& path,
                                                                                  const UserMessage& message,
                                                                                  const char* logText) const {
    return {path, message,
            [files = fileSystemOperations, path](std::string& word) {
                const EventStatus status = readFile(*files, path, word);
                return word == NO_FREQUENCY ? EventStatus() : status;
            },
            [files = fileSystemOperations, shell = shellTransport, path, logText](const std::string& word) {
                return writeFile(*files, *shell, path, word, logText);
            }};
}

}  // namespace cpu
