// The requests that only controllers of this maker know: the variables and the server's event log that they
// keep in their memory, and the LEDs.
#pragma once

#include "hwaccess/IPMI/Command.h"

namespace IPMI {

#pragma pack(push, 1)
template <std::size_t DATA_SIZE>
struct NVRAM_AccessAnswer {
    UINT8 completionCode;
    UINT8 subFunction;  // that of the request
    UINT8 result;
    UINT16 dataLength;
    UINT8 data[DATA_SIZE];
};
struct LED_ControlRequest {
    UINT8 ledType;
    UINT8 action;
    UINT8 setting;
    UINT8 reserved[2];
};
struct LED_ControlResponse {
    UINT8 completionCode;
    UINT8 ledType;
    UINT8 returnCode;
    UINT8 status;
    UINT8 setting;
    UINT8 reserved;
};
#pragma pack(pop)
typedef NVRAM_AccessAnswer<250> NVRAM_AccessResponse;
typedef NVRAM_AccessAnswer<MAX_NVRAM_ACCESS_DATA_SIZE> EV_Response;
static_assert(sizeof(NVRAM_AccessResponse) == 255 && sizeof(EV_Response) == 261);
static_assert(sizeof(LED_ControlRequest) == 5 && sizeof(LED_ControlResponse) == 6);

/// Clears the server's event log.
class ClearOMBER_Command : public Command {
public:
    explicit ClearOMBER_Command(TransportPtr transport);
    EventStatus execute() override;
};

/// Reads an environment variable of the controller.
class GetEV_Command : public Command {
public:
    /// Names have up to 256 characters, of which the controller sees 7. Throws err::SoftwareInvalidArgument.
    GetEV_Command(TransportPtr transport, std::string evName);
    EventStatus execute() override;
    virtual void getEV_DataBuffer(ByteVector& data) const;
    virtual std::string getEV_Name() const;

private:
    std::string evName;
    EV_Response response = {};
};

class LED_ControlCommand : public Command {
public:
    LED_ControlCommand(TransportPtr transport, UINT8 ledType, UINT8 action, UINT8 setting, UINT8 fourth,
                       UINT8 fifth);
    /// A setting that the controller doesn't take is a failure.
    EventStatus execute() override;

private:
    LED_ControlRequest request;
};

typedef boost::shared_ptr<ClearOMBER_Command> ClearOMBER_CommandPtr;
typedef boost::shared_ptr<GetEV_Command> GetEV_CommandPtr;
typedef boost::shared_ptr<LED_ControlCommand> LED_ControlCommandPtr;

}  // namespace IPMI
