/*
 * Overlays the raw bytes of a capability on a fixed structure and turns its two link fields into
 * text. setBytes has to come first: until then the structure is all zeros, and both getters throw
 * on a zero.
 */
#include "os/pci/PCI_ExpressCapability.h"

#include <cstring>
#include <iterator>
#include <stdexcept>

#include "foundation/Utility.h"

void PCI::PCI_ExpressCapability::setBytes(std::vector<UINT8>& bytes) {
    // Longer input is accepted and its tail ignored; with fewer than 60 bytes the earlier data
    // stays as it was.
    if (bytes.size() < sizeof data)
        throw std::domain_error(
            Utility::formatText("setBytes: data size of: %1% doesn't match expect struct size of:%2%",
                                bytes.size(), sizeof data));
    std::memcpy(&data, bytes.data(), sizeof data);
}

std::string PCI::PCI_ExpressCapability::getCurrentLinkSpeed() {
    static const char* const SPEEDS[] = {nullptr,    "2.5GT/s",  "5.0GT/s", "8.0GT/s",
                                         "16.0GT/s", "32.0GT/s", "64.0GT/s"};
    const unsigned int speed = data.currentLinkSpeed;
    // Entry 0 is a null pointer, from which no string may be built. A field of 3 gives "8.0GT/s";
    // 7 is past the table and throws.
    if (speed == 0 || speed >= std::size(SPEEDS))
        throw std::domain_error("getCurrentLinkSpeed: link speed has invalid value: " +
                                std::to_string(speed));
    return SPEEDS[speed];
}

std::string PCI::PCI_ExpressCapability::getNegotiatedLinkWidth() {
    const unsigned int width = data.negotiatedLinkWidth;
    for (const unsigned int known : {1, 2, 4, 8, 12, 16, 32})
        if (width == known) return "x" + std::to_string(width);
    throw std::domain_error("getNegotiatedLinkWidth: lane width has invalid value: " + std::to_string(width));
}
