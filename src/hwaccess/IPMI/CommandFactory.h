// Makes the requests to management controllers. Nothing is sent before their execute().
#pragma once

#include "hwaccess/IPMI/FRU_Commands.h"
#include "hwaccess/IPMI/GetDeviceID_Command.h"
#include "hwaccess/IPMI/OEM_Commands.h"
#include "hwaccess/IPMI/SDR_Commands.h"
#include "hwaccess/IPMI/SensorCommands.h"

namespace IPMI {

/// Throws err::SoftwareInvalidArgument without a transport.
class CommandFactory : boost::noncopyable {
public:
    virtual ~CommandFactory() {}
    virtual ClearOMBER_CommandPtr createClearOMBER_Command(TransportPtr transport);
    /// Throws err::SoftwareInvalidArgument for an empty name, too.
    virtual GetEV_CommandPtr createGetEV_Command(TransportPtr transport, std::string evName);
    virtual GetDeviceSDR_CommandPtr createGetDeviceSDR_Command(TransportPtr transport, UINT16 recordID);
    virtual GetDeviceID_CommandPtr createGetDeviceID_Command(TransportPtr transport);
    virtual GetSDR_CommandPtr createGetSDR_Command(TransportPtr transport, UINT16 recordID);
    virtual GetSensorReadingCommandPtr createGetSensorReadingCommand(TransportPtr transport,
                                                                     UINT8 sensorNumber);
    virtual GetSensorThresholdsCommandPtr createGetSensorThresholdsCommand(TransportPtr transport,
                                                                           UINT8 sensorNumber);
    virtual LED_ControlCommandPtr createLED_ControlCommand(TransportPtr transport, UINT8 ledType,
                                                           UINT8 setting);
    virtual GetFRU_InventoryAreaInfo_CommandPtr createGetFRU_InventoryAreaInfo_Command(TransportPtr transport,
                                                                                       UINT8 fruDeviceID);
    virtual ReadFRU_CommandPtr createReadFRU_Command(TransportPtr transport, UINT8 fruDeviceID, UINT16 offset,
                                                     UINT8 count);
};

typedef boost::shared_ptr<CommandFactory> CommandFactoryPtr;

}  // namespace IPMI
