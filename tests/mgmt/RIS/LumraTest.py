"""The simulated management library by itself: LumraTest.py BUILD_DIRECTORY"""
import os
import subprocess
import sys
import tempfile
import unittest
import xml.etree.ElementTree as xml
from pathlib import Path

BUILD = Path(sys.argv.pop())
sys.path.insert(0, str(BUILD / "management_processor"))

import lumra
from lumra.resource import Resource

ARGUMENTS = {
    "set_lumra_logfile": "lumra.log",
    "set_tavorest_logfile": "rest.log",
    "set_limit_in_watts": 300,
    "set_power_regulator_mode": "Max",
    "set_indicator_led": "Lit",
    "set_health_led": "Normal",
    "set_read_spd_bytes_enabled": True,
    "do_volume_creation": "storage-2",
    "delete_all_volumes_for_controller_id": "storage-2",
    "do_write_omber_maintenance_note": "Fan 2 replaced",
    "get_firmware_by_slot_number": 1,
}


def find_methods(resource):
    for name, value in vars(resource).items():
        if isinstance(value, Resource):
            yield from find_methods(value)
        elif callable(value):
            yield name, value


def ask_quilbo(request, folder):
    logins = xml.parse(BUILD / "run/test_components/cpu_ManagementProcessor.xml").getroot()
    login = logins.find("login[@mode='read']").attrib
    script = xml.Element("QAVEX", VERSION="2.0")
    account = xml.SubElement(script, "LOGIN", USER_LOGIN=login["user"], PASSWORD=login["password"])
    xml.SubElement(xml.SubElement(account, "SERVER_INFO", MODE="read"), request)
    xml.ElementTree(script).write(folder / "script")
    quilbo = BUILD / "management_processor/quilbo"
    subprocess.run([quilbo, "-f", folder / "script", "-l", folder / "reply"], check=True)
    return (folder / "reply").read_text()


class LumraTest(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.folder = Path(folder.name)
        os.environ["SIMULATED_MANAGEMENT_PROCESSOR"] = folder.name
        self.session = lumra.RisManager(None, None, None, True)

    def test_every_method_answers_with_status_and_payload(self):
        before = os.listdir()
        for name, method in find_methods(self.session):
            with self.subTest(name):
                address = ["02:00:00:00:01:01"] if name.endswith("_by_mac_address") else []
                status, payload = method(*([ARGUMENTS[name]] if name in ARGUMENTS else address))
                self.assertEqual((status.status_code, status.message), (0, "Success"))
                if name.startswith("get_"):
                    self.assertIsNotNone(payload)
        self.assertEqual(os.listdir(), before, "The working directory is the component's")

    def test_quilbo_shows_a_power_cap_once_it_is_committed(self):
        self.session.system.power.set_limit_in_watts(234)
        self.assertIn("OFF", ask_quilbo("GET_POWER_CAP", self.folder))
        self.session.commit_all_data()
        self.assertIn("234", ask_quilbo("GET_POWER_CAP", self.folder))

    def test_words_and_numbers_of_the_state_mean_what_they_mean_to_quilbo(self):
        (self.folder / "fans").write_text("Fan 1|CPU|Ok|24\n")
        (self.folder / "powerSupplies").write_text("Power Supply 1|YES|Good, In Use|800|PSU1|P-1|1.0\n")
        (self.folder / "eventLog").write_text("Caution|Power|01/15/2026 08:30|01/15/2026 08:30|1|Lost|0B|A1\n")
        [fan] = self.session.system.temperature_fan_metrics()[-1]
        [supply] = self.session.system.power.power_supplies()[-1]
        [event] = self.session.tavo.log.get_omber_entries()[-1]
        self.assertEqual((fan.health, supply.state), ("OK", "Enabled"))
        self.assertEqual((event.log_class, event.code), (0x0B, 0xA1))


if __name__ == "__main__":
    unittest.main()
