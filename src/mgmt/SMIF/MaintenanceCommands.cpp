#include "mgmt/SMIF/MaintenanceCommands.h"

#include <algorithm>
#include <cstddef>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "mgmt/AccessWords.h"

namespace Tavo::SMIF {

namespace {

constexpr std::size_t WORD_SIZE = 8;
constexpr std::size_t NAME_SIZE = 128;

struct Access_Tavo_EEPROM_Request {
    ChannelInterfaceMessageHeader header = makeHeader<Access_Tavo_EEPROM_Request>(0x70);
    char accessWord[WORD_SIZE] = EEPROM_ACCESS_WORD;
    UINT32 operation = 0;
    UINT8 data[Access_Tavo_EEPROM_Command::regionSize] = {};
};
struct Access_Tavo_EEPROM_Response {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT8 data[Access_Tavo_EEPROM_Command::regionSize] = {};
};
static_assert(sizeof(Access_Tavo_EEPROM_Request) == 148 && sizeof(Access_Tavo_EEPROM_Response) == 140);

struct NetworkLoopbackTestRequest {
    ChannelInterfaceMessageHeader header = makeHeader<NetworkLoopbackTestRequest>(0x77);
    char accessWord[WORD_SIZE] = LOOPBACK_ACCESS_WORD;
    UINT32 mode = 0;
    UINT32 testValue = 0;
};
struct NetworkLoopbackTestResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT32 testState = 0;  // 1 while the test runs
    UINT32 sentPackets = 0;
    UINT32 receivedPackets = 0;
    UINT32 badPackets = 0;
    UINT32 unused = 0;
};
static_assert(sizeof(NetworkLoopbackTestRequest) == 24 && sizeof(NetworkLoopbackTestResponse) == 32);

struct ResetToFactoryDefaultsRequest {
    ChannelInterfaceMessageHeader header = makeHeader<ResetToFactoryDefaultsRequest>(0x17);
    char resetWord[WORD_SIZE] = {};
};
static_assert(sizeof(ResetToFactoryDefaultsRequest) == 16);

struct LogoutLoginWithPasswordRequest {
    ChannelInterfaceMessageHeader header = makeHeader<LogoutLoginWithPasswordRequest>(0x78);
    UINT32 action = 0;
    char userName[NAME_SIZE] = {};
    char password[NAME_SIZE] = {};
};
struct LogoutLoginWithPasswordResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT8 unused[12] = {};
};
static_assert(sizeof(LogoutLoginWithPasswordRequest) == 268 && sizeof(LogoutLoginWithPasswordResponse) == 24);

/// The error names the argument and the limit, never the text: exceptions are logged.
const std::string& requireName(const std::string& text, const char* argument) {
    if (text.size() >= NAME_SIZE)
        throw err::SoftwareInvalidArgument("LogoutLoginWithPasswordCommand", "Length is too much.", argument,
                                           "length < 128");
    return text;
}

}  // namespace

Access_Tavo_EEPROM_Command::Access_Tavo_EEPROM_Command(ChannelInterfaceMessenger& messenger,
                                                       Operation operation, const ByteVector& writeData)
    : messenger(messenger), operation(operation), writeData(writeData) {
    if ((operation == WRITE || operation == WRITE_SERIAL_NUMBER) && writeData.size() != regionSize)
        throw err::SoftwareInvalidArgument("Access_Tavo_EEPROM_Command",
                                           "Data length for writing is incorrect", "writeDataIn",
                                           std::to_string(writeData.size()));
}

EventStatus Access_Tavo_EEPROM_Command::execute() {
    valid = false;
    readData.clear();
    Access_Tavo_EEPROM_Request request;
    request.operation = operation;
    std::copy_n(writeData.begin(), std::min(writeData.size(), regionSize), request.data);
    Access_Tavo_EEPROM_Response response;
    const RefusalRule rule = {.exchanges = 5, .neededLength = operation == READ ? sizeof response : 0};
    const EventStatus status =
        exchange("virtual EventStatus Tavo::SMIF::Access_Tavo_EEPROM_Command::execute()", messenger, request,
                 response, rule);
    errorCode = response.errorCode;
    readData.assign(std::begin(response.data), std::end(response.data));
    valid = true;
    return status;
}

UINT32 Access_Tavo_EEPROM_Command::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::Access_Tavo_EEPROM_Command::getErrorCode()");
    return errorCode;
}

ByteVector Access_Tavo_EEPROM_Command::getData() {
    checkValid("virtual ByteVector Tavo::SMIF::Access_Tavo_EEPROM_Command::getData()");
    return readData;
}

EventStatus NetworkLoopbackTestCommand::execute() {
    valid = false;
    NetworkLoopbackTestRequest request;
    request.mode = mode;
    request.testValue = testValue;
    NetworkLoopbackTestResponse response;
    RefusalRule rule = upToFiveTimes();
    if (mode == READ_STATISTICS) rule.neededLength = offsetof(NetworkLoopbackTestResponse, unused);
    const EventStatus status =
        exchange("virtual EventStatus Tavo::SMIF::NetworkLoopbackTestCommand::execute()", messenger, request,
                 response, rule);
    errorCode = response.errorCode;
    running = response.testState == 1;
    sentPackets = response.sentPackets;
    receivedPackets = response.receivedPackets;
    badPackets = response.badPackets;
    valid = true;
    return status;
}

UINT32 NetworkLoopbackTestCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::NetworkLoopbackTestCommand::getErrorCode()");
    return errorCode;
}

bool NetworkLoopbackTestCommand::isRunning() {
    checkValid("virtual bool Tavo::SMIF::NetworkLoopbackTestCommand::isRunning()");
    return running;
}

UINT32 NetworkLoopbackTestCommand::getSentPackets() {
    checkValid("virtual UINT32 Tavo::SMIF::NetworkLoopbackTestCommand::getSentPackets()");
    return sentPackets;
}

UINT32 NetworkLoopbackTestCommand::getReceivedPackets() {
    checkValid("virtual UINT32 Tavo::SMIF::NetworkLoopbackTestCommand::getReceivedPackets()");
    return receivedPackets;
}

UINT32 NetworkLoopbackTestCommand::getBadPackets() {
    checkValid("virtual UINT32 Tavo::SMIF::NetworkLoopbackTestCommand::getBadPackets()");
    return badPackets;
}

EventStatus ResetToFactoryDefaultsCommand::execute() {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::SMIF::ResetToFactoryDefaultsCommand::execute()";
    dbg::info(0) << SIGNATURE << std::endl;
    valid = false;
    ResetToFactoryDefaultsRequest request;
    const char* const word = RESET_WORDS[std::min<std::size_t>(action, std::size(RESET_WORDS) - 1)];
    std::copy_n(word, strnlen(word, WORD_SIZE - 1), request.resetWord);
    ErrorCodeResponse response;
    const EventStatus status =
        exchange(SIGNATURE, messenger, request, response, upToFiveTimes(), [&](EventStatus&) {
            dbg::info(0) << SIGNATURE << "errorCode = " << response.errorCode << std::endl;
        });
    errorCode = response.errorCode;
    valid = true;
    return status;
}

UINT32 ResetToFactoryDefaultsCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::ResetToFactoryDefaultsCommand::getErrorCode()");
    return errorCode;
}

LogoutLoginWithPasswordCommand::LogoutLoginWithPasswordCommand(ChannelInterfaceMessenger& messenger,
                                                               const std::string& userName,
                                                               const std::string& password, Action action)
    : messenger(messenger),
      userName(requireName(userName, "username")),
      password(requireName(password, "password")),
      action(action) {}

EventStatus LogoutLoginWithPasswordCommand::execute() {
    valid = false;
    LogoutLoginWithPasswordRequest request;
    request.action = action;
    std::copy(userName.begin(), userName.end(), request.userName);
    std::copy(password.begin(), password.end(), request.password);
    LogoutLoginWithPasswordResponse response;
    const EventStatus status =
        exchange("virtual EventStatus Tavo::SMIF::LogoutLoginWithPasswordCommand::execute()", messenger,
                 request, response, upToFiveTimes());
    errorCode = response.errorCode;
    valid = true;
    return status;
}

UINT32 LogoutLoginWithPasswordCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::LogoutLoginWithPasswordCommand::getErrorCode()");
    return errorCode;
}

}  // namespace Tavo::SMIF
