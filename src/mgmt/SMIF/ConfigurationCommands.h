// The management processor's security settings, its options, and its command line on the serial port.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

#pragma pack(push, 1)
// Packed, so the fields sit at the reply's own byte offsets: the 8-byte header, then the error
// word at offset 8, where RefusalRule looks by default. A field that is added, removed or resized
// shifts whatever follows it, so the unused parts have to keep their sizes.
struct GetSecurityConfigurationResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT32 minimum128BitCipher = 0;
    UINT32 isAES_ClientAuthenticationRequired = 0;
    UINT32 unused1 = 0;
    UINT32 sessionTimeout = 0;
    UINT16 passwordLength = 0;
    UINT16 hackerThreshold = 0;  // failed logins
    UINT16 anonymousIDResponseLevel = 0;
    UINT8 unused2[244] = {};
};
struct GetMiscellaneousConfigurationResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT32 unused1 = 0;
    UINT32 postErrorCode = 0;
    // Single bits, taken out by option() with a byte index of 0 or 1 and a bit counted from the
    // lowest.
    UINT8 options[2] = {};  // see the getters
    UINT8 unused2[14] = {};
    // A text of 50 characters leaves no room for a closing zero, so read the field with a bounded
    // function such as readText, not as a C string.
    char serverName[50] = {};
    char serverID[10] = {};
    UINT32 usbStatus = 0;
    UINT32 unused3 = 0;
};
#pragma pack(pop)
// 8 for the header, 5 * 4 for the words, 3 * 2 for the half words and 244 unused bytes make 278.
static_assert(sizeof(GetSecurityConfigurationResponse) == 278);
static_assert(sizeof(GetMiscellaneousConfigurationResponse) == 104);

class GetSecurityConfigurationCommand : public Tavo_Command {
public:
    // Keeps a reference, so the messenger has to outlive the command.
    explicit GetSecurityConfigurationCommand(ChannelInterfaceMessenger& messenger) : messenger(messenger) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual UINT32 getMinimum128BitCipher();
    virtual UINT32 isAES_ClientAuthenticationRequired();
    virtual UINT32 getSessionTimeout();
    virtual UINT16 getPasswordLength();
    virtual UINT16 getHackerThreshold();
    virtual UINT16 getAnonymousIDResponseLevel();

private:
    const GetSecurityConfigurationResponse& reply(const char* getter) const;

    ChannelInterfaceMessenger& messenger;
    GetSecurityConfigurationResponse response;
};

/// Options are 0 or 1. Nothing can be read after a refusal.
class GetMiscellaneousConfigurationCommand : public Tavo_Command {
public:
    GetMiscellaneousConfigurationCommand(ChannelInterfaceMessenger& messenger,
                                         const TimeOperationsPtr& timeOperations)
        : messenger(messenger), timeOperations(timeOperations) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual UINT32 isTAVO_Enabled();
    virtual UINT32 getPostErrorCode();
    virtual UINT32 getVETRIX_Status();
    virtual UINT32 getEmergencyMgmtSerialService();
    virtual UINT32 getTelnetOption();
    virtual UINT32 getRemoteConsoleOption();
    virtual UINT32 getScriptedDeployOption();
    virtual UINT32 getPocketPCAccessOption();
    virtual UINT32 getSingleSignOnOption();
    virtual UINT32 getSecureTaskOption();
    virtual UINT32 getTrustCimOption();
    virtual UINT32 getServerConsoleThumbnailsOption();
    virtual std::string getServerName();
    virtual std::string getServerID();
    virtual UINT32 getUSB_Status();

private:
    const GetMiscellaneousConfigurationResponse& reply(const char* getter) const;
    // Shifts before it masks, as >> binds tighter than &. With options[1] at 0x24, bit 5 gives 1 &
    // 1 = 1 and bit 4 gives 2 & 1 = 0. The byte has to be 0 or 1.
    UINT32 option(const char* getter, std::size_t byte, unsigned int bit) const {
        return reply(getter).options[byte] >> bit & 1;
    }

    ChannelInterfaceMessenger& messenger;
    TimeOperationsPtr timeOperations;
    GetMiscellaneousConfigurationResponse response;
    // An empty text in a later reply leaves the earlier one.
    std::string serverName;
    std::string serverID;
};

/// The codes are the management processor's.
enum SerialSpeed : UINT32 {};

// Takes its settings when it is built and has room for an error code, not for a whole reply. The
// flags are told apart by position alone, so a swapped pair still compiles; a plain number for the
// speed doesn't, as SerialSpeed needs a cast.
class SetCLI_ConfigurationCommand : public Tavo_Command {
public:
    SetCLI_ConfigurationCommand(ChannelInterfaceMessenger& messenger, bool firstFlag, bool secondFlag,
                                SerialSpeed speed, bool thirdFlag)
        : messenger(messenger),
          firstFlag(firstFlag),
          secondFlag(secondFlag),
          speed(speed),
          thirdFlag(thirdFlag) {}
    EventStatus execute() override;
    UINT32 getErrorCode() override;

private:
    ChannelInterfaceMessenger& messenger;
    bool firstFlag;
    bool secondFlag;
    SerialSpeed speed;
    bool thirdFlag;
    UINT32 errorCode = 0;
};

}  // namespace Tavo::SMIF
