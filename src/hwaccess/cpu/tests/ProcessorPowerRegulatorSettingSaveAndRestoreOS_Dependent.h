// The frequencies of all processors, through the kernel's cpufreq files.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "datafiles/FileSystemOperations.h"
#include "events/EventStatus.h"
#include "os/ShellTransport.h"

namespace cpu {

/// Between Initialize() and deInitialize() the frequencies are the user's to set. What goes wrong is
/// collected, and nothing throws but an unreadable processor directory.
class ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent : boost::noncopyable {
public:
    ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent(
        const FileSystemOperationsPtr& fileSystemOperations,
        const boost::shared_ptr<shell::ShellTransport>& shellTransport)
        : fileSystemOperations(fileSystemOperations), shellTransport(shellTransport) {}
    virtual ~ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent() {}

    /// Saves every processor's governor before it changes the first: processors can share one.
    virtual void Initialize();
    /// Puts the governors back, also after an Initialize() that threw. What couldn't be put back is in the
    /// result, and stays saved over the next Initialize().
    virtual EventStatus deInitialize();
    /// To the limits of the first processor.
    virtual void SetGlobalMinFrequency();
    virtual void SetGlobalMaxFrequency();
    virtual void SetFrequency(std::string frequency, std::string processor);
    /// All events since Initialize().
    virtual EventStatus getEventStatus() { return eventStatus; }

private:
    struct Original {
        std::string governor;
        std::string frequency;  // where the governor leaves it to the user
    };

    void findProcessors();
    void saveGovernors();
    void setGlobalFrequency(const std::string& limitFile, const char* logText, const char* name);
    void restore(const std::string& processor, const Original& original);

    /// Nothing but an event when the file is missing.
    void writeFile(const std::string& path, const std::string& value, const char* logText);
    std::string readFile(const std::string& path);
    bool fileExists(const std::string& path);
    void executeShellCommand(const std::string& command);

    FileSystemOperationsPtr fileSystemOperations;
    boost::shared_ptr<shell::ShellTransport> shellTransport;
    EventStatus eventStatus;
    std::vector<std::string> processors;  // "cpu0", "cpu1", ...
    std::map<std::string, Original> originals;
    bool isModuleOurs = false;
};

}  // namespace cpu
