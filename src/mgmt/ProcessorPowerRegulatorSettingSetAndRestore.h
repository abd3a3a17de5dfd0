// Keeps the processors' power regulator at a setting for as long as it lives.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "events/EventStatus.h"
#include "mgmt/ProcessorPowerRegulatorSetting.h"

namespace Tavo {

class CommandFactory;
typedef boost::shared_ptr<CommandFactory> CommandFactoryPtr;

/// Changes nothing unless the original setting could be read.
class ProcessorPowerRegulatorSettingSetAndRestore : boost::noncopyable {
public:
    /// Does nothing.
    ProcessorPowerRegulatorSettingSetAndRestore() = default;
    /// Reads the setting, and writes it back at the end.
    explicit ProcessorPowerRegulatorSettingSetAndRestore(const CommandFactoryPtr& commandFactory);
    ProcessorPowerRegulatorSettingSetAndRestore(const CommandFactoryPtr& commandFactory,
                                                ProcessorPowerRegulatorSetting setting);
    virtual ~ProcessorPowerRegulatorSettingSetAndRestore();

    /// What all commands so far reported.
    virtual EventStatus getEventStatus() const { return eventStatus; }
    /// Writes the original setting back; no failure when it is in force all the same. Once that has worked,
    /// the destructor has nothing left to do.
    virtual EventStatus restore();

private:
    void storeOriginalProcessorPowerRegulatorSetting();
    bool isOriginalSettingInForce() const;
    EventStatus setProcessorPowerRegulatorSetting(ProcessorPowerRegulatorSetting setting);

    CommandFactoryPtr commandFactory;
    ProcessorPowerRegulatorSetting originalSetting = Dynamic;
    EventStatus eventStatus;
    bool originalSettingStored = false;
};

typedef boost::shared_ptr<ProcessorPowerRegulatorSettingSetAndRestore>
    ProcessorPowerRegulatorSettingSetAndRestorePtr;

}  // namespace Tavo
