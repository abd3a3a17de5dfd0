#include "mgmt/operations/I2C.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

namespace {

EventStatus readPowerCapRegister(const char* signature, CommandFactory& commandFactory, UINT8 bus,
                                 UINT8 address, UINT8 registerNumber, UINT16& value) {
    return guardOperation(signature, [&](EventStatus& status) {
        const ByteVector bytes = transferI2C(commandFactory, bus, address, I2C_PowerPicData(registerNumber),
                                             PIC_READ_COUNT, false, status);
        if (!status.hasFailureEvents()) value = static_cast<UINT16>(bytes.at(0) | bytes.at(1) << 8);
    });
}

template <typename Request>
EventStatus write(const char* signature, CommandFactory& commandFactory, UINT8 bus, UINT8 address,
                  const Request& request) {
    return guardOperation(signature, [&](EventStatus& status) {
        transferI2C(commandFactory, bus, address, request, READ_SIZE_ZERO, false, status);
    });
}

I2C_WyburnDataWrite makeWrite(UINT8 registerNumber, UINT16 value) {
    return I2C_WyburnDataWrite(registerNumber, static_cast<UINT8>(value), static_cast<UINT8>(value >> 8));
}

}  // namespace

EventStatus Tavo_Operations::setWyburnFanPWM(UINT8& bus, UINT8& address, UINT8& registerNumber, UINT8&) {
    return write("virtual EventStatus Tavo::Tavo_Operations::setWyburnFanPWM(UINT8&, UINT8&, UINT8&, UINT8&)",
                 *commandFactory, bus, address, I2C_UCPicData(address, registerNumber));
}

EventStatus Tavo_Operations::getWyburnPowerCAPMode(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                   UINT16& value) {
    return readPowerCapRegister(
        "virtual EventStatus Tavo::Tavo_Operations::getWyburnPowerCAPMode(UINT8&, UINT8&, UINT8&, UINT16&)",
        *commandFactory, bus, address, registerNumber, value);
}

EventStatus Tavo_Operations::getWyburnPowerCAPOverride(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                       UINT16& value) {
    return readPowerCapRegister(
        "virtual EventStatus Tavo::Tavo_Operations::getWyburnPowerCAPOverride(UINT8&, UINT8&, UINT8&, "
        "UINT16&)",
        *commandFactory, bus, address, registerNumber, value);
}

EventStatus Tavo_Operations::setWyburnPowerCAPMode(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                   const UINT16& value) {
    return write(
        "virtual EventStatus Tavo::Tavo_Operations::setWyburnPowerCAPMode(UINT8&, UINT8&, UINT8&, const "
        "UINT16&)",
        *commandFactory, bus, address, makeWrite(registerNumber, value));
}

EventStatus Tavo_Operations::setWyburnPowerCAPOverride(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                       const UINT16& value) {
    return write(
        "virtual EventStatus Tavo::Tavo_Operations::setWyburnPowerCAPOverride(UINT8&, UINT8&, UINT8&, const "
        "UINT16&)",
        *commandFactory, bus, address, makeWrite(registerNumber, value));
}

}  // namespace Tavo
