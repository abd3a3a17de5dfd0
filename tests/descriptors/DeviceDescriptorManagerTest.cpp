#include <gtest/gtest.h>

#include "datafiles/PCI_BoardsFileReader.h"
#include "descriptors/DeviceDescriptorManagerImpl.h"
#include "events/Msg.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "support/KeyStringifier.h"
#include "support/TemporaryDirectory.h"

namespace {

typedef std::vector<Property> Properties;

class DeviceDescriptorManagerTest : public testing::Test {
protected:
    std::string text(const UserMessage& message) const { return stringifier.getString(message); }

    /// Puts a device into the repository, below a parent if one is named.
    DiscoveredDevice add(const std::string& identifier, DeviceType::DeviceTypeID type,
                         const Properties& properties = {}, const std::string& parent = "") {
        const DiscoveredDevice device(identifier, type, properties);
        repository.addDiscoveredDevice(device);
        if (!parent.empty()) repository.associate(parent, identifier);
        return device;
    }

    KeyStringifier stringifier;
    DiscoveryRepositoryImpl repository;
    TemporaryDirectory directory;
    PCI_BoardsFileReader boards{boost::make_shared<TextFileAccessor>(directory / "boards.xml")};
    DeviceDescriptorManagerImpl manager{stringifier, repository, boards};
};

TEST_F(DeviceDescriptorManagerTest, NamesFollowTypeIdentifierPropertiesAndParents) {
    add("storageController1", DeviceType::STORAGE_CONTROLLER);
    add("storageController2", DeviceType::STORAGE_CONTROLLER, {{"pciSlotNumber", "3"}});
    const DiscoveredDevice drive = add("hardDrive7", DeviceType::HARD_DRIVE, {}, "storageController1");
    repository.associate("storageController2", "hardDrive7");

    struct Case {
        DiscoveredDevice device;
        std::string name;
    };
    const Case cases[] = {
        {add("processorPackage12", DeviceType::PROCESSOR_PACKAGE), text(Msg::processorPackageN % "12")},
        {add("processorSubsystem1", DeviceType::PROCESSOR_SUBSYSTEM), text(Msg::processorSubsystem)},
        {drive, text(Msg::hardDriveN % "7") + ", " + text(Msg::storageControllerInSlotN % "3")},
        {add("quenbyOtherPort1", DeviceType::QUENBY_OTHER_PORT, {}, "hardDrive7"),
         text(Msg::quenbyOtherPortN % "1") + ", " + text(Msg::hardDriveN % "7")},
        {add("fanSlot4", DeviceType::FAN_SLOT), text(Msg::fanSlotN % "")},
        {add("logicalDrive5", DeviceType::LOGICAL_DRIVE), text(Msg::logicalDriveN % "5")},
        {add("powerSlot1", DeviceType::POWER_SLOT, {{"powerSupplyLabel", "PS 2"}}),
         text(Msg::powerSupplyN % "2")},
        {add("networkDevice1", DeviceType::NETWORK_DEVICE, {{"pciSlotNumber", "6"}}),
         text(Msg::networkN % "1" % "6" % "6")},
        {add("storageController3", DeviceType::STORAGE_CONTROLLER,
             {{"controllerType", "SAS"}, {"pciSlotNumber", ""}}),
         text(Msg::xStorageController % "SAS") + ", " + text(Msg::pciSlotNumberX % "")},
        {add("storageController4", DeviceType::STORAGE_CONTROLLER, {{"controllerType", "sas"}}),
         text(Msg::storageController)},
        {add("tapeDrive1", DeviceType::TAPE_DRIVE, {{"driveType", "USB"}}, "storageController2"),
         text(Msg::tapeDriveN % "1") + " (USB)"},
        {add("storageEnclosure1", DeviceType::STORAGE_ENCLOSURE), "storageEnclosure1"},
    };
    for (const Case& row : cases) EXPECT_EQ(manager.getFriendlyName(row.device), row.name);
    EXPECT_EQ(manager.getTrailingDigits("2024"), "");
}

TEST_F(DeviceDescriptorManagerTest, DescriptionsJoinWhatIsKnown) {
    struct Case {
        DeviceType::DeviceTypeID type;
        Properties properties;
        std::string description;
    };
    const Case cases[] = {
        {DeviceType::PROCESSOR_PACKAGE, {{"model", "X1"}}, "X1"},
        {DeviceType::PROCESSOR_PACKAGE, {{"model", Property::INVALID}}, ""},
        {DeviceType::PROCESSOR_SUBSYSTEM, {}, "Device Grouping All Processors"},
        {DeviceType::HARD_DRIVE,
         {{"capacity", ""}, {"driveType", Property::NOT_AVAILABLE}, {"modelNumber", "M"}},
         "M"},
        {DeviceType::HARD_DRIVE_OTHER_PORT,
         {{"capacity", "1 TB"}, {"spindleSpeed", "7k RPM"}},
         "1 TB, 7k RPM"},
        {DeviceType::LOGICAL_DRIVE, {{"capacity", "1 TB"}, {"statusDescription", "OK"}}, "1 TB - OK"},
        {DeviceType::STORAGE_CONTROLLER, {{"productName", "P"}}, "P"},
        {DeviceType::TAVO_DEVICE, {}, "Integrated Sentrel V"},
        {DeviceType::IO_ACCELERATOR, {{"modelNumber", "M"}}, "M"},
        {DeviceType::STORAGE_ENCLOSURE, {}, ""},
    };
    for (const Case& row : cases)
        EXPECT_EQ(manager.getDescription(DiscoveredDevice("device1", row.type, row.properties)),
                  row.description);
}

TEST_F(DeviceDescriptorManagerTest, ABoardOfTheListGivesItsName) {
    directory.write(
        "boards.xml",
        "<SSBoardList><PCI><dev id=\"12340001\"><name>Sample Accelerator</name><type>x</type></dev></PCI>"
        "</SSBoardList>");
    const Properties properties = {{"pci/vendorID", "0x1234"},
                                   {"pci/deviceID", "0x0001"},
                                   {"pci/subsystemVendorID", "0"},
                                   {"pci/subsystemDeviceID", "0"},
                                   {"model", "M"}};
    EXPECT_EQ(
        manager.getDescription(DiscoveredDevice("ioAccelerator1", DeviceType::IO_ACCELERATOR, properties)),
        "Sample Accelerator");
}

TEST_F(DeviceDescriptorManagerTest, OnlyDrivesHaveALocation) {
    add("storageController1", DeviceType::STORAGE_CONTROLLER,
        {{"modelNumber", "P4"}, {"controllerType", "CISS"}, {"pciSlotNumber", "2"}});
    const Properties position = {{"drivePosition/connector", ""},
                                 {"drivePosition/enclosureNumber", "1"},
                                 {"drivePosition/enclosureBay", "3"}};
    const Properties withoutConnector(position.begin() + 1, position.end());

    const std::string location = text(Msg::cissHardDriveDeviceLocationInformation % "?" % "1" % "3");
    EXPECT_EQ(manager.getLocation(add("hardDrive1", DeviceType::HARD_DRIVE, position)), location);
    EXPECT_EQ(manager.getLocation(add("hardDrive2", DeviceType::HARD_DRIVE, position, "storageController1")),
              location + " " + text(Msg::connectedTo) + " P4 " + text(Msg::ferroxController) + ", " +
                  text(Msg::pciSlotNumberX % "2") + ".");
    EXPECT_EQ(manager.getLocation(add("quenby1", DeviceType::QUENBY, withoutConnector)),
              text(Msg::adaptecHardDriveDeviceLocationInformation % "1" % "3"));
    EXPECT_EQ(manager.getLocation(add("hardDrive3", DeviceType::HARD_DRIVE, {position[0], position[1]})), "");
    EXPECT_EQ(manager.getLocation(add("other1", DeviceType::HARD_DRIVE_OTHER_PORT, position)), "");
}

}  // namespace
