// Every operation of the management processor once, over each of its roads, against what the simulated server
// holds. Whoever adds an operation adds a row.
#include <gtest/gtest.h>

#include <boost/algorithm/string/join.hpp>

#include "events/Evt.h"
#include "foundation/Utility.h"
#include "simulator/management_processor/FanController.h"
#include "support/SimulatedManagementProcessor.h"

namespace {

using namespace Tavo;
typedef std::string Text;

// What is shown of an output.

template <typename Value>
Text show(const Value& value) {
    return Utility::stringify(value);
}
Text show(const char* text) {
    return text;
}
Text show(const std::vector<Text>& texts) {
    return boost::join(texts, ",");
}
Text show(const ByteVector& bytes) {
    return Utility::simpleHexdump(bytes.begin(),
                                  bytes.begin() + static_cast<long>(std::min<std::size_t>(bytes.size(), 4)),
                                  " ") +
           " of " + std::to_string(bytes.size());
}
template <typename Value>
Text show(const std::map<Text, Value>& values) {
    Text text;
    for (const auto& [key, value] : values) text += (text.empty() ? "" : ",") + key + "=" + show(value);
    return text;
}
Text show(const ::Event& event) {
    return "event" + std::to_string(event.getKey().getValue());
}

/// The outputs, and the events.
template <typename... Outputs>
Text tell(const EventStatus& status, const Outputs&... outputs) {
    Text text;
    ((text += (text.empty() ? "" : " ") + show(outputs)), ...);
    for (const ::Event& event : status) text += " " + show(event);
    return text;
}

struct Row {
    const char* name;
    std::function<Text(Tavo_Operations&)> ask;
    Text answer;
    std::vector<Text> given = {};  // values of the state: NAME=VALUE
};

/// An operation that has only outputs.
template <typename... Outputs>
std::function<Text(Tavo_Operations&)> readAll(EventStatus (Tavo_Operations::*operation)(Outputs&...)) {
    return [operation](Tavo_Operations& tavo) {
        std::tuple<Outputs...> outputs;
        const auto read = [&](Outputs&... output) { return tell((tavo.*operation)(output...), output...); };
        return std::apply(read, outputs);
    };
}

// The first two columns of a row.
#define NAME(operation) #operation
#define READ(operation) NAME(operation), readAll(&Tavo_Operations::operation)
/// The arguments give `out` a place.
#define ASK(operation, Type, arguments)             \
    NAME(operation), [&](Tavo_Operations& tavo) {   \
        Type out{};                                 \
        return tell(tavo.operation arguments, out); \
    }
/// Of a list, its size and one thing in it.
#define LIST(operation, Type, thing)                     \
    NAME(operation), [&](Tavo_Operations& tavo) {        \
        Type list;                                       \
        const EventStatus status = tavo.operation(list); \
        return tell(status, list.size(), list.thing);    \
    }
/// What shows afterwards that the operation worked.
#define DO(operation, arguments, evidence)                   \
    NAME(operation), [&](Tavo_Operations& tavo) {            \
        const EventStatus status = tavo.operation arguments; \
        return tell(status, evidence);                       \
    }

class AllOperationsTest : public testing::Test {
protected:
    void check(const std::vector<Row>& rows) {
        const boost::shared_ptr<Tavo_Operations> tavo = processor.createOperations();
        const std::filesystem::path state = processor.library.folder.getPath();
        for (const Row& row : rows) {
            SCOPED_TRACE(row.name + (" " + boost::join(row.given, " ")));
            for (const auto& value : std::filesystem::directory_iterator(state))
                std::filesystem::remove(value);
            for (const Text& value : row.given) {
                const std::size_t sign = value.find('=');
                processor.state.set(value.substr(0, sign), value.substr(sign + 1));
            }
            EXPECT_EQ(row.ask(*tavo), row.answer);
        }
    }
    Text held(const Text& name) const { return processor.state.get(name); }

    SimulatedManagementProcessor processor;

    // Where the devices are: some operations want variables.
    UINT8 supplyBus = 2, inventory = 0xA0, microcontroller = 0xB0;
    UINT8 picBus = 3, pic = 0x30, versionRegister = 0x04, typeRegister = 0x06, wyburn = 0x32,
          capRegister = 0x20;
    const UINT8 boardBus = 4, board = 0x40, torvel = 0xA8, boardInventory = 0xAC, supplyInventory = 0xAE;
    const UINT8 backplaneBus = 6, backplane = 0x80, ubmBus = 7, ubm = 0x42;
};

TEST_F(AllOperationsTest, Power) {
    check({
        {READ(getSystemPowerReadings), "310"},
        {READ(getMinPowerReading), "150"},
        {READ(getMaxPowerReading), "420"},
        {READ(getMinPowerCap), "180"},
        {READ(getPowerCap), "250", {"powerCap=250"}},
        {READ(getPowerCap), "250", {"powerCap=250", "refused.get_limit_in_watts=9"}},
        {DO(setPowerCap, (200), held("powerCap")), "200"},
        {DO(setPowerCap, (200), held("powerCap")), "200", {"refused.set_limit_in_watts=9"}},
        {READ(getProcessorPowerRegulatorSetting), "4", {"regulator=Max"}},
        {READ(getProcessorPowerRegulatorSetting),
         "4",
         {"regulator=Max", "refused.get_power_regulator_mode=9"}},
        {DO(setProcessorPowerRegulatorSetting, (Min), held("regulator")), "Min"},
        {DO(setProcessorPowerRegulatorSetting, (Min), held("regulator")),
         "Min",
         {"refused.set_power_regulator_mode=9"}},
        {"createProcessorPowerRegulatorSettingSetAndRestore",
         [&](Tavo_Operations& tavo) {
             auto guard = tavo.createProcessorPowerRegulatorSettingSetAndRestore(Max);
             const Text meanwhile = held("regulator");
             const EventStatus status = guard->getEventStatus();
             guard.reset();
             return tell(status, meanwhile, held("regulator"));
         },
         "Max Dynamic"},
        {"createProcessorPowerRegulatorSettingSetAndRestore, which only keeps",
         [&](Tavo_Operations& tavo) {
             auto guard = tavo.createProcessorPowerRegulatorSettingSetAndRestore();
             processor.state.set("regulator", Text("Min"));
             const EventStatus status = guard->getEventStatus();
             guard.reset();
             return tell(status, held("regulator"));
         },
         "Dynamic"},
        {READ(getAveragePowerCount), "310"},
        {READ(getAveragePowerCapDutyCycleMSW), "2", {"dutyCycle=0 131077"}},
        {READ(getAveragePowerCapDutyCycleLSW), "5", {"dutyCycle=0 131077"}},
        {ASK(getHostPWRMicroVersion, Text, (out)), "1.0.9"},
        {ASK(getHostPWRMicroVersion, Text, (out)), "1.0.9", {"refused.0x126=9"}},
        {READ(getHostPWRMicroVersion_RIS), "1.0.9"},
        {READ(getHostPWRMicroVersion_SMIF), "1.0.9"},
        {ASK(getHostPWRMicroVersion, Text, (picBus, pic, versionRegister, out)), "1.0"},
        {ASK(getHostPWRMicroVersion, Text, (UINT8(3), UINT8(0x30), UINT8(0x04), UINT8(0x06), out)), "1.0.9"},
        {ASK(getHostPWRMicroType, Text, (out)), "Orrin"},
        {ASK(getHostPWRMicroType, Text, (out)), "Orrin", {"refused.get_power_pic_type=9"}},
        {READ(getHostPWRMicroType_RIS), "Orrin"},
        {ASK(getHostPWRMicroType, Text, (picBus, pic, typeRegister, out)), "Orrin"},
        {READ(getPowerPICInfo_Version), "1.0.9"},
        {READ(getPowerPICInfo_Type), "Orrin"},
        {DO(setWyburnFanPWM, (picBus, wyburn, capRegister, capRegister), held("i2c.50.32")), "1"},
        {ASK(getWyburnPowerCAPMode, UINT16, (picBus, wyburn, capRegister, out)), "515", {"i2c.50.32=515"}},
        {ASK(getWyburnPowerCAPOverride, UINT16, (picBus, wyburn, capRegister, out)),
         "515",
         {"i2c.50.32=515"}},
        {DO(setWyburnPowerCAPMode, (picBus, wyburn, capRegister, 772), held("i2c.50.32")), "772"},
        {DO(setWyburnPowerCAPOverride, (picBus, wyburn, capRegister, 772), held("i2c.50.32")), "772"},
    });
}

TEST_F(AllOperationsTest, PowerSupplies) {
    check({
        {ASK(getPowerSupplySerialNumber, Text, (supplyBus, inventory, out)), "PSU00000000001"},
        {ASK(getPsSerialNumber_uC, Text, (supplyBus, microcontroller, out)), "PSU00000000001"},
        {ASK(getPowerSupplyFirmwareVersion, Text, (supplyBus, microcontroller, out)), "1.7"},
        {ASK(getPsFirmwareVersion_uC, Text, (supplyBus, microcontroller, out)), "1.7"},
        {ASK(getPowerSupplySparePartNumber, Text, (supplyBus, inventory, out)), "PSU-800-1S"},
        {ASK(getPsSparePartNumber_uC, Text, (supplyBus, microcontroller, out)), "PSU-800-1S"},
        {ASK(isPowerSupplyRedundancySupported, bool, (supplyBus, inventory, out)), "1"},
        {ASK(getPowerSupplyType, bool, (supplyBus, inventory, out)), "1"},
        {ASK(getPowerSupplyType_uC, bool, (supplyBus, microcontroller, out)), "1"},
        {ASK(getPowerSupplyFeatureClass, UINT8, (supplyBus, inventory, out)), "3"},
        {ASK(getPSFeatureClass_uC, UINT8, (supplyBus, microcontroller, out)), "3"},
        {LIST(getPowerSupplyDeviceRecords, powercooling::PowerSupplies, at(1).label), "2 Power Supply 2"},
        {ASK(getPowerSupplyDeviceStatus, bool, ("Power Supply 1", out)), "1"},
        {"getPowerSupplyBlock",
         [&](Tavo_Operations& tavo) {
             powercooling::PowerSupplies supplies(3);
             const EventStatus status = tavo.getPowerSupplyBlock(1, 0, supplies, supplyBus, 0x158);
             return tell(status, supplies[1].serialNumber, supplies[1].sparePartNumber,
                         supplies[1].firmwareVersion, supplies[1].i2cAddress, supplies[2].accessMethod);
         },
         "PSU00000000002 PSU-800-1S 1.7 88 "},
        {ASK(getTorvelInfo, ByteVector, (boardBus, torvel, 0, out)), "54 6F 72 76 of 1014"},
        {READ(readTorvelFRU_OverHalvern), "54 6F 72 76 of 1022"},
        {ASK(readTorvelRegisterOverHalvern, ByteVector, (out)), "08 2F 62 00 of 1022"},
        {ASK(readTorvelRegisterOverHalvern, UINT16, (UINT16(2), out)), "98"},
    });
}

TEST_F(AllOperationsTest, Status) {
    check({
        {READ(isRemoteConsoleInUse), "0"},
        {READ(isRemoteConnectionEstablished), "1"},
        {READ(isPexa100), "0"},
        {"getTavo_Type",
         [](Tavo_Operations& tavo) {
             Tavo_Version version = TAVO_UNKNOWN;
             UINT16 identifiers[4] = {};
             const EventStatus status =
                 tavo.getTavo_Type(version, identifiers[0], identifiers[1], identifiers[2], identifiers[3]);
             return tell(status, version);
         },
         "6",
         {"generation=6"}},
        {READ(getTavo_Type_SMIF), "5"},
        {READ(isAPML_Supported), "1"},
        {DO(setBaudRate, (SMIF::SerialSpeed(4)), held("serialSpeed")), "4"},
        {READ(getMaxUsers), "12"},
        {READ(getTAVO_RemoteConnection), "1"},
        {READ(getTAVO_LoginThreshold), "0"},
        {READ(getCrandelPostNVRAM_WR), "1", {"selfTestErrors=128"}},
        {READ(getCrandelPostNIC), "1", {"selfTestErrors=2048"}},
        {READ(getCrandelPostCPLD), "1", {"selfTestErrors=8192"}},
        {READ(getCrandelPostSRAM), "1", {"selfTestErrors=16384"}},
        {READ(getCrandelPostEEPROM), "1", {"selfTestErrors=32768"}},
        {READ(getCrandelPostI2C), "1", {"selfTestErrors=65536"}},
        {READ(getCrandelPostBootBlock), "1", {"selfTestErrors=131072"}},
        {READ(getCrandelPostThread), "1", {"selfTestErrors=262144"}},
        {READ(getCrandelPostRack), "1", {"selfTestErrors=524288"}},
        {READ(getCrandelPost), "66", {"selfTestErrors=66"}},
        {READ(getTotalLogEvents), "2"},
        {READ(getLatestLogEntry), "1770138300"},
        {READ(getTAVO_FirmwareVersion), "2.78"},
        {READ(getTAVO_FirmwareVersionRis), "2.78"},
        {READ(getTAVO_FirmwareDateRis), "01/15/2026"},
        {READ(getTAVO_FirmwareDate), std::to_string(0x20260115)},
        {READ(getTAVO_CPLD_Version), "0x1C"},
        {READ(getTAVO_SerialNumber), "MP0000001"},
        {"getTAVO_ServerDateTime",
         [](Tavo_Operations& tavo) {
             UINT32 seconds = 0;
             const EventStatus status = tavo.getTAVO_ServerDateTime(seconds);
             return tell(status, std::time(nullptr) - seconds < 100);
         },
         "1"},
        {READ(isSecurityJumperSet), "1", {"securityJumper=1"}},
        {"isSecurityJumperSetUsingRIS",
         [](Tavo_Operations& tavo) {
             std::map<Text, Text> switches;
             const EventStatus status = tavo.isSecurityJumperSetUsingRIS(switches);
             return tell(status, switches.size(), switches["S1"]);
         },
         "12 Off"},
        {DO(getTavoSelfTestResults, (), "self-test"),
         "self-test " + show(Evt::TavoSelfTestFailureGeneric),
         {"selfTestErrors=2"}},
        {DO(getTavoSelfTestResults, (), "self-test"),
         "self-test " + show(Evt::TavoSelfTestFailureGeneric),
         {"selfTestErrors=2", "refused.verify_self_test_result=9"}},
        {LIST(getOMBERLog, Events, at(1).description), "2 Power supply 2 has lost its input."},
        {LIST(getOMBERLog, Events, at(1).description),
         "2 Power supply 2 has lost its input.",
         {"refused.get_omber_entries=9"}},
    });
}

TEST_F(AllOperationsTest, Settings) {
    check({
        {READ(getNIC_ProductName), "Management Port"},
        {READ(getNIC_Option), "1"},
        {READ(getDHCP_Option), "1"},
        {READ(getAutoSelectOption), "1"},
        {READ(getForce10MB_Option), "0"},
        {READ(getForceHalfDuplexOption), "0"},
        {READ(getNIC_Condition), "2"},
        {READ(getIP_Address), "192.0.2.10"},
        {READ(getSubnetMask), "255.255.255.0"},
        {READ(getGatewayIP), "192.0.2.1"},
        {READ(getDNS_ServerIP), "192.0.2.53"},
        {READ(getHTTP_Port), "80"},
        {READ(getTelnetPort), "23"},
        {READ(getHTTPS_Port), "443"},
        {READ(getTelnetStatus), "1"},
        {READ(getDedicatedSidebandPort), "1"},
        {READ(getAlternateInterfaceStatus), "0"},
        {READ(getMinimumCipherOption), "1"},
        {READ(getStrongCipherOption), "2"},
        {READ(getSessionTimeout), "1800"},
        {READ(getPasswordLength), "8"},
        {READ(getHackerThreshold), "3"},
        {READ(getAnonymousIDResponse), "4"},
        {READ(getTavoRemoteStatus), "1"},
        {READ(getPostErrorCode), "291"},
        {READ(getTavoOption), "1"},
        {READ(getVetrixOption), "0"},
        {READ(getEmergencyManagementOption), "1"},
        {READ(getTelnetOption), "0"},
        {READ(getRemoteConsoleOption), "1"},
        {READ(getScriptedDeployOption), "0"},
        {READ(getPocketPCAccessOption), "0"},
        {READ(getSingleSignOnOption), "1"},
        {READ(getSecureTaskOption), "0"},
        {READ(getTrustCimOption), "1"},
        {READ(getServerConsoleThumbnailsOption), "0"},
        {READ(getServerName), "velk-01"},
        {READ(getServerID), "SRV-01"},
        {READ(getUSB_Status), "1"},
        {READ(getTAVO_DNSName), "tavo-velk-01"},
        {READ(getTAVO_DNSName), "tavo-velk-01", {"refused.get_active_nic=9"}},
        {READ(getNIC_MAC_Address), "02:00:00:00:00:01"},
        {READ(getNIC_MAC_Address), "02:00:00:00:00:01", {"refused.get_active_nic=9"}},
        {READ(getIPv6_Address), "fe80::ff:fe00:1"},
        {LIST(getNetworkAdapterList, NetworkAdapterList, at(0).serial_number), "1 NIC0001"},
        {ASK(getNetworkPortFirmware, Text, ("02:00:00:00:01:02", out)), "1.3310"},
        {"getNetworkSlotNumberFirmware",
         [](Tavo_Operations& tavo) {
             UINT32 slot = 1;
             Text firmware;
             return tell(tavo.getNetworkSlotNumberFirmware(slot, firmware), firmware);
         },
         "1.3310"},
    });
}

TEST_F(AllOperationsTest, Maintenance) {
    const auto countLog = [](Tavo_Operations& tavo) {
        UINT16 count = 0;
        return tell(tavo.getTotalLogEvents(count), count);
    };
    const Text serialNumberFile = processor.quilbo.directory.write("serial", "SRV0000002\n");
    check({
        {DO(clearTAVO_EventLog, (), countLog(tavo)), "0"},
        {DO(clearTAVO_EventLog, (), countLog(tavo)),
         "0 " + show(Evt::risInterfaceException),
         {"refused.do_zyl_clear_log=9"}},
        {DO(resetToFactoryDefaults, (SMIF::ResetToFactoryDefaultsCommand::Action(3)), held("lastReset")),
         "3"},
        {ASK(testNetworkLoopback, bool, (SMIF::NetworkLoopbackTestCommand::Mode(1), 100, out)), "1"},
        {READ(getNetworkLoopbackStatistics), "0 100 98 2", {"loopbackPackets=100", "badLoopbackPackets=2"}},
        {ASK(tryLogin, bool, ("from-the-label", out)), "1"},
        {DO(write_TavoPassword, ("changed"), readAll(&Tavo_Operations::read_TavoPassword)(tavo)), "changed"},
        {READ(read_TavoPassword), "from-the-label"},
        {DO(writeSerialNumber, (serialNumberFile), held("eeprom").substr(4, 10)), "SRV0000002"},
        {LIST(read_EEPROM_Data, ByteVector, at(4)), "128 " + std::to_string('S')},
    });
}

TEST_F(AllOperationsTest, Platform) {
    const auto find = [](bool (Tavo_Operations::*question)()) {
        return [question](Tavo_Operations& tavo) { return show((tavo.*question)()); };
    };
    const powercooling::InternalHealthLED_DeviceRecord led = {.gpoIndex = 3,
                                                              .criticalMask = 0x01,
                                                              .criticalActiveHigh = true,
                                                              .cautionMask = 0x02,
                                                              .cautionActiveHigh = true};
    const auto commit = [&](Tavo_Operations& tavo) {
        bool wasCommitted = false;
        tavo.commitAllRISData(wasCommitted);
        return held("healthLed");
    };
    check({
        {READ(getTAVO_InnovationEngine), "0.2.3.0"},
        {READ(getServerModel), "Velk10 R3"},
        {"isVelk10Platform", find(&Tavo_Operations::isVelk10Platform), "1"},
        {"isVelk10Platform", find(&Tavo_Operations::isVelk10Platform), "1", {"refused.get_model=9"}},
        {"isVelk11Platform", find(&Tavo_Operations::isVelk11Platform), "0"},
        {"isVelk11Platform", find(&Tavo_Operations::isVelk11Platform), "1", {"generation=6"}},
        {READ(getIntrusionSensorState), "Normal"},
        {READ(commitAllRISData), "1"},
        {"getTavoLedManagerRISResource",
         [](Tavo_Operations& tavo) { return show(tavo.getTavoLedManagerRISResource() != nullptr); }, "1"},
        {READ(getUuid), "11111111-1111-1111-1111-111111111111"},
        {DO(setHealthLedState, (1, led), commit(tavo)), "Caution"},
        {DO(setHealthLedState, (1, led), held("gpo.3")), "130", {"gpo.3=129", "refused.set_health_led=9"}},
    });
}

TEST_F(AllOperationsTest, Fans) {
    *processor.fanSettings = {true, false, 0x10, 0x11};
    const auto isBlowing = [&] {
        const Text memory = held("fanController");
        simulator::FanController controller;
        if (memory.size() != sizeof controller) return false;
        std::memcpy(&controller, memory.data(), sizeof controller);
        return simulator::FanController::isLocked(controller.fans[0]);
    };
    const auto blowOut = [&](Tavo_Operations& tavo) {
        EventStatus status = tavo.enableFanBlowout();
        const bool meanwhile = isBlowing();
        status.append(tavo.disableFanBlowout());
        return tell(status, meanwhile, isBlowing());
    };
    check({
        {"enableFanBlowout, disableFanBlowout", blowOut, "1 0"},
        {"enableFanBlowout, disableFanBlowout", blowOut, "1 0", {"generation=3"}},
        {ASK(getFanPerformanceMode, bool, (10, out)), "1", {"register.17=2"}},
        {ASK(getQuennetGenPlusFanPerformanceMode, bool, (5, out)), "1", {"register.16=64"}},
        {ASK(getDovraVelk11FanPerformanceMode, bool, (6, out)), "1", {"register.16=64"}},
        {READ(isOptionalManagementCardInstalled), "Yes", {"memid.6=16"}},
        {READ(getFanStatusBits), "258", {"gpi.6=1", "gpi.7=2"}},
        {ASK(getFanStatus, bool, ("Fan 2", out)), "1"},
        {ASK(getFanStatus, bool, ("Fan 2", out)), "1", {"refused.temperature_fan_metrics=9"}},
        {ASK(getFanRotorCount, UINT32, (0, out)), "2"},
    });
}

TEST_F(AllOperationsTest, Signals) {
    bool isAsserted = false;
    check({
        {ASK(readMEMID_ByteAt, UINT8, (6, out)), "16", {"memid.6=16"}},
        {ASK(readGPI_ByteAt, UINT8, (3, out)), "7", {"gpi.3=7"}},
        {ASK(readGPO_ByteAt, UINT8, (3, out)), "7", {"gpo.3=7"}},
        {DO(writeGPO_ByteAt, (3, 7), held("gpo.3")), "7"},
        {ASK(readRegisterByteAt, UINT8, (3, 54, out)), "7", {"register.54=7"}},
        {DO(writeRegisterByteAt, (5, 54, 7), held("register.54")), "7"},
        {DO(getProchotReasons, (), "reasons"),
         "reasons " + show(Evt::powerStateTransitionFailure),
         {"powerCap=100"}},
        {ASK(getProchotReasons, std::vector<Text>, (isAsserted, out)),
         "PROCHOT_ASSERTED,Prochot ForcePr: CPU is being throttled by FW request for thermal or other "
         "reasons " +
             show(Evt::powerStateTransitionFailure),
         {"powerCap=100"}},
        {READ(getThrottledNodes), "1", {"halvern.56=02 01 32 00 03 00 00"}},
        {"handleHalvernTransactionError",
         [](Tavo_Operations& tavo) {
             EventStatus status;
             tavo.handleHalvernTransactionError(3, status);
             return tell(status, "busy");
         },
         "busy " + show(Evt::smifErrorWithRequestedOperation)},
    });
}

TEST_F(AllOperationsTest, DevicesOnI2C) {
    const auto readInventory = [&](Tavo_Operations& tavo) {
        ByteVector bytes(10);
        const EventStatus status = tavo.readFRU_uC(microcontroller, supplyBus, 0x12, 10, bytes);
        return tell(status, Text(bytes.begin(), bytes.end()));
    };
    typedef EventStatus (Tavo_Operations::*ReadRange)(UINT8, UINT8, UINT16&, UINT16, ByteVector&);
    const auto readRange = [&](ReadRange operation, UINT8 address) {
        return [=, this](Tavo_Operations& tavo) {
            UINT16 offset = 1;
            ByteVector bytes;
            const EventStatus status = (tavo.*operation)(boardBus, address, offset, 40, bytes);
            return tell(status, bytes, offset);
        };
    };
#define AREA(operation, address, Record, shown)                               \
    NAME(operation), [&](Tavo_Operations& tavo) {                             \
        const auto record = boost::make_shared<FRU::Record>();                \
        const EventStatus status = tavo.operation(boardBus, address, record); \
        return tell(status, record->shown);                                   \
    }
    check({
        {"readFRU_uC", readInventory, "PSU-800-1S"},
        {ASK(i2cReadShort, UINT16, (boardBus, board, 5, out)), "4660", {"i2c.64.5=4660"}},
        {DO(i2cWriteShort, (boardBus, board, 5, 4660), held("i2c.64.5")), "4660"},
        {ASK(i2cReadByteNoChecksum, UINT8, (boardBus, board, 5, out)), "52", {"i2c.64.5=4660"}},
        {ASK(i2cReadDataNoChecksum, ByteVector, (boardBus, board, 5, 2, out, true)),
         "34 12 of 2",
         {"i2c.64.5=4660"}},
        {DO(i2cWriteByteNoChecksum, (boardBus, board, 5, 52), held("i2c.64.5")), "52"},
        {ASK(i2cAccessNoChecksum, UINT8, (boardBus, board, {5}, out)), "52", {"i2c.64.5=4660"}},
        {"readFRU_Data", readRange(&Tavo_Operations::readFRU_Data, boardInventory), "00 01 04 0A of 40 41"},
        {"readTorvelFRU_Data", readRange(&Tavo_Operations::readTorvelFRU_Data, torvel),
         "6F 72 76 65 of 40 41"},
        {"getFRU_CommonHeader",
         [&](Tavo_Operations& tavo) {
             FRU::CommonHeader header;
             const EventStatus status = tavo.getFRU_CommonHeader(boardBus, boardInventory, header);
             return tell(status, header.getChassisInfoAreaStartingOffset());
         },
         "8"},
        {AREA(getFRU_MultiRecordData, supplyInventory, MultiRecord, size()), "1"},
        {AREA(getFRU_ChassisRecordData, boardInventory, ChassisInfoRecord, area.serialNumber.data),
         "ENC0001"},
        {AREA(getFRU_BoardRecordData, boardInventory, BoardInfoRecord, area.serialNumber.data), "BRD0001"},
        {AREA(getFRU_ProductRecordData, boardInventory, ProductInfoRecord, area.serialNumber.data),
         "SYS0001"},
        {ASK(getBoxNumber, UINT8, (ubmBus, ubm, out)), "2"},
        {ASK(getUBM_PicFwVersion, Text, (ubmBus, ubm, out)), "1.20"},
        {ASK(getNVMeBP_PIC_FW_Version, Text, (backplaneBus, backplane, out)), "1.20"},
        {ASK(getNVMeBP_PIC_Bootloader_Version, Text, (backplaneBus, backplane, out)), "4"},
        {ASK(getNVMeBP_BoxNumber, UINT8, (backplaneBus, backplane, out)), "1"},
        {ASK(readNVMeBP_PIC_Register, ByteVector, (backplaneBus, backplane, 1, 2, out)), "14 00 of 2"},
        {ASK(getNVMe_BackplaneApplicationVersion, UINT8, (backplaneBus, out)), "1"},
        {ASK(getNVMe_BackplaneBootloaderVersion, UINT8, (backplaneBus, out)), "4"},
        {ASK(getNVMe_BackplaneType, UINT8, (backplaneBus, out)), "2"},
        {ASK(getNVMe_BackplaneIDString, Text, (backplaneBus, out)), "NVMeBackplane1"},
        {LIST(getNVMeBackplaneList, SMIF::GetNVMeBackplaneInfoCommand::BackplaneInfoList, at(1).entryText),
         "2 NVMe Backplane 2;"},
    });
}

TEST_F(AllOperationsTest, Memory) {
    const std::vector<Text> ddr5 = {"generation=6"};
    const auto pair = [](auto operation) {
        return [operation](Tavo_Operations& tavo) {
            const auto ask =
                [&]<typename Value>(EventStatus (Tavo_Operations::*pair)(UINT32, Value&, Value&)) {
                    Value first = 0, second = 0;
                    return tell((tavo.*pair)(1, first, second), first, second);
                };
            return ask(operation);
        };
    };
#define PAIR(operation) NAME(operation), pair(&Tavo_Operations::operation)
    check({
        {ASK(getDimmSerialNumber, Text, (1, out)), "00001001", ddr5},
        {ASK(getDimmUniqueModuleIdentifier, Text, (1, out)), "802C0F260700001001"},
        {ASK(getDimmUniqueModuleIdentifier, Text, (1, out)), "802C0F260700001001", {"generation=4"}},
        {"getDimmTSManfIDandRevID",
         [](Tavo_Operations& tavo) {
             UINT16 manufacturer = 0, revision = 0, word = 0;
             return tell(tavo.getDimmTSManfIDandRevID(1, manufacturer, revision, word), manufacturer,
                         revision, word);
         },
         "6921 8737 280", ddr5},
        {PAIR(getDimmMRHubVendorIDandRevID), "6225 21", ddr5},
        {PAIR(getDimmPMICVendorIDandRevID), "40330 17", ddr5},
        {ASK(getDimmModuleType, Text, (1, out)), "RDIMM"},
        {ASK(getDimmDeviceType, UINT8, (1, out)), "18", ddr5},
        {ASK(getDimmDeviceTypeStr, Text, (1, out)), "DDR5", ddr5},
        {ASK(getDimmSize, Text, (1, out)), "8 Gb"},
        {PAIR(getDimmManufacturerCode), "128 44", ddr5},
        {ASK(getDimmManufacturingLocation, Text, (1, out)), "0F", ddr5},
        {ASK(getDimmPartNumber, Text, (1, out)), "TX5-16G-4800", ddr5},
        {PAIR(getDimmManufacturingDate), "38 7", ddr5},
        {ASK(getDimmRevisionCode, Text, (1, out)), "31", ddr5},
        {PAIR(getDimmDramManufacturerCode), "128 44", ddr5},
        {ASK(getDimmDramStepping, UINT8, (1, out)), "69", ddr5},
        {"getDimmSpd",
         [](Tavo_Operations& tavo) {
             ByteVector image;
             UINT32 code = 1;
             Text text = "none";
             return tell(tavo.getDimmSpd(1, image, code, text), image, code, text);
         },
         "23 12 12 01 of 1024 0 ", ddr5},
        {"writeDimmSpd",
         [&](Tavo_Operations& tavo) {
             UINT32 code = 1;
             Text text;
             const EventStatus status = tavo.writeDimmSpd(1, 600, 2, {'o', 'k'}, code, text);
             return tell(status, code, held("spd.1").substr(600, 2));
         },
         "0 ok", ddr5},
        {"translateMemoryAddress",
         [](Tavo_Operations& tavo) {
             SMIF::ulvex_pkt_01_0a found;
             const EventStatus status = tavo.translateMemoryAddress(0x400000000, found);
             return tell(status, found.results[0], found.results[1]);
         },
         "2 1"},
        {"normalizedToPhysicalMemoryAddress",
         [](Tavo_Operations& tavo) {
             SMIF::NormalizedToPhysicalAddressTranslation found;
             const EventStatus status = tavo.normalizedToPhysicalMemoryAddress(0x1000, 1, 9, found);
             return tell(status, UINT64(found.physicalAddress));
         },
         std::to_string(0x400001000)},
        {"normalizedToPhysicalMemoryAddressVelk10",
         [](Tavo_Operations& tavo) {
             SMIF::NormalizedToPhysicalAddressTranslationVelk10 found;
             const EventStatus status = tavo.normalizedToPhysicalMemoryAddressVelk10(0x1000, 1, 0, 9, found);
             return tell(status, UINT64(found.physicalAddress));
         },
         std::to_string(0x400001000)},
    });
}

TEST_F(AllOperationsTest, Storage) {
    Text ferrox = "FX0001", microchip = "Microchip", controllerId = "storage-2";
    Text lanes[4];
    std::vector<Text> details;
    Text dataId = "1";
    check({
        {LIST(getBatteryModuleList, BatteryModuleList, at(0).serial_number), "1 BAT0001"},
        {LIST(getRDEBootControllerList, BootControllerList, at(0).serial_number), "1 BC0001"},
        {LIST(getBootControllerList, BootControllerList, at(0).serial_number), "1 BC0001"},
        {LIST(getFerroxControllerList, FerroxControllerList, at(0).serial_number), "1 FX0001"},
        {LIST(getMegaRaidControllerList, MegaRaidControllerList, at(0).serial_number), "1 MR0001"},
        {LIST(getNVMeBackplanePicList, BackplanePICList, at(1).serialNumber), "2 BP0002"},
        {DO(getControllerPciExpressLaneWidthAndSpeed,
            (ferrox, microchip, lanes[0], lanes[1], lanes[2], lanes[3]), std::vector<Text>(lanes, lanes + 4)),
         "x8,x8,Gen3,Gen3"},
        {ASK(getStatusHealthBySerialNumber, Text, (ferrox, microchip, out)), "OK"},
        {ASK(getCacheStatusHealthBySerialNumber, Text, (ferrox, microchip, out)), "OK"},
        {ASK(getCacheStatusStateBySerialNumber, Text, (ferrox, microchip, out)), "Enabled"},
        {ASK(getHealthSummaryBySerialNumber, bool, (ferrox, microchip, out, details)), "1"},
        {ASK(getPortsHealthBySerialNumber, bool, (ferrox, microchip, out, details)), "1"},
        {ASK(getFerroxWWIDBySerialNumber, Text, (ferrox, out)), "5000000000000001"},
        {ASK(getWriteCachePostStateByDataId, Text, (ferrox, microchip, dataId, out)), "Protected"},
        {ASK(createVolumeForController, Text, (ferrox, controllerId, microchip, out)),
         "Volume 2 was created."},
        {DO(deleteAllVolumeForController, (controllerId, microchip), held("volumes.storage-2")), "0"},
        {ASK(fetchControllerId, Text, (ferrox, microchip, out)), "storage-2"},
        {"expanderDeviceSlot",
         [](Tavo_Operations& tavo) {
             std::vector<Text> slots;
             Text name;
             return tell(tavo.expanderDeviceSlot(slots, name), slots);
         },
         "5"},
        {READ(getNonSystemSlot), "PCI-E Slot 5=4,PCI-E Slot 7=4"},
        {"getAuxiliaryPLUNACard",
         [](Tavo_Operations& tavo) {
             powercooling::AuxiliaryPLUNA_CardRecord card;
             return tell(tavo.getAuxiliaryPLUNACard(card), card.serial_number);
         },
         "MC0001"},
        {LIST(getFibreChannelAdapters, DeviceInventoryList, at(0).serialNumber), "1 FC0001"},
        {LIST(findRetimers, DeviceInventoryList, at(1).serialNumber), "2 RT0001"},
    });
}

}  // namespace
