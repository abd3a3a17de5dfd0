/*
 * Feeds raw bytes to a PCI Express capability record and checks the link speed and width texts as
 * well as the refusal of a record under 60 bytes.
 */
#include "os/pci/PCI_ExpressCapability.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "support/MessageOf.h"

namespace {

/// The texts of a link status; "error" where none exists.
std::string describe(UINT16 linkStatus) {
    // The record needs 60 bytes, and the four extra ones don't disturb setBytes.
    std::vector<UINT8> bytes(64);
    // The low byte comes first: 0x1043 is stored as 0x43, 0x10.
    bytes[0x12] = static_cast<UINT8>(linkStatus);
    bytes[0x13] = static_cast<UINT8>(linkStatus >> 8);
    PCI::PCI_ExpressCapability capability;
    capability.setBytes(bytes);

    std::string text;
    for (const auto getter : {&PCI::PCI_ExpressCapability::getCurrentLinkSpeed,
                              &PCI::PCI_ExpressCapability::getNegotiatedLinkWidth})
        try {
            // Each getter has its own try, so a bad width doesn't hide a good speed.
            text += (capability.*getter)() + " ";
        } catch (const std::domain_error&) {
            text += "error ";
        }
    return text;
}

TEST(PCI_ExpressCapabilityTest, ReadsSpeedAndWidthFromTheLinkStatus) {
    // The low four bits are the speed and the next six the width: 0x1043 gives 3 and 4. In 0xFE06
    // the bits above the width are ignored, which leaves 6 and 32.
    EXPECT_EQ(describe(0x1043), "8.0GT/s x4 ");
    EXPECT_EQ(describe(0xFE06), "64.0GT/s x32 ");
    EXPECT_EQ(describe(0x1001), "2.5GT/s error ");
    // Speed 7 and width 3 have no text, so both getters throw.
    EXPECT_EQ(describe(0x0037), "error error ");
}

TEST(PCI_ExpressCapabilityTest, RefusesAShortRecord) {
    std::vector<UINT8> bytes(59);
    EXPECT_EQ(messageOf<std::domain_error>([&] { PCI::PCI_ExpressCapability().setBytes(bytes); }),
              "setBytes: data size of: 59 doesn't match expect struct size of:60");
}

}  // namespace
