#include "hwaccess/IPMI/CommandFactory.h"

#include <boost/make_shared.hpp>

#include "hwaccess/IPMI/CallConventions.h"

namespace IPMI {

namespace {

/// `details` follow the operation's name in the debug log, `types` the transport's in its signature.
template <typename Kind, typename... Parameters>
boost::shared_ptr<Kind> create(const std::string& kind, const std::string& details, const std::string& types,
                               const TransportPtr& transport, Parameters... parameters) {
    const std::string operation = "IPMI::CommandFactory::create" + kind;
    return logCall(operation + details, [&] {
        requireTransport("virtual IPMI::" + kind + "Ptr " + operation + "(IPMI::TransportPtr" + types + ")",
                         transport);
        return boost::make_shared<Kind>(transport, parameters...);
    });
}

template <typename Kind>
boost::shared_ptr<Kind> createForRecord(const std::string& kind, const TransportPtr& transport,
                                        UINT16 recordID) {
    return create<Kind>(kind, " : recordID=" + std::to_string(recordID), ", UINT16", transport, recordID);
}

template <typename Kind>
boost::shared_ptr<Kind> createForSensor(const std::string& kind, const TransportPtr& transport,
                                        UINT8 sensorNumber) {
    return create<Kind>(kind, " : sensorNumber=" + std::to_string(sensorNumber), ", UINT8", transport,
                        sensorNumber);
}

}  // namespace

ClearOMBER_CommandPtr CommandFactory::createClearOMBER_Command(TransportPtr transport) {
    return create<ClearOMBER_Command>("ClearOMBER_Command", "", "", transport);
}

GetEV_CommandPtr CommandFactory::createGetEV_Command(TransportPtr transport, std::string evName) {
    return create<GetEV_Command>("GetEV_Command", " : evName='" + evName + "'", ", std::__cxx11::string",
                                 transport, evName);
}

GetDeviceSDR_CommandPtr CommandFactory::createGetDeviceSDR_Command(TransportPtr transport, UINT16 recordID) {
    return createForRecord<GetDeviceSDR_Command>("GetDeviceSDR_Command", transport, recordID);
}

GetDeviceID_CommandPtr CommandFactory::createGetDeviceID_Command(TransportPtr transport) {
    return create<GetDeviceID_Command>("GetDeviceID_Command", "", "", transport);
}

GetSDR_CommandPtr CommandFactory::createGetSDR_Command(TransportPtr transport, UINT16 recordID) {
    return createForRecord<GetSDR_Command>("GetSDR_Command", transport, recordID);
}

GetSensorReadingCommandPtr CommandFactory::createGetSensorReadingCommand(TransportPtr transport,
                                                                         UINT8 sensorNumber) {
    return createForSensor<GetSensorReadingCommand>("GetSensorReadingCommand", transport, sensorNumber);
}

GetSensorThresholdsCommandPtr CommandFactory::createGetSensorThresholdsCommand(TransportPtr transport,
                                                                               UINT8 sensorNumber) {
    return createForSensor<GetSensorThresholdsCommand>("GetSensorThresholdsCommand", transport, sensorNumber);
}

LED_ControlCommandPtr CommandFactory::createLED_ControlCommand(TransportPtr transport, UINT8 ledType,
                                                               UINT8 setting) {
    return logCall("IPMI::CommandFactory::createLED_ControlCommand", [&] {
        return boost::make_shared<LED_ControlCommand>(transport, ledType, LED_ACTION_SET, setting, UINT8(0),
                                                      UINT8(0));
    });
}

GetFRU_InventoryAreaInfo_CommandPtr CommandFactory::createGetFRU_InventoryAreaInfo_Command(
    TransportPtr transport, UINT8 fruDeviceID) {
    return create<GetFRU_InventoryAreaInfo_Command>("GetFRU_InventoryAreaInfo_Command", "", ", UINT8",
                                                    transport, fruDeviceID);
}

ReadFRU_CommandPtr CommandFactory::createReadFRU_Command(TransportPtr transport, UINT8 fruDeviceID,
                                                         UINT16 offset, UINT8 count) {
    return create<ReadFRU_Command>("ReadFRU_Command", "", ", UINT8, UINT16, UINT8", transport, fruDeviceID,
                                   offset, count);
}

}  // namespace IPMI
