#include "hwaccess/IPMI/StringValues.h"

#include <algorithm>
#include <iterator>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace IPMI {

namespace {

struct Text {
    UINT8 code;
    const char* text;
};

constexpr Text COMPLETION_CODES[] = {
    {0x00, "Command Completed Normally"},
    {0x81, "FRU Device Busy, or other non FRU command completion code"},
    {0xC0, "Node Busy"},
    {0xC1, "Invalid Command"},
    {0xC2, "Command invalid for given LUN"},
    {0xC3, "Timeout while processing command"},
    {0xC4, "Out of space"},
    {0xC5, "Reservation Canceled or Invalid Reservation ID"},
    {0xC6, "Request data truncated"},
    {0xC7, "Request data length invalid"},
    {0xC8, "Request data field length limit exceeded"},
    {0xC9, "Parameter out of range"},
    {0xCA, "Cannot return number of requested data bytes"},
    {0xCB, "Requested Sensor, data, or record not present"},
    {0xCC, "Invalid data field in Request"},
    {0xCD, "Command illegal for specified sensor or record type"},
    {0xCE, "Command response could not be provided"},
    {0xCF, "Cannot execute duplicated request"},
    {0xD0, "Command response could not be provided (SDR Repository in update mode)"},
    {0xD1, "Command response could not be provided (Device in firmware update mode)"},
    {0xD2, "Command response could not be provided (BMC initialization or initialization agent in progress)"},
    {0xD3, "Destination unavailable"},
    {0xD4, "Cannot execute command due to insufficient privilege level or other security-based restriction"},
    {0xD5, "Cannot execute command (Command or requested parameter(s) not supported in present state)"},
    {0xD6,
     "Cannot execute command (Parameter is illegal because command sub-function has been disabled or is "
     "unavailable)"},
    {0xFF, "Unspecified error"},
};

constexpr Text ENTITY_IDS[] = {
    {0x00, "Unspecified"},
    {0x01, "Other"},
    {0x02, "Unknown"},
    {0x03, "CPU"},
    {0x04, "Disk or Disk Bay"},
    {0x05, "Peripheral Bay"},
    {0x06, "System Management Module"},
    {0x07, "System Board"},
    {0x08, "Memory Module"},
    {0x09, "Processor Module"},
    {0x0A, "Power Supply"},
    {0x0B, "Add-in Card"},
    {0x0C, "Front Panel Board"},
    {0x0D, "Back Panel Board"},
    {0x0E, "Power System Board"},
    {0x0F, "Drive Backplane"},
    {0x10, "System Internal Expansion Board"},
    {0x11, "Other System Board"},
    {0x12, "Processor Board"},
    {0x13, "Power Unit"},
    {0x14, "Power Module"},
    {0x15, "Power Management"},
    {0x16, "Chassis Back Panel Board"},
    {0x17, "System Chassis"},
    {0x18, "Sub-Chassis"},
    {0x19, "Other Chassis Board"},
    {0x1A, "Disk Drive Bay"},
    {0x1B, "Peripheral Bay"},
    {0x1C, "Device Bay"},
    {0x1D, "Fan/Cooling Device"},
    {0x1E, "Cooling Unit"},
    {0x1F, "Cable/Interconnect"},
    {0x20, "Memory Device"},
    {0x21, "System Management Software"},
    {0x22, "System Firmware"},
    {0x23, "Operating System"},
    {0x24, "System Bus"},
    {0x25, "Group"},
    {0x26, "Remote Management Communication Device"},
    {0x27, "External Environment"},
    {0x28, "Battery"},
    {0x29, "Processing Blade"},
    {0x2A, "Connectivity Switch"},
    {0x2B, "Processor/Memory Module"},
    {0x2C, "I/O Module"},
    {0x2D, "Processor/IO Module"},
    {0x2E, "Management Controller Firmware"},
    {0x2F, "IPMI Channel"},
    {0x30, "PCI Bus"},
    {0x31, "PCI Express Bus"},
    {0x32, "SCSI Bus"},
    {0x33, "SATA/SAS Bus"},
    {0x34, "Processor/Front-Side Bus"},
    {0x35, "Real Time Clock (RTC)"},
    {0x36, "System Firmware"},
    {0x37, "Air Inlet"},
    {0x38, "Reserved"},
    {0x39, "Reserved"},
    {0x3A, "Reserved"},
    {0x3B, "Reserved"},
    {0x3C, "Reserved"},
    {0x3D, "Reserved"},
    {0x3E, "Reserved"},
    {0x3F, "Reserved"},
    {0x40, "Air Inlet"},
    {0x41, "CPU"},
    {0x42, "Baseboard/Main System Board"},
};

constexpr Text SENSOR_TYPES[] = {
    {0x00, "reserved"},
    {0x01, "Temperature"},
    {0x02, "Voltage"},
    {0x03, "Current"},
    {0x04, "Fan"},
    {0x05, "Physical Security / Chassis Intrusion"},
    {0x06, "Platform Security"},
    {0x07, "Processor"},
    {0x08, "Power Supply"},
    {0x09, "Power Unit"},
    {0x0A, "Cooling Device"},
    {0x0B, "Other Sensor"},
    {0x0C, "Memory"},
    {0x0D, "Drive Slot/Bay"},
    {0x0E, "POST Memory Resize"},
    {0x0F, "System Firmware Progress"},
    {0x10, "Event Logging Disabled"},
    {0x11, "Watchdog 1"},
    {0x12, "System Event"},
    {0x13, "Critical Interrupt"},
    {0x14, "Button/Switch"},
    {0x15, "Module/Board"},
    {0x16, "Microcontroller/Coprocessor"},
    {0x17, "Add-in Card"},
    {0x18, "Chassis"},
    {0x19, "Chip Set"},
    {0x1A, "Other FRU"},
    {0x1B, "Cable/Interconnect"},
    {0x1C, "Terminator"},
    {0x1D, "System Boot Initiated"},
    {0x1E, "Boot Error"},
    {0x1F, "OS Boot"},
    {0x20, "OS Stop/Shutdown"},
    {0x21, "Slot/Connector"},
    {0x22, "System ACPI Power State"},
    {0x23, "Watchdog 2"},
    {0x24, "Platform Alert"},
    {0x25, "Entity Presence"},
    {0x26, "Monitor ASIC/IC"},
    {0x27, "LAN"},
    {0x28, "Management Subsystem Health"},
    {0x29, "Battery"},
    {0x2A, "Session Audit"},
    {0x2B, "Version Change"},
    {0x2C, "FRU State"},
};

constexpr Text SENSOR_UNITS[] = {
    {0, "unspecified unit"},
    {1, "Deg.C"},
    {2, "Deg.F"},
    {3, "Deg.K"},
    {4, "Volts"},
    {5, "Amps"},
    {6, "Watts"},
    {7, "Joules"},
    {8, "Coulombs"},
    {9, "VA"},
    {10, "Nits"},
    {11, "lumen"},
    {12, "lux"},
    {13, "Candela"},
    {14, "kPa"},
    {15, "PSI"},
    {16, "Newton"},
    {17, "CFM"},
    {18, "RPM"},
    {19, "Hz"},
    {20, "microsecond"},
    {21, "millisecond"},
    {22, "second"},
    {23, "minute"},
    {24, "hour"},
    {25, "day"},
    {26, "week"},
    {27, "mil"},
    {28, "inches"},
    {29, "feet"},
    {30, "cu in"},
    {31, "cu feet"},
    {32, "mm"},
    {33, "cm"},
    {34, "m"},
    {35, "cu cm"},
    {36, "cu m"},
    {37, "liters"},
    {38, "fluid ounce"},
    {39, "radians"},
    {40, "steradians"},
    {41, "revolutions"},
    {42, "cycles"},
    {43, "gravities"},
    {44, "ounce"},
    {45, "pound"},
    {46, "ft-lb"},
    {47, "oz-in"},
    {48, "gauss"},
    {49, "gilberts"},
    {50, "henry"},
    {51, "millihenry"},
    {52, "farad"},
    {53, "microfarad"},
    {54, "ohms"},
    {55, "siemens"},
    {56, "mole"},
    {57, "becquerel"},
    {58, "PPM"},
    {59, "reserved"},
    {60, "Decibels"},
    {61, "DbA"},
    {62, "DbC"},
    {63, "gray"},
    {64, "sievert"},
    {65, "color temp deg K"},
    {66, "bit"},
    {67, "kilobit"},
    {68, "megabit"},
    {69, "gigabit"},
    {70, "byte"},
    {71, "kilobyte"},
    {72, "megabyte"},
    {73, "gigabyte"},
    {74, "word"},
    {75, "dword"},
    {76, "qword"},
    {77, "line"},
    {78, "hit"},
    {79, "miss"},
    {80, "retry"},
    {81, "reset"},
    {82, "overrun/overflow"},
    {83, "underrun"},
    {84, "collision"},
    {85, "packets"},
    {86, "messages"},
    {87, "characters"},
    {88, "error"},
    {89, "correctable error"},
    {90, "uncorrectable error"},
    {91, "fatal error"},
    {92, "grams"},
};

constexpr char CLASS[] = "singleton -> StringValues::";

template <std::size_t COUNT>
std::string getText(const Text (&texts)[COUNT], UINT8 code, const char* operation, const char* fallback) {
    const std::string call = CLASS + std::string(operation) + " : code=" + std::to_string(code);
    dbg::info(0) << ">>>> " << call << std::endl;
    const Text* const found = std::ranges::find(texts, code, &Text::code);
    if (found == std::end(texts)) return Utility::formatText(fallback, UINT32(code));
    dbg::info(0) << "<<<< " << call << std::endl;
    return found->text;
}

}  // namespace

std::string StringValues::getEntityId(UINT8 code) {
    return getText(ENTITY_IDS, code, "getEntityId", "No string value for Entity ID %1%.");
}

std::string StringValues::getSensorType(UINT8 code) {
    return getText(SENSOR_TYPES, code, "getSensorType", "No string value for Sensor Type %1%.");
}

std::string StringValues::getSensorUnit(UINT8 code) {
    return getText(SENSOR_UNITS, code, "getSensorUnit", "No string value for Sensor Unit %1%.");
}

std::string StringValues::getCompletionCode(UINT8 code) {
    return getText(COMPLETION_CODES, code, "getCompletionCode",
                   "No string value for Completion Code 0x%02x.");
}

UINT8 StringValues::sensorEntityCount() {
    dbg::info(0) << ">>>> " << CLASS << "sensorEntityCount" << std::endl;
    return std::size(ENTITY_IDS);
}

}  // namespace IPMI
