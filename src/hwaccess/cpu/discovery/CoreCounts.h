// How many cores a package has, how many of them are enabled, and whether a core runs several threads.
#pragma once

#include "events/UserMessageStringifier.h"
#include "hwaccess/cpu/discovery/EnabledCoreCountHelper.h"

namespace cpu {

class CorePropertyOperation;

struct CoreProperty {
    const char* operation;      // its name in the log
    const char* lastParameter;  // of the operation's constructor
    const PropertyName& name;
    std::string (CorePropertyOperation::*find)(EventStatus& status);
};

class CorePropertyOperation : public PackagePropertyOperation {
public:
    CorePropertyOperation(const CoreProperty& property, ThreadOperations& threadOperations,
                          CPUID::CommandFactory& cpuidCommands, SMBIOS_Operations& smbiosOperations,
                          const ProcessorPackageHandle& package, UserMessageStringifier& stringifier);
    Property getProperty() override;

    // The values of the properties.
    std::string findNumberOfCores(EventStatus& status);
    std::string findNumberOfCoresEnabled(EventStatus& status);
    /// Processors of other makers than Intel aren't.
    std::string findHyperthreadingCapable(EventStatus& status);
    std::string findHyperthreadingEnabled(EventStatus& status);

private:
    Optional<unsigned int> findNumberOfCores__CPUID(EventStatus& status);
    std::string toText(bool answer) const;

    const CoreProperty& property;
    ThreadOperations& threadOperations;
    CPUID::CommandFactory& cpuidCommands;
    SMBIOS_Operations& smbiosOperations;
    UserMessageStringifier& stringifier;
    EnabledCoreCountHelper enabledCores;
};

namespace CoreProperties {
extern const CoreProperty NUMBER, NUMBER_ENABLED, HYPERTHREADING_CAPABLE, HYPERTHREADING_ENABLED;
}

}  // namespace cpu
