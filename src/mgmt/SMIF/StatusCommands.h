// The management processor's overall status, and the security jumper on its board.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

#pragma pack(push, 1)
struct GetStatusResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode;
    UINT8 connections;  // bit 4: remote connection established, bit 6: login attempts exceeded
    UINT8 unused1;
    UINT16 maxUsers;
    UINT8 minorVersion;
    UINT8 majorVersion;
    UINT32 firmwareDate;
    UINT32 selfDiagnosticErrors;  // a bit for each part that failed
    UINT32 currentDateTime;
    UINT32 hardwareVersion;
    char serialNumber[20];
    UINT8 unused2[14];
    UINT8 boardClass;
    UINT8 unused3;
    UINT8 isRemoteConsoleInUse;
    UINT8 application;
    UINT8 reserved[29];
};
#pragma pack(pop)
static_assert(sizeof(GetStatusResponse) == 101);

class GetStatusCommand : public Tavo_Command {
public:
    GetStatusCommand(ChannelInterfaceMessenger& messenger, const TimeOperationsPtr& timeOperations);

    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual bool isRemoteConsoleInUse();
    virtual UINT8 getMajorVersion();
    virtual UINT8 getMinorVersion();
    virtual UINT32 getHardwareVersion();
    virtual UINT8 getQAV_Class();
    virtual UINT8 getApplication();
    virtual UINT32 getSelfDiagnosticErrorStatus();
    virtual UINT32 getMaxUsers();
    virtual bool isRemoteConnectionEstablished();
    virtual bool hasLoginAttemptsExceeded();
    virtual UINT32 getCurrentDateTime();
    virtual std::string getSerialNumber();
    virtual UINT32 getFirmwareDate();

    // What failed in the management processor's self-test.
    virtual bool getNVRAM_InterfaceErrorStatus();
    virtual bool getNIC_ErrorStatus();
    virtual bool getCPLD_ErrorStatus();
    virtual bool getSRAM_ErrorStatus();
    virtual bool getEEPROM_ErrorStatus();
    virtual bool getI2C_ErrorStatus();
    virtual bool getBootBlockErrorStatus();
    virtual bool getThreadInitializationErrorStatus();
    virtual bool getRackInfrastructureErrorStatus();

private:
    const GetStatusResponse& reply(const char* getter) const;
    bool hasError(const char* getter, unsigned int bit) const;

    ChannelInterfaceMessenger& messenger;
    TimeOperationsPtr timeOperations;
    GetStatusResponse response = {};
    std::string serialNumber;
};

#pragma pack(push, 1)
struct SetStatusRequest {
    ChannelInterfaceMessageHeader header = makeHeader<SetStatusRequest>(0x03);
    UINT32 unused1 = 0;
    UINT8 firstFlags = 0;
    UINT8 secondFlags = 0;
    UINT8 unused2[86] = {};
};
#pragma pack(pop)
static_assert(sizeof(SetStatusRequest) == 100);

/// Both flags set: clears the management processor's event log.
class SetStatusCommand : public Tavo_Command {
public:
    SetStatusCommand(ChannelInterfaceMessenger& messenger, bool firstFlag, bool secondFlag);
    EventStatus execute() override;
    UINT32 getErrorCode() override;

private:
    ChannelInterfaceMessenger& messenger;
    SetStatusRequest request;
    UINT32 errorCode = 0;
};

class GetSecurityJumperStateCommand : public Tavo_Command {
public:
    explicit GetSecurityJumperStateCommand(ChannelInterfaceMessenger& messenger) : messenger(messenger) {}
    EventStatus execute() override;
    /// Always 0: the reply has no error word.
    UINT32 getErrorCode() override;
    virtual bool isJumperSet();

private:
    ChannelInterfaceMessenger& messenger;
    bool isSet = false;
};

}  // namespace Tavo::SMIF
