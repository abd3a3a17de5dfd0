// What changes or tests the management processor itself.
//
// A refusal shows in the error code alone. Nothing here is logged or dumped but error codes: the packets hold
// passwords.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

/// The region where the management processor's password and the server's serial number are kept.
class Access_Tavo_EEPROM_Command : public Tavo_Command {
public:
    enum Operation : UINT32 { READ = 1, WRITE = 2, WRITE_SERIAL_NUMBER = 4 };
    static constexpr std::size_t regionSize = 128;

    /// Throws err::SoftwareInvalidArgument unless data to write fill the region.
    Access_Tavo_EEPROM_Command(ChannelInterfaceMessenger& messenger, Operation operation,
                               const ByteVector& writeData);
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual ByteVector getData();

private:
    ChannelInterfaceMessenger& messenger;
    Operation operation;
    ByteVector writeData;
    ByteVector readData;
    UINT32 errorCode = 0;
};

class NetworkLoopbackTestCommand : public Tavo_Command {
public:
    /// The other modes are the management processor's.
    enum Mode : UINT32 { READ_STATISTICS = 15 };

    NetworkLoopbackTestCommand(ChannelInterfaceMessenger& messenger, Mode mode, UINT32 testValue)
        : messenger(messenger), mode(mode), testValue(testValue) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual bool isRunning();
    virtual UINT32 getSentPackets();
    virtual UINT32 getReceivedPackets();
    virtual UINT32 getBadPackets();

private:
    ChannelInterfaceMessenger& messenger;
    Mode mode;
    UINT32 testValue;
    UINT32 errorCode = 0;
    bool running = false;
    UINT32 sentPackets = 0;
    UINT32 receivedPackets = 0;
    UINT32 badPackets = 0;
};

class ResetToFactoryDefaultsCommand : public Tavo_Command {
public:
    /// Seven kinds of reset, from 0 on; the management processor refuses all others.
    enum Action : UINT32 {};

    ResetToFactoryDefaultsCommand(ChannelInterfaceMessenger& messenger, Action action)
        : messenger(messenger), action(action) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;

private:
    ChannelInterfaceMessenger& messenger;
    Action action;
    UINT32 errorCode = 0;
};

class LogoutLoginWithPasswordCommand : public Tavo_Command {
public:
    enum Action : UINT32 { LOGIN = 0 };

    /// Throws err::SoftwareInvalidArgument for a text of 128 characters or more.
    LogoutLoginWithPasswordCommand(ChannelInterfaceMessenger& messenger, const std::string& userName,
                                   const std::string& password, Action action);
    EventStatus execute() override;
    UINT32 getErrorCode() override;

private:
    ChannelInterfaceMessenger& messenger;
    UINT32 errorCode = 0;
    std::string userName;
    std::string password;
    Action action;
};

}  // namespace Tavo::SMIF
