// Northbridge registers of AMD processors, bit by bit from bit 0. Unnamed bits aren't interpreted.
#pragma once

#include "foundation/Types.h"

namespace cpu::ConfigSpace::AMD {

/// Function 3, offset 0x64.
struct HardwareThermalControlRegister {
    UINT32 control : 5;
    UINT32 activeStatus : 1;  // latched; cleared by writing 1
    UINT32 interruptControl : 10;
    UINT32 temperatureLimit : 7;  // half degrees above 52
    UINT32 limitControl : 9;
    bool operator==(const HardwareThermalControlRegister&) const = default;
};

/// Function 3, offset 0xA4.
struct ReportedTemperatureControlRegister {
    UINT32 control : 21;
    UINT32 currentTemperature : 11;  // units of 1/8 degree
};

/// Function 0, link base + 4.
struct HyperTransportLinkControlRegister {
    UINT32 : 5;
    UINT32 initializationComplete : 1;
    UINT32 : 18;
    UINT32 incomingLinkWidth : 3;
    UINT32 : 1;
    UINT32 outgoingLinkWidth : 3;
    UINT32 : 1;
};

/// Function 0, link base + 8.
struct HyperTransportLinkFrequencyRegister {
    UINT32 : 8;
    UINT32 frequency : 4;
    UINT32 : 20;
};

/// Function 0, link base + 0x1C: bit 4 of the frequency code.
struct HyperTransportLinkFrequencyExtensionRegister {
    UINT32 frequencyExtension : 1;
    UINT32 : 31;
};

}  // namespace cpu::ConfigSpace::AMD
