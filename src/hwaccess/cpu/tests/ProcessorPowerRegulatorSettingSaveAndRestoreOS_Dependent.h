// The frequencies of all processors, through the kernel's cpufreq files.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "files/FileSystemOperations.h"
#include "hwaccess/cpu/tests/OwedSettings.h"
#include "os/ShellTransport.h"

namespace cpu {

/// After Initialize() the frequencies are the user's to set, until the owed settings are paid. A driver
/// without a governor for that, such as intel_pstate, gets limits alone. What goes wrong is collected, and
/// nothing throws but an unreadable processor directory.
class ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent : boost::noncopyable {
public:
    ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent(
        const FileSystemOperationsPtr& fileSystemOperations,
        const boost::shared_ptr<shell::ShellTransport>& shellTransport, OwedSettings& owedSettings)
        : fileSystemOperations(fileSystemOperations),
          shellTransport(shellTransport),
          owedSettings(owedSettings) {}
    virtual ~ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent() {}

    /// Changes no governor unless all could be saved: a processor that stays fast would hide that others do.
    virtual void Initialize();
    /// For the end, when the governors are as they were.
    virtual void deInitialize();
    /// To each processor's own limits, the upper one first: the lower one replaces it.
    virtual void SetGlobalMinFrequency();
    virtual void SetGlobalMaxFrequency();
    virtual void SetFrequency(std::string frequency, std::string processor);
    /// Whether another program has changed the limits since they were set.
    virtual bool areLimitsOverruled() const;
    /// All events since Initialize().
    virtual EventStatus getEventStatus() { return eventStatus; }

private:
    void findProcessors();
    void saveMaximum(const std::string& processor);
    /// Loads the governor's module if it takes that.
    void offerUserspace();
    /// Until something fails: the other processors would tell the same.
    void forEachProcessor(const boost::function<void(const std::string& processor)>& action) const;
    void setGlobalFrequency(const std::string& limitFile, const char* logText);
    ServerSetting governorOf(const std::string& processor) const;
    /// Puts the present governor back as it was tuned.
    ServerSetting withTuning(ServerSetting governor, const std::string& present,
                             const std::string& processor) const;
    ServerSetting frequencyOf(const std::string& processor) const;
    /// The lower or the upper one, by its file.
    ServerSetting limitOf(const std::string& processor, const std::string& file) const;
    /// By its file. The message lacks the processor.
    ServerSetting settingOf(const std::string& processor, const std::string& file, const UserMessage& message,
                            const char* logText) const;

    FileSystemOperationsPtr fileSystemOperations;
    boost::shared_ptr<shell::ShellTransport> shellTransport;
    OwedSettings& owedSettings;
    EventStatus eventStatus;
    std::vector<std::string> processors;        // "cpu0", "cpu1", ... without those that are switched off
    std::set<std::string> withChosenFrequency;  // to be put back: no governor does it
    bool isUserspaceOffered = false;
    bool isModuleOurs = false;
};

}  // namespace cpu
