#include "hwaccess/IPMI/IPMI_Operations.h"

#include <algorithm>

#include "hwaccess/IPMI/CallConventions.h"

namespace IPMI {

namespace {

constexpr UINT16 STAVO_PRODUCT_IDS[] = {0x2101};

}  // namespace

IPMI_Operations::IPMI_Operations(TransportFactoryPtr transportFactory, CommandFactoryPtr commandFactory,
                                 EV_DataInterpreterFactoryPtr interpreterFactory,
                                 SensorReadingHelperPtr sensorReadingHelper, TimeOperationsPtr timeOperations)
    : transportFactory(transportFactory),
      commandFactory(commandFactory),
      interpreterFactory(interpreterFactory),
      sensorReadingHelper(sensorReadingHelper),
      timeOperations(timeOperations) {
    constexpr char SIGNATURE[] =
        "IPMI::IPMI_Operations::IPMI_Operations(IPMI::TransportFactoryPtr, IPMI::CommandFactoryPtr, "
        "IPMI::EV_DataInterpreterFactoryPtr, IPMI::SensorReadingHelperPtr, TimeOperationsPtr)";
    constexpr char CONSTRUCTOR[] = "IPMI_Operations ctor";
    requireService(transportFactory, SIGNATURE, "TransportFactoryPtr", CONSTRUCTOR);
    transport = transportFactory->create();
    requireService(transport, SIGNATURE, "TransportPtr", CONSTRUCTOR);
    requireService(commandFactory, SIGNATURE, "CommandFactoryPtr", CONSTRUCTOR);
    requireService(interpreterFactory, SIGNATURE, "EV_DataInterpreterFactoryPtr", CONSTRUCTOR);
    requireService(sensorReadingHelper, SIGNATURE, "SensorReadingHelperPtr", CONSTRUCTOR);
}

EventStatus IPMI_Operations::askIdentity(const std::string& operation, const std::string& parameterTypes,
                                         const boost::function<void(const GetDeviceID_Command&)>& read) {
    return runOperation(operation, parameterTypes, [&](EventStatus& status) {
        const GetDeviceID_CommandPtr command = commandFactory->createGetDeviceID_Command(transport);
        status.append(command->execute());
        read(*command);
    });
}

EventStatus IPMI_Operations::isSTavo(bool& isSTavo) {
    isSTavo = false;
    return askIdentity("isSTavo", "bool&", [&](const GetDeviceID_Command& device) {
        isSTavo = std::ranges::count(STAVO_PRODUCT_IDS, device.getProductID()) != 0;
    });
}

EventStatus IPMI_Operations::getIPMI_DeviceID(UINT8& deviceID) {
    return askIdentity("getIPMI_DeviceID", "UINT8&",
                       [&](const GetDeviceID_Command& device) { deviceID = device.getDeviceID(); });
}

EventStatus IPMI_Operations::getIPMI_FirmwareRevision(UINT8& major, UINT8& minor, ByteVector& auxiliary) {
    return askIdentity("getIPMI_FirmwareRevision", "UINT8&, UINT8&, ByteVector&",
                       [&](const GetDeviceID_Command& device) {
                           major = device.getFirmwareRevisionMajor();
                           minor = device.getFirmwareRevisionMinor();
                           auxiliary = device.getAuxilliaryFirmwareRevision();
                       });
}

EventStatus IPMI_Operations::getIPMI_Version(UINT8& version) {
    return askIdentity("getIPMI_Version", "UINT8&",
                       [&](const GetDeviceID_Command& device) { version = device.getIPMI_Version(); });
}

EventStatus IPMI_Operations::getIPMI_ProductAndManufacturerID(UINT16& productID, UINT32& manufacturerID) {
    return askIdentity("getIPMI_ProductAndManufacturerID", "UINT16&, UINT32&",
                       [&](const GetDeviceID_Command& device) {
                           productID = device.getProductID();
                           manufacturerID = device.getManufacturerID();
                       });
}

}  // namespace IPMI
