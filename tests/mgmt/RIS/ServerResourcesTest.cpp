// What the resources make of the library's lists.
#include <gtest/gtest.h>

#include "mgmt/RIS/LogTavo_Manager.h"
#include "mgmt/RIS/Memory.h"
#include "mgmt/RIS/NetworkTavo_Manager.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/PythonObjects.h"
#include "mgmt/RIS/ROM_Manager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "support/DebugLogRecorder.h"

namespace {

namespace python = boost::python;

/// A parent whose resource `name` has these methods, written like "get_uuid=method(answer(5))".
python::object parentOf(const char* name, const std::string& methods, const std::string& model = "None") {
    // The pieces form one Python expression, for example library = Object(get_model=method(None),
    // rom=Object(...)). The methods are keyword arguments, so they are separated by commas and the
    // last one has none after it.
    return pythonObject((std::string("library = Object(get_model=method(") + model + "), " + name +
                         "=Object(" + methods + "))")
                            .c_str());
}

TEST(ServerResourcesTest, SensorsAreNumberedAndTheirFlagsRead) {
    System system(parentOf("system", R"(
component_metrics=method(answer([
    Object(sensor_number=7, reading=300, name='CPU 1', units='Celsius', lower_threshold_critical=50,
           upper_threshold_critical=95, context='CPU', state='Enabled'),
    Object(sensor_number=None, reading=None, name=None, units=None, lower_threshold_critical=None,
           upper_threshold_critical=None, context=None, state='enabled')])),
temperature_fan_metrics=method(answer([
    Object(reading=20, name='Fan 010', units='Percent', lower_threshold_critical=5,
           upper_threshold_critical=0, state='Enabled', health='OK'),
    Object(reading=-1, name='Fan 08', units='Percent', lower_threshold_critical=5,
           upper_threshold_critical=None, state='Absent', health='ok'),
    Object(reading=1, name='Blower', units=None, lower_threshold_critical=5,
           upper_threshold_critical=None, state=None, health=None)])))"));

    // The three empty records must be gone afterwards: this operation replaces what is in the
    // list, while the one for the fans below adds to it.
    IPMI::SensorDeviceRecords sensors(3);
    EXPECT_EQ(system.getTemperatureSensors(sensors).getEventCount(), 0u);
    ASSERT_EQ(sensors.size(), 2u);
    EXPECT_EQ(sensors[0].sensorNumber, 7);
    // A reading is kept in one byte: 300 - 256 = 44.
    EXPECT_EQ(sensors[0].rawReading, 44);
    EXPECT_EQ(sensors[0].thresholds.upperCritical, [] {
        Optional<UINT8> limit;
        limit = 95;
        return limit;
    }());
    EXPECT_EQ(sensors[0].readingAvailable, 1);
    // A sensor without a number gets 0xFF, and its index is its position counted from 1, here 2.
    EXPECT_EQ(sensors[1].sensorNumber, 0xFF);
    EXPECT_EQ(sensors[1].sensorIndex, 2);
    // This sensor has None as its reading and its state in lower case; it counts as not available,
    // with scanning disabled.
    EXPECT_EQ(sensors[1].readingAvailable, 0);
    EXPECT_EQ(sensors[1].scanningDisabled, 1);
    ASSERT_TRUE(sensors[1].thresholds.upperCritical.valid());
    // A missing upper limit becomes the highest value a byte can hold, so no reading can exceed
    // it.
    EXPECT_EQ(sensors[1].thresholds.upperCritical.get(), 0xFF);
    // The comma has valid() called before get() and then compares the value alone. A missing lower
    // limit is set to 10.
    EXPECT_EQ((sensors[1].thresholds.lowerCritical.valid(), sensors[1].thresholds.lowerCritical.get()), 10);

    // One record is there already and three are added. The result is sorted by index: Blower 3,
    // Fan 08 8, the old record 9 and Fan 010 10.
    IPMI::SensorDeviceRecords fans(1);
    fans[0].sensorIndex = 9;
    EXPECT_EQ(system.getFanSensorDeviceRecords(fans).getEventCount(), 0u);
    ASSERT_EQ(fans.size(), 4u);
    EXPECT_EQ(fans[0].sensorID_String, "Blower");
    EXPECT_EQ(fans[0].sensorIndex, 3) << "A fan without a number has its position";
    // The number in the name is read as decimal despite its leading zero: 08 gives 8, and 010
    // gives 10 and not the octal 8, which the sorting shows.
    EXPECT_EQ(fans[1].sensorID_String, "Fan 08");
    // The sum tests two flags at once: 0 means that neither is set, 2 that both are.
    EXPECT_EQ(fans[1].atOrBelowLowerNonCritical + fans[1].atOrBelowLowerCritical, 0);
    // Unlike the temperature sensors, a fan without an upper limit leaves it unassigned.
    EXPECT_FALSE(fans[1].thresholds.upperCritical.assigned());
    EXPECT_EQ(fans[3].sensorID_String, "Fan 010");
    // The index comes from the name, but this number doesn't: Fan 010 is first in the library's
    // list.
    EXPECT_EQ(fans[3].sensorNumber, 1);
    EXPECT_EQ(fans[3].atOrBelowLowerNonCritical + fans[3].atOrBelowLowerCritical, 2);
}

TEST(ServerResourcesTest, BackplaneLocationsAreSplit) {
    struct Case {
        const char* location;
        const char* parts;  // slot, port, box, connection
    };
    // A location has to fit as a whole. A hyphen in the port or a space at the end leaves every
    // part empty, even a slot that could be read. With two boxes the last one counts and the port
    // takes the rest, so Port=1I:Box=2:Box=3 gives port 1I:Box=2 and box 3. The connection is
    // Controller where a slot is given, and Local where the location fits without one.
    const Case cases[] = {
        {"Slot=3:Port=1I:Box=2", "3|1I|2|Controller"},
        {"Port=2I:Box=1", "|2I|1|Local"},
        {"Port=1I:Box=2:Box=3", "|1I:Box=2|3|Local"},
        {"Box=4", "||4|Local"},
        {"Embedded:Port=1:Box=3", "|1|3|Local"},
        {"Slot=3:Port=1-I:Box=2", "|||"},
        {"Box=4 ", "|||"},
        {"", "|||"},
    };
    for (const Case& row : cases) {
        System system(parentOf("system", std::string(R"(get_backplane_devices=method(answer([
            Object(name='B', product_version='', serial_number=5, device_type='', location=')") +
                                             row.location + R"(', part_number='P', status_state='',
                   status_health='', product_part_number='', firmware_version='1.2')])))"));
        // Starts with two records to show that they are replaced.
        BackplanePICList controllers(2);
        EXPECT_EQ(system.getNVMeBackplanePicList(controllers).getEventCount(), 0u);
        ASSERT_EQ(controllers.size(), 1u);
        const NVMeBackplanePic& controller = controllers[0];
        EXPECT_EQ(
            controller.slot + "|" + controller.port + "|" + controller.box + "|" + controller.connectionType,
            row.parts)
            << row.location;
        // The serial number is the integer 5 and not a text, so it is left empty and the sum
        // consists of the firmware version alone.
        EXPECT_EQ(controller.serialNumber + controller.firmwareVersion, "1.2");
    }
}

TEST(ServerResourcesTest, SummariesOfTheServer) {
    System system(parentOf("system", R"(
get_fans_rotor_type=method(answer([Object(fan_number=3, rotor_type='Dual'), Object(fan_number=1, rotor_type='Quad'),
    Object(fan_number=3, rotor_type='Quad'), Object(fan_number=5, rotor_type='dual'),
    Object(fan_number=None, rotor_type='Dual')])),
get_health_status=method(answer(Object(bios_or_hardware_health='OK', fans='OK', memory=None, network='OK',
    power_supplies='OK', processors='OK', vantis_battery='OK', storage='OK', temperatures='Warning'))),
get_firmware_list=method(answer([Object(get_name=method(answer('BIOS', 7)), get_version_string=method(answer('2')),
    get_device_context=method(answer(None)), get_device_class=method(answer('c')))])),
get_innovation_engine_version=method(answer('0.9.8')),
get_intrusion_sensor=method(answer(None)),
get_uuid=method(answer(None)))"));

    // Entries for fans that the library doesn't mention stay, as 7 does here.
    std::map<int, int> rotorCounts = {{7, 2}};
    system.getFansRotorCount(rotorCounts);
    // Dual gives 2 and Quad gives 4. Fan 3 is listed twice and the later entry wins; a fan without
    // a number goes under 0; the type of fan 5 is in lower case, isn't recognized and adds no
    // entry.
    EXPECT_EQ(rotorCounts, (std::map<int, int>{{0, 2}, {1, 4}, {3, 4}, {7, 2}}));
    HealthStatus health;
    health.memory = "kept";
    system.getHealthStatus(health);
    // A part without a state keeps the text it had, while the others are overwritten.
    EXPECT_EQ(health.memory + health.temperatures, "keptWarning");
    FirmwareRecords firmware(2);
    system.getFirmwareList(firmware);
    ASSERT_EQ(firmware.size(), 1u);
    // The name is used although its answer has the code 7, and a context of None becomes an empty
    // text. The two records from before are gone.
    EXPECT_EQ(firmware[0].name + firmware[0].versionString + firmware[0].deviceContext, "BIOS2");
    std::string text;
    system.getInnovationEngineVersion(text);
    EXPECT_EQ(text, "0.9.8");
    system.getIntrusionSensor(text);
    // None is an answer of its own here and replaces the text left by the call before.
    EXPECT_EQ(text, "Not Present");
    EXPECT_EQ(system.getUuid(), "");
}

TEST(ServerResourcesTest, PowerSuppliesGetLabelsAndPaths) {
    const char* const METHODS = R"(
power_supplies=method(answer([
    Object(power_capacity_watts=800, state='Enabled', oem_state='Ok', serial_number='S', firmware_version='1',
           spare_part_number='P', bay_number=2, hotplug_capable=True, power_supply_type='AC'),
    Object(power_capacity_watts='500', state='Absent', oem_state='ACPowerLost', serial_number=None,
           firmware_version=None, spare_part_number=None, bay_number=None, hotplug_capable=None,
           power_supply_type='DC')])),
get_power_regulator_mode=method(answer('Dynamic')),
get_limit_in_watts=method(answer(450)),
get_power_pic_type=method(answer(3)),
system_maintenance_switches=method(answer({'A': True})))";
    // The same bay, 2, gets another path depending on the model, which is asked of the parent and
    // not of the power object.
    const std::pair<const char*, const char*> models[] = {{"R5 Vobran", "ps-2"}, {"R5", "ps-1/2"}};
    for (const auto& [model, path] : models) {
        PowerSystemManager power(parentOf("power", METHODS, std::string("answer('") + model + "')"));
        powercooling::PowerSupplies supplies(3);
        EXPECT_EQ(power.getPowerSupplies(supplies).getEventCount(), 0u);
        ASSERT_EQ(supplies.size(), 2u);
        // The label and the display name are the same text, 1-P/S 2, put together without a space.
        EXPECT_EQ(supplies[0].label + supplies[0].displayName, "1-P/S 21-P/S 2");
        EXPECT_EQ(supplies[0].hardwarePath, path);
        // The status is taken from oem_state and not from state, with Ok rewritten as OK. The
        // capacity may be a number, as here, or a text, as in the second supply.
        EXPECT_EQ(supplies[0].status + supplies[0].capacity, "OK800");
        EXPECT_TRUE(supplies[0].present && supplies[0].isPowerSupplyAC &&
                    supplies[0].redundancySupported.valid());
        // Without a bay number there is no label, so the text ends with the capacity.
        EXPECT_EQ(supplies[1].status + supplies[1].capacity + supplies[1].label, "Input Voltage Lost500");
        // Absent clears present, and a type other than AC clears the other flag.
        EXPECT_FALSE(supplies[1].present || supplies[1].isPowerSupplyAC);
    }
    // These operations work without a model too: the parent answers None for it.
    PowerSystemManager power(parentOf("power", METHODS));
    std::string mode;
    UINT32 watts = 0;
    std::map<std::string, std::string> switches;
    EXPECT_TRUE(power.getPowerRegulatorMode(mode) && power.getPowerCap(watts));
    EXPECT_TRUE(power.getSystemMaintenanceSwitches(switches));
    // Numbers and truth values arrive as Python writes them, 3 and True.
    EXPECT_EQ(mode + power.getPowerPicType() + switches["A"], "Dynamic3True");
    EXPECT_EQ(watts, 450u);
}

TEST(ServerResourcesTest, MemoryModulesWithTheirSPD) {
    Memory memory(parentOf("memory", R"(
get_memory_dimm_list=method(answer([
    Object(size=16, socket=1, slot=1, channel=3, memory_controller=0, spd_bytes=[0, 300, 'x', -1]),
    Object(size=0, socket=1, slot=2, channel=3, memory_controller=0, spd_bytes=(1, 2))])),
get_amp_mode_supported=method(answer(Object(advanced_ecc='TRUE', lock_step=1))))"));
    spdBytesCollection bytes;
    EXPECT_EQ(memory.getSpdBytesList(bytes).getEventCount(), 0u);
    ASSERT_EQ(bytes.size(), 2u);
    // Values are cut to one byte, so 300 becomes 300 - 256 = 0x2C and -1 becomes 0xFF. The text
    // 'x' is passed over and leaves no gap.
    EXPECT_EQ(bytes[0].spdBytes, (std::vector<UINT8>{0, 0x2C, 0xFF}));
    // These bytes come as a tuple, which isn't read as a list; the module still has its entry.
    EXPECT_TRUE(bytes[1].spdBytes.empty());
    std::vector<DIMM> modules;
    EXPECT_EQ(memory.getDimmSpdVector(modules).getEventCount(), 0u);
    // A module of size 0 is an empty slot. It is left out here, although getSpdBytesList lists it.
    ASSERT_EQ(modules.size(), 1u);
    // Slots are counted from 1 and this index from 0, while the channel is taken over unchanged.
    EXPECT_EQ(modules[0].getDimmIndex(), 0u);
    EXPECT_EQ(modules[0].getChannelIndex(), 3u);
    // The text 'TRUE' counts as support. The number 1 for lock_step doesn't, nor does an attribute
    // that the object lacks, as for the third mode.
    EXPECT_TRUE(memory.isAdvancedEccSupported());
    EXPECT_FALSE(memory.isLockStepSupported() || memory.isRaidXorSupported());
}

TEST(ServerResourcesTest, LogEntriesAreReadUntilOneIsIncomplete) {
    LogTavo_Manager log(parentOf("log", R"(
get_omber_entries=method(answer([
    Object(severity='Caution', message='hot', creation_date='2020-07-04T13:05:09Z',
           updated_date='2020-07-04T13:05:09.1Z', log_class=37, code=5, count=2,
           categories=['Hardware', None, 'Power'], entry_type='t', event_number=9, id='1',
           recommended_action='none', repaired=True, severityLevel=None),
    Object(severity='OK', message='', creation_date='')])))"));
    // Has to exist before the call whose lines it is to catch.
    DebugLogRecorder lines(dbg::Debugger::getInfoDebugStreamer());
    Tavo::Events events(2);
    // The second entry lacks most attributes. That gives a failure event, but the first entry,
    // read before it, is kept.
    EXPECT_TRUE(log.getOMBERLog_RIS(events).hasFailureEvents());
    // Each date is logged when it is converted, so there are three pairs of lines: two for the
    // first entry and one for the second, which breaks off after its creation date.
    EXPECT_EQ(lines.take(),
              "In OMBER Log RIS\n"
              "statusCode = boost::python::extract<int>(omberLogMethodReturn[0].attr(status_code))0\n"
              "DateTime :2020-07-04T13:05:09Z\nOMBER Time Formatted07/04/2020 13:05:09\n"
              "DateTime :2020-07-04T13:05:09.1Z\nOMBER Time Formatted\n"
              "DateTime :\nOMBER Time Formatted\n");
    ASSERT_EQ(events.size(), 1u);
    // A time with a fraction of a second can't be converted and gives an empty text, so the sum is
    // the first date alone.
    EXPECT_EQ(events[0].initialUpdate + events[0].lastUpdate, "07/04/2020 13:05:09");
    // Put together from the name of class 37, the number 37 itself and 1 for repaired.
    EXPECT_EQ(events[0].className + events[0].eventClass + events[0].repaired, "QRV371");
    // The None between the categories is skipped, without a second comma.
    EXPECT_EQ(events[0].categories, "Hardware, Power");
    EXPECT_EQ(log.getOmberClassStr(16), "Unknown");
}

TEST(ServerResourcesTest, NetworkOfTheManagementProcessorAndOfTheServer) {
    const char* const METHODS = R"(
get_active_nic=method(answer(Nic(mac_address=MAC, hostname=None, ipv6=Object(get_address=method(answer(MAC)))))),
get_firmware_by_slot_number=method(answer('20.1')),
get_firmware_by_mac_address=method(answer(None)),
get_rde_network_adapter_list=method(answer([
    Object(name='N', model='M', firmware=None, service_label='', part_location='', manufacturer='', sku='',
           part_number='', serial_number='', network_ports=[Object(id='1', name=None, mac_addresses=['a', 5, 'b'],
               active_link_technology='', physical_port_number=1, current_speed_mbps=1000, link_status='Up',
               max_mtu=1500, capable_link_speeds_mbps=[1000, None], supported_network_technology=None)],
           pci_device_info=None)]))))";
    // Both texts are pasted in as Python, hence the inner quotes: the first is a string, the
    // second the value None.
    for (const std::string address : {"'fe80::1'", "None"}) {
        // A Nic gives itself for any index, so its attributes are found whether or not the answer
        // is indexed once more. MAC is a variable of this code, which the methods' text uses
        // twice.
        const std::string code = R"(
class Nic(Object):
    def __getitem__(self, index):
        return self
MAC = )" + address + "\nlibrary = Object(network=Object(" +
                                 METHODS + ")";
        NetworkTavo_Manager network(pythonObject(code.c_str()));
        // The old texts show that None empties a value here and doesn't keep it. The host name is
        // None in both rounds.
        std::string mac = "old", ipv6 = "old", name = "old", version;
        EXPECT_EQ(network.getMAC_Address(mac).getEventCount(), 0u);
        EXPECT_EQ(network.getIPv6_Address(ipv6).getEventCount(), 0u);
        EXPECT_EQ(network.getDNS_Name(name).getEventCount(), 0u);
        EXPECT_EQ(mac + "|" + ipv6 + "|" + name, address == "None" ? "||" : "fe80::1|fe80::1|");
        EXPECT_TRUE(network.getSlotNumberFirmwareVersion(1, version));
        EXPECT_FALSE(network.getPortFirmwareVersion("a", version));
        // The failed query by address left the version of the slot in place.
        EXPECT_EQ(version, "20.1");
        NetworkAdapterList adapters(2);
        EXPECT_EQ(network.getNetworkAdapterList(adapters).getEventCount(), 0u);
        ASSERT_EQ(adapters.size(), 1u);
        ASSERT_EQ(adapters[0].network_ports.size(), 1u);
        const NetworkAdapterPort& port = adapters[0].network_ports[0];
        // The 5 is no text and is skipped, just as the None is among the speeds below.
        EXPECT_EQ(port.mac_addresses, (std::vector<std::string>{"a", "b"}));
        EXPECT_EQ(port.capable_link_speeds_mbps, std::vector<int>{1000});
        // A text is expected here, so the number 1 is dropped and not converted.
        EXPECT_EQ(port.physical_port_number, "");
    }
}

TEST(ServerResourcesTest, SelfTestsThatFailedAreNamed) {
    Tavo_Manager tavo(parentOf("tavo", R"(
verify_self_test_result=method(answer(None)),
get_failed_self_test=method(answer([{'SelfTestName': 'EEPROM', 'Status': 'Warning'}, {'SelfTestName': 'NVRAM'}])),
get_tavo_version=method(answer(None)))"));
    // Starts as true, so that the check below shows it was really set to false by a result of
    // None.
    bool passed = true;
    std::vector<std::string> failures;
    // The return value tells whether the results could be read, not whether the tests passed.
    EXPECT_TRUE(tavo.getTavoSelfTestResults(passed, failures)) << "The second test has no status";
    EXPECT_FALSE(passed);
    EXPECT_EQ(failures, std::vector<std::string>{"Tavo Self-Test EEPROM failed with Status: Warning"});
    std::string version = "kept";
    EXPECT_FALSE(tavo.getTavoFirmwareVersion(version));
    // Without a version the caller's text stays as it was.
    EXPECT_EQ(version, "kept");
}

TEST(ServerResourcesTest, OneSettingOfTheFirmware) {
    std::string port = "kept";
    // The value is there, but the answer has the code 4. A refusal makes no event, and the value
    // isn't used.
    ROM_Manager refused(
        parentOf("rom", "get_all_bios_settings=method(answer({'VirtualSerialPort': 'COM1'}, 4))"));
    EXPECT_EQ(refused.getAllBIOS_Settings(port).getEventCount(), 0u);
    EXPECT_EQ(port, "kept");
    // The settings come in a class derived from dict, so a check for exactly dict would miss them.
    // The other setting is a number, which must not get in the way.
    ROM_Manager rom(parentOf("rom",
                             "get_all_bios_settings=method(answer(type('Settings', (dict,), {})(A=1, "
                             "VirtualSerialPort='COM1')))"));
    EXPECT_EQ(rom.getAllBIOS_Settings(port).getEventCount(), 0u);
    EXPECT_EQ(port, "COM1");
}

}  // namespace
