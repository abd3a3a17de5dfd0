#include "hwaccess/IPMI/OEM_Commands.h"

#include <cstddef>

#include "hwaccess/IPMI/CallConventions.h"

namespace IPMI {

namespace {

constexpr std::size_t MAXIMUM_NAME_LENGTH = 256;

#pragma pack(push, 1)
struct NVRAM_AccessRequest {
    UINT8 subFunction;
    UINT8 reserved;
    UINT16 dataSize;
};
struct EV_Request {
    UINT8 subFunction;
    UINT16 dataSize;
    char name[EV_REQUEST_STRING_SIZE];  // not terminated when it fills the field
};
#pragma pack(pop)
static_assert(sizeof(NVRAM_AccessRequest) == 4 && sizeof(EV_Request) == 10);

}  // namespace

ClearOMBER_Command::ClearOMBER_Command(TransportPtr transport)
    : Command("IPMI::ClearOMBER_Command::ClearOMBER_Command(IPMI::TransportPtr)", transport) {}

EventStatus ClearOMBER_Command::execute() {
    NVRAM_AccessRequest request = {.subFunction = CLEAR_OMBER_SUB_COMMAND_CODE, .reserved = 0, .dataSize = 0};
    NVRAM_AccessResponse response = {};
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    return exchange("IPMI::ClearOMBER_Command::execute", OEM_BMC_NETFN, NVRAM_ACCESS_COMMAND_CODE,
                    requestBytes, responseBytes,
                    [&] { return response.subFunction == CLEAR_OMBER_SUB_COMMAND_CODE; });
}

GetEV_Command::GetEV_Command(TransportPtr transport, std::string evName)
    : Command("IPMI::GetEV_Command::GetEV_Command(IPMI::TransportPtr, std::__cxx11::string)", transport),
      evName(evName) {
    constexpr char SIGNATURE[] =
        "IPMI::GetEV_Command::GetEV_Command(IPMI::TransportPtr, std::__cxx11::string)";
    if (evName.empty()) throw err::SoftwareInvalidArgument(SIGNATURE, "evName is empty", "evName", "");
    if (evName.size() > MAXIMUM_NAME_LENGTH)
        throw err::SoftwareInvalidArgument(SIGNATURE, "evName too big", "evName", evName);
}

EventStatus GetEV_Command::execute() {
    EV_Request request = {
        .subFunction = GET_EV_SUBCOMMAND_CODE, .dataSize = MAX_NVRAM_ACCESS_DATA_SIZE, .name = {}};
    evName.copy(request.name, sizeof request.name);
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    return exchange("IPMI::GetEV_Command::execute", OEM_BMC_NETFN, NVRAM_ACCESS_COMMAND_CODE, requestBytes,
                    responseBytes, [&] {
                        return response.subFunction == GET_EV_SUBCOMMAND_CODE && response.result == 0 &&
                               getResponseLength() >= offsetof(EV_Response, data) + response.dataLength;
                    });
}

void GetEV_Command::getEV_DataBuffer(ByteVector& data) const {
    data = logCall("IPMI::GetEV_Command::getEV_DataBuffer", [&] {
        checkValid("virtual void IPMI::GetEV_Command::getEV_DataBuffer(ByteVector&)");
        return ByteVector(response.data, response.data + response.dataLength);  // all of it came
    });
}

std::string GetEV_Command::getEV_Name() const {
    return logCall("IPMI::GetEV_Command::getEV_Name", [&] { return evName; });
}

LED_ControlCommand::LED_ControlCommand(TransportPtr transport, UINT8 ledType, UINT8 action, UINT8 setting,
                                       UINT8 fourth, UINT8 fifth)
    : Command(
          "IPMI::LED_ControlCommand::LED_ControlCommand(IPMI::TransportPtr, UINT8, UINT8, UINT8, UINT8, "
          "UINT8)",
          transport),
      request{.ledType = ledType, .action = action, .setting = setting, .reserved = {fourth, fifth}} {}

EventStatus LED_ControlCommand::execute() {
    LED_ControlResponse response = {};
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    return exchange(
        "IPMI::LED_ControlCommand::execute", OEM_BMC_NETFN, LED_CONTROL_COMMAND_CODE, requestBytes,
        responseBytes, [&] {
            dbg::info(0) << "LED Control response Structure: \n  LED type: " << response.ledType
                         << "\n  Returncode: " << response.returnCode << "\n  Status: " << response.status
                         << "\n  Setting: " << response.setting << "\n"
                         << std::flush;
            const bool isAccepted =
                response.returnCode == 0 && getResponseLength() > offsetof(LED_ControlResponse, returnCode);
            if (response.completionCode == IPMI_NO_ERROR && isAccepted && response.status == request.setting)
                dbg::info(0) << "UID setting is successful" << std::endl;
            return isAccepted;
        });
}

}  // namespace IPMI
