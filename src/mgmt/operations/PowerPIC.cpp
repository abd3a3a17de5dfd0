#include "mgmt/operations/I2C.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

EventStatus Tavo_Operations::readPowerPIC_Counter(const char* signature, UINT8 registerNumber,
                                                  UINT16& value) {
    return guardOperation(signature, [&](EventStatus& status) {
        const ByteVector bytes = transferI2C(*commandFactory, PIC_BUS, PIC_ADDRESS,
                                             I2C_PowerPicData(registerNumber), PIC_READ_COUNT, false, status);
        if (!status.hasFailureEvents()) value = static_cast<UINT16>(bytes.at(0) << 8 | bytes.at(1));
    });
}

EventStatus Tavo_Operations::getAveragePowerCount(UINT16& count) {
    return readPowerPIC_Counter("virtual EventStatus Tavo::Tavo_Operations::getAveragePowerCount(UINT16&)",
                                0x10, count);
}

EventStatus Tavo_Operations::getAveragePowerCapDutyCycleMSW(UINT16& msw) {
    return readPowerPIC_Counter(
        "virtual EventStatus Tavo::Tavo_Operations::getAveragePowerCapDutyCycleMSW(UINT16&)", 0x0E, msw);
}

EventStatus Tavo_Operations::getAveragePowerCapDutyCycleLSW(UINT16& lsw) {
    return readPowerPIC_Counter(
        "virtual EventStatus Tavo::Tavo_Operations::getAveragePowerCapDutyCycleLSW(UINT16&)", 0x0C, lsw);
}

}  // namespace Tavo
