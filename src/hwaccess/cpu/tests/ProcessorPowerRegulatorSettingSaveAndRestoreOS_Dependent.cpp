#include "hwaccess/cpu/tests/ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent.h"

#include <boost/make_shared.hpp>
#include <boost/regex.hpp>

#include <algorithm>
#include <atomic>
#include <map>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"

namespace cpu {

namespace {

constexpr char PROCESSORS[] = "/sys/devices/system/cpu/";
constexpr std::string_view NAME_PREFIX = "cpu";
constexpr char GOVERNOR[] = "/cpufreq/scaling_governor";
constexpr char GOVERNORS[] = "/cpufreq/scaling_available_governors";
constexpr char FREQUENCY[] = "/cpufreq/scaling_setspeed";
constexpr char MINIMUM[] = "/cpufreq/scaling_min_freq";
constexpr char MAXIMUM[] = "/cpufreq/scaling_max_freq";
constexpr char LOWEST[] = "/cpufreq/cpuinfo_min_freq";  // whatever minimum somebody has chosen
constexpr char USERSPACE[] = "userspace";
constexpr char NO_FREQUENCY[] = "<unsupported>";  // the governor is another one
constexpr char NO_LIMIT[] = "2147483647";

/// Governors and frequencies go through the shell: nothing else is taken for one.
bool isWord(const std::string& text) {
    return !text.empty() && text.find_first_not_of(
                                "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"
                                "0123456789_-") == std::string::npos;
}

/// Those that can't be switched off lack the file.
bool isSwitchedOff(const FileSystemOperations& files, const std::string& processor) {
    return files.readTextFileContents(PROCESSORS + processor + "/online") == "0";
}

/// Linux switches a processor off after too many cache errors. Then its files refuse everything, unless it
/// shares them with others.
EventStatus explainFailure(const EventStatus& status, const FileSystemOperations& files,
                           const std::string& processor) {
    if (!status.hasFailureEvents() || !isSwitchedOff(files, processor)) return status;
    return Evt::logicalProcessorMissing + Msg::logicalProcessorN % processor.substr(NAME_PREFIX.size());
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
        eventStatus.append(owedSettings.save(limitOf(processor, MINIMUM)));
        if (!isUserspaceOffered) return;
        const ServerSetting governor = governorOf(processor);
        std::string present;
        eventStatus.append(governor.read(present));
        if (eventStatus.hasFailureEvents()) return;
        eventStatus.append(owedSettings.save(withTuning(governor, present, processor)));
        if (present != USERSPACE) return;
        // Whoever chooses another governor leaves no frequency to put back.
        ServerSetting frequency = frequencyOf(processor);
        frequency.write = [frequency](const std::string& original) {
            const EventStatus status = frequency.write(original);
            std::string present;
            frequency.read(present);
            return present == NO_FREQUENCY ? EventStatus() : status;
        };
        frequency.movesByItself = true;  // with the limits
        eventStatus.append(owedSettings.save(frequency));
        withChosenFrequency.insert(processor);
    });
    dbg::info(0) << "Cycling through all cpus..." << std::endl;
    forEachProcessor([this](const std::string& processor) {
        if (isUserspaceOffered) eventStatus.append(owedSettings.change(governorOf(processor), USERSPACE));
        if (!eventStatus.hasFailureEvents()) saveMaximum(processor);
    });
}

/// The file shows the limit in force. Put back, one that heat or the firmware has set would outlast its
/// reason: only what differs without a limit is somebody's choice. Both are read at once, since heat ends.
void ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::saveMaximum(const std::string& processor) {
    const ServerSetting maximum = limitOf(processor, MAXIMUM);
    // No lock: the host may exit in a signal handler while this is put back.
    const auto isChosen = boost::make_shared<std::atomic<bool>>(true);
    ServerSetting saved = maximum;
    saved.write = [maximum, isChosen](const std::string& original) {
        return maximum.write(*isChosen ? original : NO_LIMIT);
    };
    eventStatus.append(owedSettings.save(saved));
    std::string present;
    eventStatus.append(maximum.read(present));
    if (!eventStatus.hasFailureEvents()) eventStatus.append(owedSettings.change(maximum, NO_LIMIT));
    if (eventStatus.hasFailureEvents()) return;
    *isChosen = !owedSettings.ignoresChange(maximum);
    if (*isChosen) eventStatus.append(owedSettings.change(maximum, present));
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
        if (isProcessor && !isSwitchedOff(*fileSystemOperations, entry)) processors.push_back(entry);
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
        eventStatus.append(
            explainFailure(readFile(*fileSystemOperations, PROCESSORS + processor + limitFile, frequency),
                           *fileSystemOperations, processor));
        dbg::info(0) << logText << frequency << std::endl;
        if (eventStatus.hasFailureEvents()) return;
        // The minimum first, since nothing can be below it. Drivers have minimums of their own, too: these
        // give way to the maximum alone.
        for (const char* limit : {MINIMUM, MAXIMUM})
            if (!eventStatus.hasFailureEvents())
                eventStatus.append(owedSettings.change(limitOf(processor, limit), frequency));
        if (isUserspaceOffered && !eventStatus.hasFailureEvents()) SetFrequency(frequency, processor);
    });
}

bool ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::areLimitsOverruled() const {
    return std::any_of(processors.begin(), processors.end(), [this](const std::string& processor) {
        return owedSettings.isOverruled(limitOf(processor, MAXIMUM));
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
    return settingOf(processor, GOVERNOR, Msg::governorStays, "Running system command: ");
}

/// Linux forgets how a governor was tuned once no processor uses it. The files are the processor's own, or
/// those of all.
ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::withTuning(
    ServerSetting governor, const std::string& present, const std::string& processor) const {
    std::map<std::string, std::string> tuning;
    for (const std::string& owner : {processor + "/", std::string()})
        for (const std::string& path :
             fileSystemOperations->getSubdirectoryEntries(PROCESSORS + owner + "cpufreq/" + present, "/", ""))
            tuning[path] = fileSystemOperations->readTextFileContents(path);
    governor.write = [write = governor.write, tuning, files = fileSystemOperations,
                      shell = shellTransport](const std::string& original) {
        EventStatus status = write(original);
        if (status.hasFailureEvents()) return status;
        for (const auto& [path, value] : tuning)
            if (isWord(value) && files->readTextFileContents(path) != value)
                status.append(writeFile(*files, *shell, path, value, "Tuning the governor: "));
        return status;
    };
    return governor;
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::frequencyOf(
    const std::string& processor) const {
    return settingOf(processor, FREQUENCY, Msg::frequencyStays, "Setting frequency to: ");
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::limitOf(
    const std::string& processor, const std::string& file) const {
    ServerSetting limit =
        settingOf(processor, file, file == MINIMUM ? Msg::minimumFrequencyStays : Msg::maximumFrequencyStays,
                  "Setting frequency limit to: ");
    limit.movesByItself = true;  // with heat, and what the firmware allows
    // Linux applies a limit some time later, but all of them at once when it is given a governor.
    limit.write = [write = limit.write, governor = governorOf(processor)](const std::string& frequency) {
        const EventStatus status = write(frequency);
        std::string present;
        if (status.hasFailureEvents() || governor.read(present).hasFailureEvents()) return status;
        return governor.write(present);
    };
    return limit;
}

ServerSetting ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent::settingOf(
    const std::string& processor, const std::string& file, const UserMessage& message,
    const char* logText) const {
    const std::string path = PROCESSORS + processor + file;
    return {path, message % processor,
            [files = fileSystemOperations, processor, path](std::string& word) {
                const EventStatus status = readFile(*files, path, word);
                return word == NO_FREQUENCY ? EventStatus() : explainFailure(status, *files, processor);
            },
            [files = fileSystemOperations, shell = shellTransport, processor, path,
             logText](const std::string& word) {
                return explainFailure(writeFile(*files, *shell, path, word, logText), *files, processor);
            }};
}

}  // namespace cpu
