// The management processor's event log, its flash service and the server's power controller.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

/// After a refusal the getters answer from the last success, or 0.
class GetTAVO_EventLogCommand : public Tavo_Command {
public:
    /// The request has no place for an entry's index.
    GetTAVO_EventLogCommand(ChannelInterfaceMessenger& messenger, const TimeOperationsPtr& timeOperations,
                            UINT32)
        : messenger(messenger), timeOperations(timeOperations) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual UINT16 getTotalNumberOfEntriesInEventLog();
    virtual UINT32 getEventDateAndTimeOfLatestLogEntry();

private:
    ChannelInterfaceMessenger& messenger;
    TimeOperationsPtr timeOperations;
    UINT32 errorCode = 0;
    UINT16 entryCount = 0;
    UINT32 latestEntryTime = 0;
};

/// The functions' codes are the management processor's; 4 asks for versions. Nothing can be read after a
/// refusal.
class FlashCommand : public Tavo_Command {
public:
    FlashCommand(ChannelInterfaceMessenger& messenger, const TimeOperationsPtr& timeOperations,
                 UINT32 function)
        : messenger(messenger), timeOperations(timeOperations), function(function) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual UINT8 getTAVO_CPLD_Version();

private:
    ChannelInterfaceMessenger& messenger;
    TimeOperationsPtr timeOperations;
    UINT32 function;
    UINT32 errorCode = 0;
    UINT8 cpldVersion = 0;
};

class GetPowerPicInfoCommand : public Tavo_Command {
public:
    explicit GetPowerPicInfoCommand(ChannelInterfaceMessenger& messenger) : messenger(messenger) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual std::string getFirmwareVersion();
    virtual std::string getPowerPicType();

private:
    ChannelInterfaceMessenger& messenger;
    UINT32 errorCode = 0;
    std::string firmwareVersion;
    UINT16 picType = 0;
};

}  // namespace Tavo::SMIF
