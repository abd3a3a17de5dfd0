#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "mgmt/PCI_Identifiers.h"
#include "mgmt/Tavo_Operations.h"
#include "mgmt/Tavo_VersionGetter.h"
#include "support/FakePCI_Operations.h"

namespace {

PCI::PCI_Header makeFunction(UINT16 vendor, UINT16 device, UINT16 subVendor, UINT16 subsystem,
                             UINT8 bus = 1) {
    return PCI::PCI_Header(bus, 0, 0, vendor, device, subVendor, subsystem, 0, 0, 0, 0, 0);
}

struct BrokenPCI_Operations : FakePCI_Operations {
    PCI::PCI_Headers getPCI_Headers(const Predicate&) const override { throw std::runtime_error("broken"); }
};

EventStatus findPexa100(const PCI_OperationsPtr& pci, bool& isPexa100) {
    return Tavo::Tavo_Operations(nullptr, pci, nullptr, nullptr, nullptr, nullptr, true).isPexa100(isPexa100);
}

TEST(ManagementProcessorDetectionTest, TheFirstMatchingGenerationCounts) {
    const PCI::PCI_Header third = makeFunction(ZORVIK_VENDOR_ID, 0x3306, ZORVIK_VENDOR_ID, 0x330E);
    const PCI::PCI_Header fourth = makeFunction(ZORVIK_VENDOR_ID, 0x3306, ZORVIK_VENDOR_ID, 0x3381, 2);
    const PCI::PCI_Header sameBus3 = makeFunction(ZORVIK_VENDOR_ID, 0x3306, ZORVIK_VENDOR_ID, 0x3381, 3);
    const PCI::PCI_Header other = makeFunction(ZORVIK_VENDOR_ID, 0x3306, ZORVIK_VENDOR_ID, 0x3382);
    const auto pci = boost::make_shared<FakePCI_Operations>();
    Tavo_Version version = TAVO_UNKNOWN;
    PCI::PCI_Header header;

    pci->headers = {other};
    EXPECT_EQ(Tavo_VersionGetter(pci).getVersion(version, header).getEventCount(), 0u);
    EXPECT_EQ(version, TAVO_UNKNOWN);

    pci->headers = {other, third, fourth, sameBus3};
    EXPECT_EQ(Tavo_VersionGetter(pci).getVersion(version, header).getEventCount(), 0u);
    EXPECT_EQ(version, TAVO_4);
    EXPECT_EQ(header, fourth);
}

TEST(ManagementProcessorDetectionTest, FailedQueriesAreReportedAndChangeNothing) {
    const auto pci = boost::make_shared<BrokenPCI_Operations>();
    Tavo_Version version = TAVO_UNKNOWN;
    PCI::PCI_Header header;
    EXPECT_EQ(Tavo_VersionGetter(pci).getVersion(version, header).getEventCount(), 7u);
    EXPECT_EQ(version, TAVO_UNKNOWN);

    bool isPexa100 = true;
    EXPECT_TRUE(findPexa100(pci, isPexa100).hasFailureEvents());
    EXPECT_FALSE(isPexa100);
}

TEST(ManagementProcessorDetectionTest, ThePexa100IsKnownByItsBoard) {
    struct Case {
        const char* name;
        PCI::PCI_Header function;
        bool isPexa100;
    };
    const Case cases[] = {
        {"FirstForm", makeFunction(0x102B, 0x0522, ZORVIK_VENDOR_ID, Pexa100_SUBDEVICE_ID1), true},
        {"SecondForm", makeFunction(0x102B, 0x0522, ZORVIK_VENDOR_ID, Pexa100_SUBDEVICE_ID2), true},
        {"OtherBoard", makeFunction(0x102B, 0x0522, ZORVIK_VENDOR_ID, 0x0001), false},
        {"OtherMaker", makeFunction(0x102B, 0x0522, TAVO_VENDOR_ID, Pexa100_SUBDEVICE_ID1), false},
    };
    for (const Case& row : cases) {
        const auto pci = boost::make_shared<FakePCI_Operations>();
        pci->headers = {row.function};
        bool isPexa100 = !row.isPexa100;
        EXPECT_EQ(findPexa100(pci, isPexa100).getEventCount(), 0u);
        EXPECT_EQ(isPexa100, row.isPexa100) << row.name;
    }
}

}  // namespace
