#include "hwaccess/cpu/Command/ConfigSpace/AMD_Commands.h"

namespace cpu::ConfigSpace::AMD {

namespace {

constexpr UINT32 HARDWARE_THERMAL_CONTROL = 0x64;
constexpr UINT32 REPORTED_TEMPERATURE_CONTROL = 0xA4;

constexpr UINT8 LINK_BASES[] = {0x80, 0xA0, 0xC0, 0xE0};
constexpr UINT32 LINK_CONTROL = 0x04;
constexpr UINT32 LINK_FREQUENCY = 0x08;
constexpr UINT32 LINK_FREQUENCY_EXTENSION = 0x1C;

// By frequency code, in MHz; 0 where the code means nothing.
constexpr unsigned int LINK_FREQUENCIES[32] = {200,  0,    400,  0,    600,  800, 1000, 1200, 1400, 1600,
                                               1800, 2000, 2200, 2400, 2600, 0,   0,    2800, 3000, 3200};

Optional<unsigned char> getLinkWidth(UINT32 code) {
    Optional<unsigned char> width;
    if (code <= 1) width = code == 0 ? 8 : 16;
    return width;
}

}  // namespace

void ReportedTemperatureControlCommand::execute(ConfigSpaceTransport& transport) {
    image.read(transport, REPORTED_TEMPERATURE_CONTROL);
}

bool ReportedTemperatureControlCommand::isTemperatureReported() {
    const ReportedTemperatureControlRegister& record = image.get(
        "virtual bool cpu::ConfigSpace::AMD::ReportedTemperatureControlCommand::isTemperatureReported()");
    return record.control != 0 || record.currentTemperature != 0;
}

UINT16 ReportedTemperatureControlCommand::getCurrentTemperature() {
    return image
               .get(
                   "virtual UINT16 "
                   "cpu::ConfigSpace::AMD::ReportedTemperatureControlCommand::getCurrentTemperature()")
               .currentTemperature /
           8;
}

void HardwareThermalControlCommand__Clear::execute(ConfigSpaceTransport& transport) {
    HardwareThermalControlRegister record = HardwareThermalControlRegister();
    WrappingByteBuffer buffer(record);
    transport.executeRead(HARDWARE_THERMAL_CONTROL, buffer);
    if (record.activeStatus) transport.executeWrite(HARDWARE_THERMAL_CONTROL, buffer);
}

void HardwareThermalControlCommand__Read::execute(ConfigSpaceTransport& transport) {
    image.read(transport, HARDWARE_THERMAL_CONTROL);
}

bool HardwareThermalControlCommand__Read::isPresent() {
    return image.get(
               "virtual bool "
               "cpu::ConfigSpace::AMD::HardwareThermalControlCommand__Read::isPresent()") !=
           HardwareThermalControlRegister();
}

bool HardwareThermalControlCommand__Read::isHTC_ActiveStatusSet() {
    return image
        .get(
            "virtual bool "
            "cpu::ConfigSpace::AMD::HardwareThermalControlCommand__Read::isHTC_ActiveStatusSet()")
        .activeStatus;
}

UINT16 HardwareThermalControlCommand__Read::getHTC_TemperatureLimit() {
    return 52 + image.get(
                         "virtual UINT16 "
                         "cpu::ConfigSpace::AMD::HardwareThermalControlCommand__Read::getHTC_"
                         "TemperatureLimit()")
                        .temperatureLimit /
                    2;
}

void HyperTransportLinkControlCommand::execute(ConfigSpaceTransport& transport) {
    image.invalidate();
    for (const UINT8 base : LINK_BASES) {
        linkOffset = base;
        if (image.read(transport, base + LINK_CONTROL).initializationComplete) return;
        image.invalidate();
    }
}

Optional<unsigned char> HyperTransportLinkControlCommand::getOutgoingLinkWidth() const {
    return getLinkWidth(image
                            .get("virtual Optional<unsigned char> "
                                 "cpu::ConfigSpace::AMD::HyperTransportLinkControlCommand::"
                                 "getOutgoingLinkWidth() const")
                            .outgoingLinkWidth);
}

Optional<unsigned char> HyperTransportLinkControlCommand::getIncomingLinkWidth() const {
    return getLinkWidth(image
                            .get("virtual Optional<unsigned char> "
                                 "cpu::ConfigSpace::AMD::HyperTransportLinkControlCommand::"
                                 "getIncomingLinkWidth() const")
                            .incomingLinkWidth);
}

UINT8 HyperTransportLinkControlCommand::getLinkOffset() const {
    image.get("virtual UINT8 cpu::ConfigSpace::AMD::HyperTransportLinkControlCommand::getLinkOffset() const");
    return linkOffset;
}

void HyperTransportLinkFrequencyCommand::execute(ConfigSpaceTransport& transport) {
    frequency.invalidate();
    extension.invalidate();
    HyperTransportLinkControlCommand link;
    link.execute(transport);
    const UINT8 offset = link.getLinkOffset();
    frequency.read(transport, offset + LINK_FREQUENCY);
    extension.read(transport, offset + LINK_FREQUENCY_EXTENSION);
}

Optional<unsigned int> HyperTransportLinkFrequencyCommand::getLinkFrequency() const {
    static const char* const SIGNATURE =
        "virtual Optional<unsigned int> "
        "cpu::ConfigSpace::AMD::HyperTransportLinkFrequencyCommand::getLinkFrequency() const";
    const unsigned int code =
        frequency.get(SIGNATURE).frequency + 16 * extension.get(SIGNATURE).frequencyExtension;
    Optional<unsigned int> megahertz;
    if (LINK_FREQUENCIES[code] != 0) megahertz = LINK_FREQUENCIES[code];
    return megahertz;
}

}  // namespace cpu::ConfigSpace::AMD
