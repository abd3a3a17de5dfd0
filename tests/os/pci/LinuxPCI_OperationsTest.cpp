#include "os/pci/LinuxPCI_Operations.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include <stdexcept>

#include "events/Errors.h"
#include "os/pci/Filter.h"
#include "support/FakeFileSystem.h"
#include "support/FakePCI_Operations.h"
#include "support/MessageOf.h"

namespace {

const std::string DEVICES = "/sys/bus/pci/devices/";
const std::string FUNCTION = "0000:3b:00.1";

/// Knows one slot.
class FakeSlots : public FakePCI_Operations {
public:
    PCI::PCI_Header address;
    UINT16 slotNumber = 0;

    Optional<UINT16> getPCI_SlotNumber(const PCI::PCI_Header& header) const override {
        Optional<UINT16> answer;
        if (header == address) answer = slotNumber;
        return answer;
    }
};

/// Configuration space in which capabilities can be placed.
class Configuration {
public:
    explicit Configuration(std::size_t size = 256) : bytes(size, '\0') {}
    Configuration& set(std::size_t offset, const std::vector<int>& values) {
        for (const int value : values) bytes.at(offset++) = static_cast<char>(value);
        return *this;
    }
    std::string bytes;
};

class LinuxPCI_OperationsTest : public testing::Test {
protected:
    const boost::shared_ptr<FakeFileSystemOperations> fileSystem =
        boost::make_shared<FakeFileSystemOperations>();
    const boost::shared_ptr<FakeSlots> slots = boost::make_shared<FakeSlots>();
    LinuxPCI_Operations pci{slots, fileSystem};
    const PCI::PCI_Header header{0x3B, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0};
};

TEST_F(LinuxPCI_OperationsTest, ListsFunctionsWithTheirIdentifiers) {
    Configuration configuration(64);
    configuration.set(0, {0x22, 0x10, 0x03, 0x12}).set(8, {1, 2, 3, 4}).set(0x2C, {5, 0, 6, 0});
    configuration.set(0x0E, {0x81}).set(0x19, {7, 8});
    fileSystem->write(DEVICES + "0000:00:18.3/config", configuration.bytes);
    fileSystem->write(DEVICES + "10ab:02:1f.0/config", configuration.bytes.substr(0, 48));
    fileSystem->write(DEVICES + "10000:00:01.0/config", configuration.bytes);
    fileSystem->write(DEVICES + "0000:00:1f/config", configuration.bytes);
    fileSystem->write(DEVICES + "pci0000:00/config", configuration.bytes);

    PCI::PCI_Header identified(0, 0x18, 3, 0x1022, 0x1203, 5, 6, 1, 4, 3, 2, 0);
    identified.setHeaderType(0x81);
    identified.setSecondaryBus(7);
    identified.setSubornidateBus(8);
    const PCI::PCI_Header unreadable(2, 0x1F, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x10AB);
    EXPECT_EQ(pci.getPCI_Headers(PCI::Filter::All()), (PCI::PCI_Headers{identified, unreadable}));
    EXPECT_EQ(pci.getPCI_Headers(PCI::Filter::ByVendor(0x1022)), PCI::PCI_Headers{identified});
}

TEST_F(LinuxPCI_OperationsTest, TellsThatThereIsNoPCI) {
    EXPECT_THROW(pci.getPCI_Headers(PCI::Filter::All()), err::DirectoryOpenError);
}

TEST_F(LinuxPCI_OperationsTest, SlotIsThatOfTheNearestBridgeWithOne) {
    fileSystem->write(DEVICES + "0000:00:1c.0/0000:01:00.0/config");
    fileSystem->write(DEVICES + "0000:01:00.0/" + FUNCTION + "/config");
    fileSystem->write(DEVICES + FUNCTION + "/config");
    slots->address = PCI::PCI_Header(0, 0x1C, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0);
    slots->slotNumber = 5;
    Optional<UINT16> slotNumber = pci.getPCI_SlotNumber(header);
    ASSERT_TRUE(slotNumber.valid());
    EXPECT_EQ(slotNumber.get(), 5);

    slots->slotNumber = 0;
    slotNumber = pci.getPCI_SlotNumber(header);
    ASSERT_TRUE(slotNumber.valid());
    EXPECT_EQ(slotNumber.get(), 0);
}

struct CapabilityCase {
    const char* name;
    Configuration configuration;
    bool found;
};

const std::vector<int> HAS_CAPABILITIES = {0x10};
const std::vector<int> PCI_EXPRESS = {0x10, 0};

const CapabilityCase CAPABILITY_CASES[] = {
    {"ThirdOfTheList",
     Configuration()
         .set(6, HAS_CAPABILITIES)
         .set(0x34, {0x40})
         .set(0x40, {1, 0x50})
         .set(0x50, {5, 0x70})
         .set(0x70, PCI_EXPRESS),
     true},
    {"NoList", Configuration().set(0x34, {0x40}).set(0x40, PCI_EXPRESS), false},
    {"EndOfList",
     Configuration().set(6, HAS_CAPABILITIES).set(0x34, {0x40}).set(0x40, {1, 0x50}).set(0x50, {0, 0x70}),
     false},
    {"PointerIntoTheHeader", Configuration().set(6, HAS_CAPABILITIES).set(0x34, {0x38}).set(0x38, {1, 0x40}),
     false},
    {"Cycle",
     Configuration().set(6, HAS_CAPABILITIES).set(0x34, {0x40}).set(0x40, {1, 0x50}).set(0x50, {5, 0x40}),
     false},
    {"HeaderOnly", Configuration(64).set(6, HAS_CAPABILITIES).set(0x34, {0x40}), false},
    {"EntryAtTheEnd",
     Configuration().set(6, HAS_CAPABILITIES).set(0x34, {0x40}).set(0x40, {1, 0xFE}).set(0xFE, PCI_EXPRESS),
     false},
};

class CapabilityTest : public LinuxPCI_OperationsTest, public testing::WithParamInterface<CapabilityCase> {};

TEST_P(CapabilityTest, IsSearchedInTheList) {
    std::string bytes = GetParam().configuration.bytes;
    if (GetParam().found) bytes[0x70 + 0x12] = 0x43;
    fileSystem->write(DEVICES + FUNCTION + "/config", bytes);
    const PCI::PCI_ExpressCapabilityPtr capability = pci.getPCI_ExpressCapabilities(header);
    ASSERT_EQ(capability != nullptr, GetParam().found);
    if (capability) {
        EXPECT_EQ(capability->getNegotiatedLinkWidth(), "x4");
    }
}

INSTANTIATE_TEST_SUITE_P(, CapabilityTest, testing::ValuesIn(CAPABILITY_CASES),
                         [](const auto& info) { return info.param.name; });

TEST_F(LinuxPCI_OperationsTest, CapabilitiesNeedAWholeHeader) {
    fileSystem->write(DEVICES + FUNCTION + "/config", std::string(48, '\0'));
    EXPECT_EQ(messageOf<std::domain_error>([&] { pci.getPCI_ExpressCapabilities(header); }),
              "getPCI_ExpressCapabilities: reading pci config space of device 0000:3b:00.1 failed to "
              "retrieve all 64 header bytes, size read: 48");
}

}  // namespace
