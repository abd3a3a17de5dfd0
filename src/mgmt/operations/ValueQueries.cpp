// Operations that read one value of one command: a line each, with the value's type and the command's getter.
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

// How signatures show a type.
#define NAME_OF_bool "bool&"
#define NAME_OF_UINT8 "UINT8&"
#define NAME_OF_UINT16 "UINT16&"
#define NAME_OF_UINT32 "UINT32&"
#define NAME_OF_string "std::__cxx11::string&"

using std::string;

#define VALUE(operation, type, create, getter, runningLine)                                  \
    EventStatus Tavo_Operations::operation(type& value) {                                    \
        return readValue(                                                                    \
            "virtual EventStatus Tavo::Tavo_Operations::" #operation "(" NAME_OF_##type ")", \
            [this] { return commandFactory->create; }, &getter, value, runningLine);         \
    }

// The status.
#define STATUS(operation, type, getter) \
    VALUE(operation, type, createGetStatusCommand(), SMIF::GetStatusCommand::getter, LOGS_RUNNING)

STATUS(getMaxUsers, UINT32, getMaxUsers)
STATUS(getTAVO_RemoteConnection, bool, isRemoteConnectionEstablished)
STATUS(getTAVO_LoginThreshold, bool, hasLoginAttemptsExceeded)
STATUS(getCrandelPostNVRAM_WR, bool, getNVRAM_InterfaceErrorStatus)
STATUS(getCrandelPostNIC, bool, getNIC_ErrorStatus)
STATUS(getCrandelPostCPLD, bool, getCPLD_ErrorStatus)
STATUS(getCrandelPostSRAM, bool, getSRAM_ErrorStatus)
STATUS(getCrandelPostEEPROM, bool, getEEPROM_ErrorStatus)
STATUS(getCrandelPostI2C, bool, getI2C_ErrorStatus)
STATUS(getCrandelPostBootBlock, bool, getBootBlockErrorStatus)
STATUS(getCrandelPostThread, bool, getThreadInitializationErrorStatus)
STATUS(getCrandelPostRack, bool, getRackInfrastructureErrorStatus)
STATUS(getCrandelPost, UINT32, getSelfDiagnosticErrorStatus)

// The event log.
#define EVENT_LOG(operation, type, getter)                                                                   \
    VALUE(operation, type, createGetTAVO_EventLogCommand(0xFFFFFFFF), SMIF::GetTAVO_EventLogCommand::getter, \
          LOGS_RUNNING)

EVENT_LOG(getTotalLogEvents, UINT16, getTotalNumberOfEntriesInEventLog)
EVENT_LOG(getLatestLogEntry, UINT32, getEventDateAndTimeOfLatestLogEntry)

// The network interface.
#define NETWORK(operation, type, getter)                           \
    VALUE(operation, type, createGetNetworkConfigurationCommand(), \
          SMIF::GetNetworkConfigurationCommand::getter, LOGS_NOTHING)

NETWORK(getNIC_Option, bool, isNIC_Enabled)
NETWORK(getDHCP_Option, bool, isDHCP_Enabled)
NETWORK(getAutoSelectOption, bool, isAutoSelectEnabled)
NETWORK(getForce10MB_Option, bool, force10MbsSpeedStatus)
NETWORK(getForceHalfDuplexOption, bool, forceHalfDuplexStatus)
NETWORK(getNIC_Condition, UINT8, getNIC_Condition)
NETWORK(getIP_Address, string, getIP_Address)
NETWORK(getSubnetMask, string, getSubnetMask)
NETWORK(getGatewayIP, string, getGatewayIP_Address)
NETWORK(getDNS_ServerIP, string, getDNS_ServerIP)
NETWORK(getHTTP_Port, UINT16, getHTTP_ServerPort)
NETWORK(getTelnetPort, UINT16, getTelnetServerPort)
NETWORK(getHTTPS_Port, UINT16, getHTTPS_ServerPort)
NETWORK(getTelnetStatus, UINT8, getTelnetPortStatus)
NETWORK(getDedicatedSidebandPort, bool, getDedicatedSidebandPort)
NETWORK(getAlternateInterfaceStatus, bool, useAlternateInterfaceStatus)

EventStatus Tavo_Operations::getNIC_ProductName(string& name) {
    const EventStatus status = readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getNIC_ProductName(std::__cxx11::string&)",
        [this] { return commandFactory->createGetNetworkConfigurationCommand(); },
        &SMIF::GetNetworkConfigurationCommand::getNIC_ProductName, name, LOGS_NOTHING);
    if (!status.hasFailureEvents()) dbg::info(0) << "NIC Product name is " << name << std::endl;
    return status;
}

// The security settings.
#define SECURITY(operation, type, getter)                           \
    VALUE(operation, type, createGetSecurityConfigurationCommand(), \
          SMIF::GetSecurityConfigurationCommand::getter, LOGS_RUNNING)

SECURITY(getMinimumCipherOption, UINT32, getMinimum128BitCipher)
SECURITY(getStrongCipherOption, UINT32, isAES_ClientAuthenticationRequired)
SECURITY(getSessionTimeout, UINT32, getSessionTimeout)
SECURITY(getPasswordLength, UINT16, getPasswordLength)
SECURITY(getHackerThreshold, UINT16, getHackerThreshold)
SECURITY(getAnonymousIDResponse, UINT16, getAnonymousIDResponseLevel)

// The options.
#define OPTION(operation, type, getter)                                  \
    VALUE(operation, type, createGetMiscellaneousConfigurationCommand(), \
          SMIF::GetMiscellaneousConfigurationCommand::getter, LOGS_RUNNING)

OPTION(getTavoRemoteStatus, UINT32, isTAVO_Enabled)
OPTION(getPostErrorCode, UINT32, getPostErrorCode)
OPTION(getTavoOption, UINT32, isTAVO_Enabled)
OPTION(getVetrixOption, UINT32, getVETRIX_Status)
OPTION(getEmergencyManagementOption, UINT32, getEmergencyMgmtSerialService)
OPTION(getTelnetOption, UINT32, getTelnetOption)
OPTION(getRemoteConsoleOption, UINT32, getRemoteConsoleOption)
OPTION(getScriptedDeployOption, UINT32, getScriptedDeployOption)
OPTION(getPocketPCAccessOption, UINT32, getPocketPCAccessOption)
OPTION(getSingleSignOnOption, UINT32, getSingleSignOnOption)
OPTION(getSecureTaskOption, UINT32, getSecureTaskOption)
OPTION(getTrustCimOption, UINT32, getTrustCimOption)
OPTION(getServerConsoleThumbnailsOption, UINT32, getServerConsoleThumbnailsOption)
OPTION(getServerName, string, getServerName)
OPTION(getServerID, string, getServerID)
OPTION(getUSB_Status, UINT32, getUSB_Status)

}  // namespace Tavo
