#include "hwaccess/IPMI/GetDeviceID_Command.h"

#include <cstddef>
#include <iterator>

namespace IPMI {

namespace {

constexpr UINT8 DEVICE_SDRS = 0x80;
constexpr UINT8 SENSOR_DEVICE = 0x01;
constexpr UINT8 SDR_REPOSITORY_DEVICE = 0x02;
constexpr UINT8 SEL_DEVICE = 0x04;
constexpr UINT8 FRU_INVENTORY_DEVICE = 0x08;

}  // namespace

GetDeviceID_Command::GetDeviceID_Command(TransportPtr transport)
    : Command("IPMI::GetDeviceID_Command::GetDeviceID_Command(IPMI::TransportPtr)", transport) {}

EventStatus GetDeviceID_Command::execute() {
    const WrappingByteBuffer nothing(nullptr, 0);
    WrappingByteBuffer responseBytes(response);
    return exchange(
        "IPMI::GetDeviceID_Command::execute", APP_NETFN, GET_DEVICE_ID_COMMAND_CODE, nothing, responseBytes,
        [&] { return getResponseLength() >= offsetof(DeviceID_Response, auxilliaryFirmwareRevision); });
}

const DeviceID_Response& GetDeviceID_Command::answer(const char* getter) const {
    checkValid(getter);
    return response;
}

bool GetDeviceID_Command::areDeviceSDRsProvided() const {
    return answer("areDeviceSDRsProvided").revision & DEVICE_SDRS;
}

bool GetDeviceID_Command::areFRU_CommandsSupported() const {
    return answer("areFRU_CommandsSupported").support & FRU_INVENTORY_DEVICE;
}

bool GetDeviceID_Command::areSDR_CommandsSupported() const {
    return answer("areSDR_CommandsSupported").support & SDR_REPOSITORY_DEVICE;
}

bool GetDeviceID_Command::areSEL_CommandsSupported() const {
    return answer("areSEL_CommandsSupported").support & SEL_DEVICE;
}

bool GetDeviceID_Command::areSensorCommandsSupported() const {
    return answer("areSensorCommandsSupported").support & SENSOR_DEVICE;
}

bool GetDeviceID_Command::isDeviceSDR_Supported() const {
    const DeviceID_Response& device = answer("isDeviceSDR_Supported");
    return device.revision & DEVICE_SDRS &&
           (device.support & (SENSOR_DEVICE | SDR_REPOSITORY_DEVICE)) == SENSOR_DEVICE;
}

UINT16 GetDeviceID_Command::getProductID() const {
    return answer("getProductID").productID;
}

UINT32 GetDeviceID_Command::getManufacturerID() const {
    const auto& bytes = answer("getManufacturerID").manufacturerID;
    return bytes[0] | bytes[1] << 8 | (bytes[2] & 0x0F) << 16;
}

UINT8 GetDeviceID_Command::getDeviceID() const {
    return answer("getDeviceID").deviceID;
}

UINT8 GetDeviceID_Command::getFirmwareRevisionMajor() const {
    return answer("getFirmwareRevisionMajor").firmwareRevisionMajor & 0x7F;
}

UINT8 GetDeviceID_Command::getFirmwareRevisionMinor() const {
    return answer("getFirmwareRevisionMinor").firmwareRevisionMinor;
}

UINT8 GetDeviceID_Command::getIPMI_Version() const {
    return answer("getIPMI_Version").ipmiVersion;
}

ByteVector GetDeviceID_Command::getAuxilliaryFirmwareRevision() const {
    const auto& bytes = answer("getAuxilliaryFirmwareRevision").auxilliaryFirmwareRevision;
    return ByteVector(std::begin(bytes), std::end(bytes));
}

}  // namespace IPMI
