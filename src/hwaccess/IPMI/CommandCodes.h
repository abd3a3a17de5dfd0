// What the requests to management controllers are numbered by.
#pragma once

#include "foundation/Types.h"

namespace IPMI {

constexpr UINT8 IPMI_NO_ERROR = 0x00;

constexpr UINT8 APP_NETFN = 0x06;
constexpr UINT8 GET_DEVICE_ID_COMMAND_CODE = 0x01;

constexpr UINT8 SENSOR_NETFN = 0x04;
constexpr UINT8 GET_DEVICE_SDR_COMMAND_CODE = 0x21;
constexpr UINT8 SENSOR_THRESHOLDS_COMMAND_CODE = 0x27;
constexpr UINT8 SENSOR_READING_COMMAND_CODE = 0x2D;

constexpr UINT8 STORAGE_NETFN = 0x0A;
constexpr UINT8 GET_FRU_INVENTORY_AREA_INFO_COMMAND_CODE = 0x10;
constexpr UINT8 READ_FRU_COMMAND_CODE = 0x11;
constexpr UINT8 GET_SDR_COMMAND_CODE = 0x23;

// The controller maker's own.
constexpr UINT8 OEM_BMC_NETFN = 0x36;
constexpr UINT8 LED_CONTROL_COMMAND_CODE = 0x01;
constexpr UINT8 LED_ACTION_SET = 0x02;
constexpr UINT8 LED_SETTING_NORMAL = 0x00;
constexpr UINT8 NVRAM_ACCESS_COMMAND_CODE = 0x02;
constexpr UINT8 GET_EV_SUBCOMMAND_CODE = 0x04;
constexpr UINT8 CLEAR_OMBER_SUB_COMMAND_CODE = 0x0A;
constexpr UINT16 MAX_NVRAM_ACCESS_DATA_SIZE = 256;
constexpr UINT16 EV_REQUEST_STRING_SIZE = 7;

}  // namespace IPMI
