#include "os/pci/CommonPCI_Operations.h"

#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "support/FakeSMBIOS_Operations.h"

namespace {

/// "none" for an empty answer.
std::string getSlotNumber(const SMBIOS_TableBuilder& table, const PCI::PCI_Header& header,
                          UINT8 minorVersion = 8) {
    const CommonPCI_Operations pci(boost::make_shared<FakeSMBIOS_Operations>(table, minorVersion));
    const Optional<UINT16> slotNumber = pci.getPCI_SlotNumber(header);
    return slotNumber.valid() ? std::to_string(slotNumber.get()) : "none";
}

PCI::PCI_Header makeHeader(UINT16 domain, UINT8 bus, UINT8 device, UINT8 function) {
    return PCI::PCI_Header(bus, device, function, 0, 0, 0, 0, 0, 0, 0, 0, domain);
}

TEST(CommonPCI_OperationsTest, SlotHoldsAllFunctionsOfItsDevice) {
    SMBIOS_TableBuilder table;
    table.add(SlotRecord{.id = 1, .bus = 0x3B});
    table.add(SlotRecord{.id = 2, .segment = 1, .bus = 0x3B});
    table.add(SlotRecord{.id = 3, .bus = 0x3B, .device = 0x1F});
    EXPECT_EQ(getSlotNumber(table, makeHeader(0, 0x3B, 0, 1)), "1");
    EXPECT_EQ(getSlotNumber(table, makeHeader(1, 0x3B, 0, 0)), "2");
    EXPECT_EQ(getSlotNumber(table, makeHeader(0, 0x3B, 0x1F, 7)), "3");
    EXPECT_EQ(getSlotNumber(table, makeHeader(0, 0x3C, 0, 0)), "0");
}

TEST(CommonPCI_OperationsTest, OldTablesDontTell) {
    SMBIOS_TableBuilder table;
    table.add(SlotRecord{.id = 1, .bus = 0x3B});
    EXPECT_EQ(getSlotNumber(table, makeHeader(0, 0x3B, 0, 0), 5), "none");

    SMBIOS_Record withoutAddress = SlotRecord();
    withoutAddress.bytes.resize(13);  // as before version 2.6
    SMBIOS_TableBuilder shortRecord;
    shortRecord.add(withoutAddress);
    shortRecord.add(SlotRecord{.id = 1, .bus = 0x3B});
    EXPECT_EQ(getSlotNumber(shortRecord, makeHeader(0, 0x3B, 0, 0)), "none");
}

TEST(CommonPCI_OperationsTest, NamesSlotsByAddress) {
    const CommonPCI_Operations pci(boost::make_shared<FakeSMBIOS_Operations>(SMBIOS_TableBuilder()));
    EXPECT_EQ(pci.getPCI_SlotName(makeHeader(0, 0x5E, 0, 1)), "0x0000:0x5E:0x00.0x01");
    EXPECT_THROW(pci.getPCI_ExpressCapabilities(makeHeader(0, 0, 0, 0)), err::SoftwareAssertionError);
}

}  // namespace
