// Keeps the processors' power regulator at a setting for as long as it lives.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "events/EventStatus.h"
#include "mgmt/ProcessorPowerRegulatorSetting.h"

namespace Tavo {

class CommandFactory;
typedef boost::shared_ptr<CommandFactory> CommandFactoryPtr;

/// Changes nothing unless the original setting could be read. Needs no session of the management library.
class ProcessorPowerRegulatorSettingSetAndRestore : boost::noncopyable {
public:
    /// Does nothing.
    ProcessorPowerRegulatorSettingSetAndRestore() = default;
    /// Reads the setting, and writes it back at the end.
    explicit ProcessorPowerRegulatorSettingSetAndRestore(const CommandFactoryPtr& commandFactory);
    /// Then sets another one. What goes wrong is an event: the setting may have changed all the same.
    ProcessorPowerRegulatorSettingSetAndRestore(const CommandFactoryPtr& commandFactory,
                                                ProcessorPowerRegulatorSetting setting);
    virtual ~ProcessorPowerRegulatorSettingSetAndRestore();

    /// What the commands of the constructor reported.
    virtual EventStatus getEventStatus() const { return eventStatus; }

    /// Leaves the original setting to the caller, who goes on with these.
    virtual void release() { originalSetting = NoSetting; }
    virtual EventStatus read(ProcessorPowerRegulatorSetting& setting) const;
    virtual EventStatus write(ProcessorPowerRegulatorSetting setting) const;

private:
    CommandFactoryPtr commandFactory;
    EventStatus eventStatus;
    ProcessorPowerRegulatorSetting originalSetting = NoSetting;
};

typedef boost::shared_ptr<ProcessorPowerRegulatorSettingSetAndRestore>
    ProcessorPowerRegulatorSettingSetAndRestorePtr;

}  // namespace Tavo
