// Names of the management processor's generations, and of what fails in its self-test.
#pragma once

namespace Tavo {

constexpr char Tavo1[] = "Tavo";
constexpr char Tavo2[] = "Tavo2";
constexpr char Tavo3[] = "Tavo3";
constexpr char Tavo4[] = "Tavo4";
constexpr char Tavo5[] = "Tavo5";
constexpr char Tavo6[] = "Tavo6";
constexpr char sTAVO[] = "STavo";
constexpr char pEXA100[] = "Pexa100";
constexpr char tavo_NotAvailable[] = "Not available";

constexpr char MSG_TAVO_ERR_TAVO_CRYPTO_HW_FAILURE[] = "Cryptographic Hardware Test Error";
constexpr char MSG_TAVO_ERR_TAVO_MEMORY_TEST_FAILURE[] = "Memory Test Error";
constexpr char MSG_TAVO_ERR_TAVO_WEB_SERVER_CRYPTO_FAILURE[] = "Web Server Cryptography Test Error";
constexpr char MSG_TAVO_ERR_TAVO_MISC_CRYPTO_FAILURE[] = "Misc. Cryptography Test Error";
constexpr char MSG_TAVO_ERR_TAVO_UART_TEST_FAILURE[] = "UART Error";
constexpr char MSG_TAVO_ERR_TAVO_BATTERY_TEST_FAILURE[] = "Battery Error";
constexpr char MSG_TAVO_ERR_TAVO_HOOD_REMOVED_TEST_FAILURE[] = "Hood Removed Error";
constexpr char MSG_TAVO_ERR_TAVO_NVRAM_INTERFACE_TEST_FAILURE[] = "NVRAM Interface Error";
constexpr char MSG_TAVO_ERR_TAVO_NVRAM_DATA_TEST_FAILURE[] = "NVRAM Data Error";
constexpr char MSG_TAVO_ERR_TAVO_NVRAM_SPACE_TEST_FAILURE[] = "NVRAM Space Error";
constexpr char MSG_TAVO_ERR_TAVO_PCMCIA_TEST_FAILURE[] = "PCMCIA Error";
constexpr char MSG_TAVO_ERR_TAVO_NIC_TEST_FAILURE[] = "NIC Error";
constexpr char MSG_TAVO_ERR_TAVO_MOUSE_NAND_TEST_FAILURE[] = "Mouse or NAND Error";
constexpr char MSG_TAVO_ERR_TAVO_EMB_FLASH_SDCARD_TEST_FAILURE[] = "Embedded Flash or SD Card Error";
constexpr char MSG_TAVO_ERR_TAVO_SRAM_TEST_FAILURE[] = "SRAM Error";
constexpr char MSG_TAVO_ERR_TAVO_EEPROM_TEST_FAILURE[] = "EEPROM Error";
constexpr char MSG_TAVO_ERR_TAVO_I2C_TEST_FAILURE[] = "I2C Error";
constexpr char MSG_TAVO_ERR_TAVO_BOOTBLOCK_TEST_FAILURE[] = "BootBlock Error";
constexpr char MSG_TAVO_ERR_TAVO_THREAD_INIT_TEST_FAILURE[] = "Thread Initialization Error";
constexpr char MSG_TAVO_ERR_TAVO_RACK_TEST_FAILURE[] = "Rack Infrastructure Error";
constexpr char MSG_TAVO_ERR_HOST_ROM_TEST_FAILURE[] = "Host ROM is old for Tavo";
constexpr char MSG_TAVO_ERR_TAVO_OUTDATE_TEST_FAILURE[] = "TAVO is out of date for the host";
constexpr char MSG_TAVO_ERR_EEPROM_WR_TEST_FAILURE[] = "TAVO EEPROM Read/Write Data Error";
constexpr char MSG_TAVO_ERR_PWR_MICRO_TEST_FAILURE[] = "Power Microcontroller is out of date";
constexpr char MSG_TAVO_ERR_CPLD_0_TEST_FAILURE[] = "CPLD PAL0 Error";
constexpr char MSG_TAVO_ERR_CPLD_1_TEST_FAILURE[] = "CPLD PAL1 Error";
constexpr char MSG_TAVO_ERR_CPLD_2_TEST_FAILURE[] = "CPLD PAL2 Error";
constexpr char MSG_TAVO_ERR_CPLD_3_TEST_FAILURE[] = "CPLD PAL3 Error";
constexpr char MSG_TAVO_ERR_CPLD_4_TEST_FAILURE[] = "CPLD PAL4 Error";
constexpr char MSG_TAVO_ERR_CPLD_5_TEST_FAILURE[] = "CPLD PAL5 Error";
constexpr char MSG_TAVO_ERR_SELF_TEST_FAILURE[] = "A self test error has been reported";

}  // namespace Tavo
