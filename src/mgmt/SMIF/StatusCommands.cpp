#include "mgmt/SMIF/StatusCommands.h"

#include "events/Errors.h"

namespace Tavo::SMIF {

namespace {

struct GetStatusRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetStatusRequest>(0x02);
};

struct GetSecurityJumperStateRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetSecurityJumperStateRequest>(0x6B);
};

struct GetSecurityJumperStateResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 jumperState = 0;
};

}  // namespace

GetStatusCommand::GetStatusCommand(ChannelInterfaceMessenger& messenger,
                                   const TimeOperationsPtr& timeOperations)
    : messenger(messenger), timeOperations(timeOperations) {
    if (!timeOperations)
        throw err::SoftwareInvalidArgument("GetStatusCommand", "NULL pointer", "timeOperationsPtr", "NULL");
}

EventStatus GetStatusCommand::execute() {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::SMIF::GetStatusCommand::execute()";
    valid = false;
    GetStatusRequest request;
    RefusalRule rule = pausing(*timeOperations);
    rule.neededLength = offsetof(GetStatusResponse, currentDateTime);  // what failed comes before it
    const EventStatus status = exchange(SIGNATURE, messenger, request, response, rule);
    keepText(response.serialNumber, serialNumber);
    const WrappingByteBuffer requestBytes(request);
    const WrappingByteBuffer responseBytes(response);
    logSequences(SIGNATURE, requestBytes, responseBytes);
    dumpPackets(requestBytes, responseBytes);
    valid = true;
    return status;
}

const GetStatusResponse& GetStatusCommand::reply(const char* getter) const {
    checkValid(getter);
    return response;
}

bool GetStatusCommand::hasError(const char* getter, unsigned int bit) const {
    return reply(getter).selfDiagnosticErrors >> bit & 1;
}

UINT32 GetStatusCommand::getErrorCode() {
    return reply("virtual UINT32 Tavo::SMIF::GetStatusCommand::getErrorCode()").errorCode;
}

bool GetStatusCommand::isRemoteConsoleInUse() {
    return reply("virtual bool Tavo::SMIF::GetStatusCommand::isRemoteConsoleInUse()").isRemoteConsoleInUse;
}

UINT8 GetStatusCommand::getMajorVersion() {
    return reply("virtual UINT8 Tavo::SMIF::GetStatusCommand::getMajorVersion()").majorVersion;
}

UINT8 GetStatusCommand::getMinorVersion() {
    return reply("virtual UINT8 Tavo::SMIF::GetStatusCommand::getMinorVersion()").minorVersion;
}

UINT32 GetStatusCommand::getHardwareVersion() {
    return reply("virtual UINT32 Tavo::SMIF::GetStatusCommand::getHardwareVersion()").hardwareVersion;
}

UINT8 GetStatusCommand::getQAV_Class() {
    return reply("virtual UINT8 Tavo::SMIF::GetStatusCommand::getQAV_Class()").boardClass;
}

UINT8 GetStatusCommand::getApplication() {
    return reply("virtual UINT8 Tavo::SMIF::GetStatusCommand::getApplication()").application;
}

UINT32 GetStatusCommand::getSelfDiagnosticErrorStatus() {
    return reply("virtual UINT32 Tavo::SMIF::GetStatusCommand::getSelfDiagnosticErrorStatus()")
        .selfDiagnosticErrors;
}

UINT32 GetStatusCommand::getMaxUsers() {
    return reply("virtual UINT32 Tavo::SMIF::GetStatusCommand::getMaxUsers()").maxUsers;
}

bool GetStatusCommand::isRemoteConnectionEstablished() {
    return reply("virtual bool Tavo::SMIF::GetStatusCommand::isRemoteConnectionEstablished()").connections &
           0x10;
}

bool GetStatusCommand::hasLoginAttemptsExceeded() {
    return reply("virtual bool Tavo::SMIF::GetStatusCommand::hasLoginAttemptsExceeded()").connections & 0x40;
}

UINT32 GetStatusCommand::getCurrentDateTime() {
    return reply("virtual UINT32 Tavo::SMIF::GetStatusCommand::getCurrentDateTime()").currentDateTime;
}

std::string GetStatusCommand::getSerialNumber() {
    checkValid("virtual std::__cxx11::string Tavo::SMIF::GetStatusCommand::getSerialNumber()");
    return serialNumber;
}

UINT32 GetStatusCommand::getFirmwareDate() {
    return reply("virtual UINT32 Tavo::SMIF::GetStatusCommand::getFirmwareDate()").firmwareDate;
}

bool GetStatusCommand::getNVRAM_InterfaceErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getNVRAM_InterfaceErrorStatus()", 7);
}

bool GetStatusCommand::getNIC_ErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getNIC_ErrorStatus()", 11);
}

bool GetStatusCommand::getCPLD_ErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getCPLD_ErrorStatus()", 13);
}

bool GetStatusCommand::getSRAM_ErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getSRAM_ErrorStatus()", 14);
}

bool GetStatusCommand::getEEPROM_ErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getEEPROM_ErrorStatus()", 15);
}

bool GetStatusCommand::getI2C_ErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getI2C_ErrorStatus()", 16);
}

bool GetStatusCommand::getBootBlockErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getBootBlockErrorStatus()", 17);
}

bool GetStatusCommand::getThreadInitializationErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getThreadInitializationErrorStatus()", 18);
}

bool GetStatusCommand::getRackInfrastructureErrorStatus() {
    return hasError("virtual bool Tavo::SMIF::GetStatusCommand::getRackInfrastructureErrorStatus()", 19);
}

SetStatusCommand::SetStatusCommand(ChannelInterfaceMessenger& messenger, bool firstFlag, bool secondFlag)
    : messenger(messenger) {
    request.firstFlags = firstFlag ? 0x04 : 0;
    request.secondFlags = secondFlag ? 0x02 : 0;
}

EventStatus SetStatusCommand::execute() {
    valid = false;
    ErrorCodeResponse response;
    const EventStatus status = exchange("virtual EventStatus Tavo::SMIF::SetStatusCommand::execute()",
                                        messenger, request, response, upToFiveTimes());
    errorCode = response.errorCode;
    valid = true;
    return status;
}

UINT32 SetStatusCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::SetStatusCommand::getErrorCode()");
    return errorCode;
}

EventStatus GetSecurityJumperStateCommand::execute() {
    valid = false;
    isSet = false;
    GetSecurityJumperStateRequest request;
    GetSecurityJumperStateResponse response;
    // One exchange: the word where others have their error code is the answer.
    const EventStatus status =
        exchange("virtual EventStatus Tavo::SMIF::GetSecurityJumperStateCommand::execute()", messenger,
                 request, response, RefusalRule());
    isSet = response.jumperState != 0;
    valid = true;
    return status;
}

UINT32 GetSecurityJumperStateCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::GetSecurityJumperStateCommand::getErrorCode()");
    return 0;
}

bool GetSecurityJumperStateCommand::isJumperSet() {
    checkValid("virtual bool Tavo::SMIF::GetSecurityJumperStateCommand::isJumperSet()");
    return isSet;
}

}  // namespace Tavo::SMIF
