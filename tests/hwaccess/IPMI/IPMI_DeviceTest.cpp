// The whole road of IPMI requests: through the kernel's device to the simulated management processor.
#include <gtest/gtest.h>

#include "foundation/Utility.h"
#include "hwaccess/IPMI/IPMI_OperationsFactory.h"
#include "simulator/management_processor/IPMI_Commands.h"
#include "support/RunCommand.h"

namespace IPMI {
namespace {

// Each test is entered twice. In the first process isOnServer starts the same test again on the
// simulated server and returns false, so that the body ends at once. In the second it creates the
// operations and returns true, and the checks are made there. A test must therefore begin with
// this call and return if it gives false.
class IPMI_DeviceTest : public testing::Test {
protected:
    /// Runs the current test on the simulated server, unless this is there.
    bool isOnServer() {
        // This variable tells the two processes apart. If it weren't set on the simulated server,
        // the test would start itself again and again.
        if (std::getenv("UMOCKDEV_DIR")) {
            operations = IPMI_OperationsFactory().create();
            return true;
        }
        // The filter consists of this fixture's name and that of the running test. If the fixture
        // is renamed, the text must follow, since a filter that matches nothing runs no test.
        runOnSimulatedServer(std::string("hwaccess_tests --gtest_filter=IPMI_DeviceTest.") +
                             testing::UnitTest::GetInstance()->current_test_info()->name());
        return false;
    }

    // Empty until isOnServer has returned true.
    boost::shared_ptr<IPMI_Operations> operations;
    // Gives the tests direct access to what the simulator keeps, so that they can change or check
    // it without going through the operations.
    const simulator::State state;
};

TEST_F(IPMI_DeviceTest, TellsWhatTheServersSensorsSay) {
    if (!isOnServer()) return;
    ASSERT_TRUE(operations);
    bool isSTavo = false;
    SensorDeviceRecords temperatures, fans, powerSupplies, powerMeters;
    // The statuses of all calls are gathered in one, so that the single check at the end covers
    // every question.
    EventStatus status = operations->isSTavo(isSTavo);
    status.append(operations->getTemperatureSensorDeviceRecords(temperatures));
    status.append(operations->getFanSensorDeviceRecords(fans));
    status.append(operations->getPowerSupplyDeviceRecords(powerSupplies));
    status.append(operations->getPowerMeterDeviceRecords(powerMeters));
    EXPECT_TRUE(isSTavo);
    ASSERT_EQ(temperatures.size(), 4u);
    EXPECT_EQ(temperatures[1].sensorID_String, "02-CPU 1");
    EXPECT_EQ(temperatures[1].sensorUnitsName, "Deg.C");
    EXPECT_EQ(temperatures[1].rawReading, 45);
    EXPECT_EQ(Utility::stringify(temperatures[1].thresholds.upperCritical), "90");
    ASSERT_EQ(fans.size(), 4u);
    EXPECT_EQ(fans[3].sensorID_String, "Fan 4");
    // The index of a sensor counts from 1, unlike the position in the list.
    EXPECT_EQ(fans[3].sensorIndex, 4);
    EXPECT_EQ(powerSupplies.size(), 2u);

    ASSERT_EQ(powerMeters.size(), 1u);
    // The cap is set behind the back of the operations, and the meter must then show just this
    // value.
    simulator::setPowerCap(state, 200);
    double watts = 0;
    status.append(operations->getSensorReading(powerMeters[0].recordID, powerMeters[0].sensorNumber, watts));
    EXPECT_EQ(watts, 200);
    EXPECT_EQ(status.getEventCount(), 0u);
}

TEST_F(IPMI_DeviceTest, TellsWhatTheServerIsMadeOf) {
    if (!isOnServer()) return;
    FRUDeviceLocatorRecords devices;
    EventStatus status = operations->getFruDeviceLocatorRecords(devices);
    // Stops if the number differs, since the first and the third entry are used below.
    ASSERT_EQ(devices.size(), 3u);
    const UINT8 server = devices[0].fruDeviceID;
    const UINT8 powerSupply = devices[2].fruDeviceID;

    const auto chassis = boost::make_shared<Tavo::FRU::ChassisInfoRecord>();
    const auto board = boost::make_shared<Tavo::FRU::BoardInfoRecord>();
    const auto product = boost::make_shared<Tavo::FRU::ProductInfoRecord>();
    const auto records = boost::make_shared<Tavo::FRU::MultiRecord>();
    status.append(operations->getFruInventoryArea(server));
    status.append(operations->getFRU_ChassisRecordData(server, chassis));
    status.append(operations->getFRU_BoardRecordData(server, board));
    status.append(operations->getFRU_ProductRecordData(server, product));
    // The records are taken from the power supply, while the other parts come from the server
    // itself.
    status.append(operations->getFRU_MultiRecordData(powerSupply, records));
    EXPECT_EQ(status.getEventCount(), 0u);
    EXPECT_EQ(chassis->area.serialNumber.data, "ENC0001");
    EXPECT_EQ(board->area.serialNumber.data, "BRD0001");
    EXPECT_EQ(product->area.productName.data, "Velk10 R3");
    ASSERT_EQ(records->size(), 1u);
    const ByteVector capacity = records->findAllRecordsOfType(0x00).at(0).data;
    // The capacity has its low byte first: 0x20 and 0x03 make 0x0320, which is 800.
    EXPECT_EQ(capacity.at(0) | capacity.at(1) << 8, 800);
    // No device has this number. The status is kept out of the common one, which must be without
    // events.
    EXPECT_TRUE(operations->getFruInventoryArea(9).hasFailureEvents());
}

TEST_F(IPMI_DeviceTest, KeepsSettingsAndAnEventLog) {
    if (!isOnServer()) return;
    std::string mode;
    Optional<UINT8> order;
    EventStatus status = operations->getPowerSupplyRedundancyMode(mode);
    status.append(operations->getBootOrder(0x5E, 0, 0, order));
    EXPECT_EQ(mode, "Balanced");
    // An optional value can be printed without being asked first, and an absent one would give
    // "invalid" here.
    EXPECT_EQ(Utility::stringify(order), "1");
    status.append(operations->setUID_DeviceState(1, 1));
    // Looks into the simulator's state instead of asking the device again, so the change must
    // really have arrived there.
    EXPECT_EQ(state.get(simulator::INDICATOR_LED), "Lit");
    status.append(operations->clearOMBER());
    EXPECT_EQ(state.get(simulator::EVENT_LOG, "not cleared"), "");
    EXPECT_EQ(status.getEventCount(), 0u);
}

}  // namespace
}  // namespace IPMI
