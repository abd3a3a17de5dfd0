// What is written to the small controllers behind the management processor's I2C buses.
//
// Each request ends in a checksum with which its bytes add up to 0, or to a constant, in a byte.
#pragma once

#include "foundation/Types.h"

namespace Tavo {

struct I2C_PowerPicData {
    explicit I2C_PowerPicData(UINT8 registerNumber)
        : registerNumber(registerNumber), checksum(static_cast<UINT8>(-registerNumber)) {}
    UINT8 registerNumber;
    UINT8 checksum;
};

struct I2C_PowerSupplyFRUData {
    explicit I2C_PowerSupplyFRUData(UINT8 offset) : offset(offset), checksum(static_cast<UINT8>(-offset)) {}
    UINT8 offset;
    UINT8 checksum;
};

/// The device's address counts, though it isn't written here.
struct I2C_UCPicData {
    I2C_UCPicData(UINT8 address, UINT8 registerNumber)
        : registerNumber(registerNumber), checksum(static_cast<UINT8>(-(registerNumber + address))) {}
    UINT8 registerNumber;
    UINT8 checksum;
};

struct I2C_UBMPicData {
    I2C_UBMPicData(UINT8 address, UINT8 registerNumber)
        : registerNumber(registerNumber), checksum(static_cast<UINT8>(0x5B - (registerNumber + address))) {}
    UINT8 registerNumber;
    UINT8 checksum;
};

struct I2C_ReadRequestData {
    I2C_ReadRequestData(UINT8 registerNumber, UINT16 address)
        : registerNumber(registerNumber), checksum(static_cast<UINT8>(-(registerNumber + address))) {}
    UINT8 registerNumber;
    UINT8 checksum;
};

struct I2C_WriteRequestData {
    I2C_WriteRequestData(UINT8 registerNumber, UINT16 address, UINT16 value)
        : registerNumber(registerNumber),
          low(static_cast<UINT8>(value)),
          high(static_cast<UINT8>(value >> 8)),
          checksum(static_cast<UINT8>(-(registerNumber + low + high + address))) {}
    UINT8 registerNumber;
    UINT8 low;
    UINT8 high;
    UINT8 checksum;
};

struct PowerSupplyFRURead_uC {
    PowerSupplyFRURead_uC(UINT8 address, UINT8 command, UINT8 record)
        : command(command), record(record), checksum(static_cast<UINT8>(-(command + record + address))) {}
    UINT8 command;
    UINT8 record;
    UINT8 checksum;
};

/// At most five bytes of data.
struct PowerSupplyRegisterRead_uC {
    PowerSupplyRegisterRead_uC(UINT8 address, UINT8 command, const UINT8* data, UINT8 count)
        : command(command), checksum(static_cast<UINT8>(-(command + address))) {
        for (UINT8 i = 0; i < count && i < sizeof this->data; ++i) {
            this->data[i] = data[i];
            checksum = static_cast<UINT8>(checksum - data[i]);
        }
    }
    UINT8 command;
    UINT8 data[5] = {};
    UINT8 checksum;
};

/// A register and the low and high byte of its value.
struct I2C_WyburnDataWrite {
    I2C_WyburnDataWrite(UINT8 registerNumber, UINT8 low, UINT8 high)
        : registerNumber(registerNumber),
          low(low),
          high(high),
          checksum(static_cast<UINT8>(-(registerNumber + low + high))) {}
    UINT8 registerNumber;
    UINT8 low;
    UINT8 high;
    UINT8 checksum;
};

// Where the devices are, and what is read from them.
constexpr UINT8 MAX_I2C_PACKAGE_SIZE = 32;  // bytes read at once
constexpr UINT16 PIC_ADDRESS = 0x0030;
constexpr UINT8 PIC_BUS = 3;
constexpr UINT8 PIC_READ_COUNT = 3;  // the value's two bytes, and one that nobody needs
constexpr UINT16 NVME_BACKPLANE_PIC_ADDRESS = 0x0080;
constexpr UINT8 UBM_SILICON_IDENTITY_PAYLOAD = 14;
constexpr UINT8 UBM_BP_INFO_PAYLOAD = 1;
constexpr UINT8 PWR_MANAGEMENT_PIC_VERSION_LEN = 3;
constexpr UINT8 PWR_MANAGEMENT_PIC_TYPE_LEN = 3;
constexpr UINT8 READ_SIZE_ZERO = 0;

// Power supplies: where the fields are in their inventory data, and how the microcontroller is asked.
constexpr UINT8 PS_FRU_SPARE_PART_NUMBER_OFFSET = 0x12;
constexpr UINT8 PS_FRU_SERIAL_NUMBER_OFFSET = 0x5B;
constexpr UINT8 PS_FRU_REDUNDANCY_BIT_OFFSET = 0x86;
constexpr UINT8 PS_FRU_FEATURE_CLASS = 0xBE;
constexpr UINT8 PS_FRU_OFFSET = 0xBF;  // of the supply's type
constexpr UINT8 PS_SERIAL_NUMBER_LEN = 14;
constexpr UINT8 PS_SPARE_PART_NUMBER_LEN = 10;
constexpr UINT8 PS_BINARY_FLAGS_LEN = 1;
constexpr UINT8 PS_FIRMWARE_LEN = 2;
constexpr UINT8 PS_FIRMWARE_OFFSET = 0x00;
constexpr UINT8 PS_READ_REGISTER_COMMAND = 0x00;
constexpr UINT8 PS_READ_FRU_COMMAND = 0x22;
constexpr UINT8 PS_FIRMWARE_REGISTER_OFFSET[] = {0x60, 0x61, 0x63, 0x65, 0x67};

}  // namespace Tavo
