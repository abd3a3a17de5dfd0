#include "smbios/SMBIOS_TableOperations.h"

#include <gtest/gtest.h>

#include "support/FakeSMBIOS_Operations.h"

namespace {

struct SMBIOS_TableOperationsTest : testing::Test {
    /// Questions about the structures added so far.
    boost::shared_ptr<SMBIOS_TableOperations> ask() const {
        return boost::make_shared<SMBIOS_TableOperations>(boost::make_shared<FakeSMBIOS_OperationsFactory>(
            boost::make_shared<FakeSMBIOS_Operations>(builder)));
    }
    SMBIOS_TableBuilder builder;
};

TEST_F(SMBIOS_TableOperationsTest, IdentifiesTheServer) {
    EXPECT_EQ(ask()->getSysConfigKey(), "");
    EXPECT_FALSE(ask()->isAnyVelk9PlatformViaSmbios());

    builder.add(SystemRecord{.productName = "Velk9"});
    EXPECT_EQ(ask()->getSysConfigKey(), "Velk9");

    const std::pair<const char*, const char*> cases[] = {
        {"0012", "12"}, {"A0012", "12"}, {"907", "907"}, {"0000", "Velk9"}};
    const SMBIOS_TableBuilder system = builder;
    for (const auto& [serverSystemId, key] : cases) {
        builder = system;
        builder.add(ServerSystemIdRecord{.serverSystemId = serverSystemId});
        EXPECT_EQ(ask()->getSysConfigKey(), key) << serverSystemId;
    }
}

TEST_F(SMBIOS_TableOperationsTest, TellsTheGenerationByTheProductName) {
    struct Case {
        const char* productName;
        std::vector<bool> answers;  // 10 only, 10 Plus, any 10, any 11
        const char* output;
    };
    const Case cases[] = {
        {"Tarnex Velk10 Plus",
         {false, true, true, false},
         "isOnlyVelk10 (thru SMBIOS): false\nisOnlyVelk10Plus (thru SMBIOS): true\n"
         "isAnyVelk10 (thru SMBIOS): true\nisVelk11 (thru SMBIOS): false\n"
         "isOskana (thru SMBIOS): false\nisAnyVelk11 (thru SMBIOS): false\n"},
        {"Oskana 4",
         {false, false, false, true},
         "isOnlyVelk10 (thru SMBIOS): false\nisOnlyVelk10Plus (thru SMBIOS): false\n"
         "isAnyVelk10 (thru SMBIOS): false\nisVelk11 (thru SMBIOS): false\n"
         "isOskana (thru SMBIOS): true\nisAnyVelk11 (thru SMBIOS): true\n"},
    };
    for (const Case& row : cases) {
        builder = SMBIOS_TableBuilder();
        builder.add(SystemRecord{.productName = row.productName});
        const auto operations = ask();
        testing::internal::CaptureStdout();
        const std::vector<bool> answers = {
            operations->isOnlyVelk10PlatformViaSmbios(), operations->isOnlyVelk10PlusPlatformViaSmbios(),
            operations->isAnyVelk10PlatformViaSmbios(), operations->isAnyVelk11PlatformViaSmbios()};
        EXPECT_EQ(testing::internal::GetCapturedStdout(), row.output);
        EXPECT_EQ(answers, row.answers) << row.productName;
    }
}

TEST_F(SMBIOS_TableOperationsTest, FindsThePowerSupplyRecordThatHasTheAnswer) {
    const UINT16 supply = builder.add(PowerSupplyRecord());
    builder.add(MakersPowerSupplyRecord{.type39Handle = supply, .accessMethod = 0});
    builder.add(MakersPowerSupplyRecord{.type39Handle = UINT16(supply + 1)});
    SMBIOS_Record withoutAddress = MakersPowerSupplyRecord{.type39Handle = supply, .revisionLevel = ""};
    withoutAddress.bytes.resize(10);
    builder.add(withoutAddress);
    builder.add(MakersPowerSupplyRecord{.type39Handle = supply, .revisionLevel = "R2", .bus = 4});
    const auto operations = ask();
    EXPECT_EQ(operations->getPowerSupplyHandle(0), supply);
    EXPECT_THROW(operations->getPowerSupplyHandle(1), std::out_of_range);

    UINT8 bus = 0, address = 0;
    ASSERT_TRUE(operations->getPowerSupplyBusAndAddress(supply, bus, address));
    EXPECT_EQ(bus, 4);
    EXPECT_EQ(address, 0xA0);
    std::string text;
    EXPECT_TRUE(operations->getPowerSupplyRevisionLevel(supply, text));
    EXPECT_EQ(text, "R2");
    EXPECT_FALSE(operations->getPowerSupplyManufacturerName(supply + 2, text));
    EXPECT_EQ(text, "R2");
}

TEST_F(SMBIOS_TableOperationsTest, FollowsEnergyPacksToTheirBus) {
    std::vector<UINT16> handles = {7};
    builder.add(EnergyPackRecord());
    ask()->getTorvelHandles(handles);
    EXPECT_EQ(handles, std::vector<UINT16>{7}) << "without a bus";

    builder = SMBIOS_TableBuilder();
    const UINT16 segment = builder.add(I2C_SegmentRecord{.segmentNumber = 5});
    const UINT16 pack = builder.add(EnergyPackRecord{.type228Handle = segment});
    SMBIOS_Record otherDevice = EnergyPackRecord{.type228Handle = segment};
    otherDevice.bytes[7] = 1;
    const UINT16 other = builder.add(otherDevice);
    const auto operations = ask();
    operations->getTorvelHandles(handles);
    EXPECT_EQ(handles, (std::vector<UINT16>{7, pack}));
    EXPECT_EQ(operations->getBusNumber(pack), 5);
    EXPECT_EQ(operations->getuCAddress(pack), 0x20);
    EXPECT_EQ(operations->getFRUAddress(pack), 0xA2);
    EXPECT_EQ(operations->getFRUAddress(other), 0) << "only energy packs tell it";
}

TEST_F(SMBIOS_TableOperationsTest, KnowsNoBusForAnUnknownHandle) {
    // A segment with handle 0, which is also what a missing reference looks like.
    const ByteVector table = {228, 6, 0, 0, 5, 0, 0, 0};
    SMBIOS_TableOperations operations(
        boost::make_shared<FakeSMBIOS_OperationsFactory>(boost::make_shared<FakeSMBIOS_Operations>(table)));
    EXPECT_EQ(operations.getBusNumber(0x1234), 0);
}

TEST_F(SMBIOS_TableOperationsTest, TellsTheUsageOfTheFirstSlotOfAName) {
    const auto addSlot = [this](const char* designation, UINT8 usage) {
        builder.add(SlotRecord{.designation = designation, .currentUsage = usage});
    };
    addSlot("PCI-E Slot 2", 4);
    addSlot("PCI-E Slot 1", 3);
    addSlot("PCI-E Slot 2", 3);
    addSlot("", 3);
    EXPECT_EQ(ask()->getSystemSlots(),
              (std::map<std::string, UINT8>{{"PCI-E Slot 1", 3}, {"PCI-E Slot 2", 4}}));
}

TEST_F(SMBIOS_TableOperationsTest, LocatesDrivesBySerialNumber) {
    const auto addDrive = [this](const char* serial, const char* locator) {
        builder.add(DriveRecord{.serialNumber = serial, .location = locator});
    };
    addDrive("A", "Port 1 Box 9 Bay 9 Box 3 Bay 12 (SAS)");
    addDrive("B", "Slot 4");
    addDrive("", "Box 1 Bay 1");
    addDrive("C", "");
    const auto operations = ask();
    std::string location, enclosure, bay;
    operations->getDriveLocatorString("C", location, enclosure, bay);
    EXPECT_EQ(location + enclosure + bay, "");
    operations->getDriveLocatorString("A", location, enclosure, bay);
    EXPECT_EQ(location, "Port 1 Box 9 Bay 9 Box 3 Bay 12 (SAS)");
    EXPECT_EQ(enclosure, "3");
    EXPECT_EQ(bay, "12");
    operations->getDriveLocatorString("B", location, enclosure, bay);
    EXPECT_EQ(location, "Slot 4");
    EXPECT_EQ(enclosure, "3") << "left as it was";
}

TEST_F(SMBIOS_TableOperationsTest, TellsTheBoardsSerialNumber) {
    std::string serial = "before";
    EXPECT_FALSE(ask()->getMotherBoardSerialNumber(serial));
    builder.add(BaseBoardRecord{.serialNumber = ""});
    EXPECT_FALSE(ask()->getMotherBoardSerialNumber(serial));
    EXPECT_EQ(serial, "before");
    builder = SMBIOS_TableBuilder();
    builder.add(BaseBoardRecord{.serialNumber = "BRD"});
    EXPECT_TRUE(ask()->getMotherBoardSerialNumber(serial));
    EXPECT_EQ(serial, "BRD");
}

}  // namespace
