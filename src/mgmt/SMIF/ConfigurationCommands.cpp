#include "mgmt/SMIF/ConfigurationCommands.h"

namespace Tavo::SMIF {

namespace {

struct GetSecurityConfigurationRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetSecurityConfigurationRequest>(0x5D);
};

struct GetMiscellaneousConfigurationRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetMiscellaneousConfigurationRequest>(0x67);
};

struct SetCLI_ConfigurationRequest {
    ChannelInterfaceMessageHeader header = makeHeader<SetCLI_ConfigurationRequest>(0x84);
    UINT8 firstFlag = 0;
    UINT8 secondFlag = 0;
    UINT8 speed = 0;
    UINT8 thirdFlag = 0;
    UINT8 unused[8] = {};
};
static_assert(sizeof(SetCLI_ConfigurationRequest) == 20);

}  // namespace

EventStatus GetSecurityConfigurationCommand::execute() {
    valid = false;
    GetSecurityConfigurationRequest request;
    const EventStatus status =
        exchange("virtual EventStatus Tavo::SMIF::GetSecurityConfigurationCommand::execute()", messenger,
                 request, response, {.exchanges = 5, .logsRefusals = true, .isFailure = true});
    valid = true;
    return status;
}

const GetSecurityConfigurationResponse& GetSecurityConfigurationCommand::reply(const char* getter) const {
    checkValid(getter);
    return response;
}

UINT32 GetSecurityConfigurationCommand::getErrorCode() {
    return reply("virtual UINT32 Tavo::SMIF::GetSecurityConfigurationCommand::getErrorCode()").errorCode;
}

UINT32 GetSecurityConfigurationCommand::getMinimum128BitCipher() {
    return reply("virtual UINT32 Tavo::SMIF::GetSecurityConfigurationCommand::getMinimum128BitCipher()")
        .minimum128BitCipher;
}

UINT32 GetSecurityConfigurationCommand::isAES_ClientAuthenticationRequired() {
    return reply(
               "virtual UINT32 "
               "Tavo::SMIF::GetSecurityConfigurationCommand::isAES_ClientAuthenticationRequired()")
        .isAES_ClientAuthenticationRequired;
}

UINT32 GetSecurityConfigurationCommand::getSessionTimeout() {
    return reply("virtual UINT32 Tavo::SMIF::GetSecurityConfigurationCommand::getSessionTimeout()")
        .sessionTimeout;
}

UINT16 GetSecurityConfigurationCommand::getPasswordLength() {
    return reply("virtual UINT16 Tavo::SMIF::GetSecurityConfigurationCommand::getPasswordLength()")
        .passwordLength;
}

UINT16 GetSecurityConfigurationCommand::getHackerThreshold() {
    return reply("virtual UINT16 Tavo::SMIF::GetSecurityConfigurationCommand::getHackerThreshold()")
        .hackerThreshold;
}

UINT16 GetSecurityConfigurationCommand::getAnonymousIDResponseLevel() {
    return reply("virtual UINT16 Tavo::SMIF::GetSecurityConfigurationCommand::getAnonymousIDResponseLevel()")
        .anonymousIDResponseLevel;
}

EventStatus GetMiscellaneousConfigurationCommand::execute() {
    valid = false;
    GetMiscellaneousConfigurationRequest request;
    const EventStatus status =
        exchange("virtual EventStatus Tavo::SMIF::GetMiscellaneousConfigurationCommand::execute()", messenger,
                 request, response, pausing(*timeOperations), [this](EventStatus&) {
                     keepText(response.serverName, serverName);
                     keepText(response.serverID, serverID);
                 });
    valid = response.errorCode == 0;
    return status;
}

const GetMiscellaneousConfigurationResponse& GetMiscellaneousConfigurationCommand::reply(
    const char* getter) const {
    checkValid(getter);
    return response;
}

UINT32 GetMiscellaneousConfigurationCommand::getErrorCode() {
    return reply("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getErrorCode()").errorCode;
}

UINT32 GetMiscellaneousConfigurationCommand::isTAVO_Enabled() {
    return option("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::isTAVO_Enabled()", 0, 0);
}

UINT32 GetMiscellaneousConfigurationCommand::getPostErrorCode() {
    return reply("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getPostErrorCode()")
        .postErrorCode;
}

UINT32 GetMiscellaneousConfigurationCommand::getVETRIX_Status() {
    return option("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getVETRIX_Status()", 0,
                  1);
}

UINT32 GetMiscellaneousConfigurationCommand::getEmergencyMgmtSerialService() {
    return option(
        "virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getEmergencyMgmtSerialService()", 0,
        2);
}

UINT32 GetMiscellaneousConfigurationCommand::getTelnetOption() {
    return option("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getTelnetOption()", 0, 3);
}

UINT32 GetMiscellaneousConfigurationCommand::getRemoteConsoleOption() {
    return option("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getRemoteConsoleOption()",
                  0, 4);
}

UINT32 GetMiscellaneousConfigurationCommand::getScriptedDeployOption() {
    return option(
        "virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getScriptedDeployOption()", 0, 5);
}

UINT32 GetMiscellaneousConfigurationCommand::getPocketPCAccessOption() {
    return option(
        "virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getPocketPCAccessOption()", 0, 6);
}

UINT32 GetMiscellaneousConfigurationCommand::getSingleSignOnOption() {
    return option("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getSingleSignOnOption()",
                  0, 7);
}

UINT32 GetMiscellaneousConfigurationCommand::getSecureTaskOption() {
    return option("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getSecureTaskOption()", 1,
                  0);
}

UINT32 GetMiscellaneousConfigurationCommand::getTrustCimOption() {
    return option("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getTrustCimOption()", 1,
                  1);
}

UINT32 GetMiscellaneousConfigurationCommand::getServerConsoleThumbnailsOption() {
    return option(
        "virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getServerConsoleThumbnailsOption()",
        1, 2);
}

std::string GetMiscellaneousConfigurationCommand::getServerName() {
    checkValid(
        "virtual std::__cxx11::string Tavo::SMIF::GetMiscellaneousConfigurationCommand::getServerName()");
    return serverName;
}

std::string GetMiscellaneousConfigurationCommand::getServerID() {
    checkValid(
        "virtual std::__cxx11::string Tavo::SMIF::GetMiscellaneousConfigurationCommand::getServerID()");
    return serverID;
}

UINT32 GetMiscellaneousConfigurationCommand::getUSB_Status() {
    return reply("virtual UINT32 Tavo::SMIF::GetMiscellaneousConfigurationCommand::getUSB_Status()")
        .usbStatus;
}

EventStatus SetCLI_ConfigurationCommand::execute() {
    valid = false;
    SetCLI_ConfigurationRequest request;
    request.firstFlag = firstFlag;
    request.secondFlag = secondFlag;
    request.speed = static_cast<UINT8>(speed);
    request.thirdFlag = thirdFlag;
    ErrorCodeResponse response;
    const EventStatus status =
        exchange("virtual EventStatus Tavo::SMIF::SetCLI_ConfigurationCommand::execute()", messenger, request,
                 response, upToFiveTimes());
    errorCode = response.errorCode;
    valid = true;
    return status;
}

UINT32 SetCLI_ConfigurationCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::SetCLI_ConfigurationCommand::getErrorCode()");
    return errorCode;
}

}  // namespace Tavo::SMIF
