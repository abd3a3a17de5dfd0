"""The management processor's own object, with its logs and the server's network."""
import time

from .hardware import NETWORK_ADAPTERS
from .resource import Record, Refusal, Resource

MONTHS = "Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec".split()

# By the bit that "selfTestErrors" has for each.
SELF_TESTS = {0: "Cryptographic Hardware", 1: "Memory", 4: "UART", 7: "NVRAM Interface", 11: "NIC", 15: "EEPROM"}


def _get_version(state):
    date = state.get("firmwareDate")
    return f"{state.get('firmwareVersion')} {MONTHS[int(date[4:6]) - 1]} {date[6:]} {date[:4]}"


def _list_failed_tests(state):
    errors = state.get_number("selfTestErrors")
    return [
        {"SelfTestName": SELF_TESTS.get(bit, f"Part {bit}"), "Status": "Degraded"}
        for bit in range(32)
        if errors >> bit & 1
    ]


def _log(state):
    def convert(date):
        """From "01/15/2026 08:30"."""
        return f"{date[6:10]}-{date[:2]}-{date[3:5]}T{date[11:]}:00Z"

    def list_events():
        return [
            Record(
                id=str(number),
                event_number=number,
                severity=severity,
                severityLevel=severity,
                message=message,
                creation_date=convert(created),
                updated_date=convert(updated),
                log_class=int(log_class, 16),
                code=int(code, 16),
                count=int(count),
                categories=[category],
                entry_type="Event",
                recommended_action=None,
                repaired=False,
            )
            for number, (severity, category, created, updated, count, message, log_class, code) in enumerate(
                state.get_list("eventLog"), 1
            )
        ]

    def write_note(note):
        now = time.strftime("%m/%d/%Y %H:%M", time.gmtime())
        text = " ".join(note.replace("|", "/").splitlines())
        event = f"Informational|Maintenance|{now}|{now}|1|{text}|0x21|0x02\n"
        state.set("eventLog", state.get("eventLog") + event)

    return Resource(
        state,
        get_omber_entries=list_events,
        do_omber_clear_log=lambda: state.set("eventLog", ""),
        do_zyl_clear_log=lambda: state.set("tavoLog", ""),
        do_write_omber_maintenance_note=write_note,
    )


class _ActiveInterface(list):
    """The list of its addresses; the name and the IPv6 address belong to the whole."""


def _network(state):
    interface = _ActiveInterface([Record(mac_address=state.get("macAddress"))])
    interface.hostname = state.get("dnsName")
    interface.ipv6 = Resource(state, get_address="fe80::ff:fe00:1")

    def of_port(attribute):
        def get(address):
            for adapter in NETWORK_ADAPTERS:
                if any(address.upper() in port.mac_addresses for port in adapter.network_ports):
                    return getattr(adapter, attribute)
            raise Refusal(4, f"No port has the address {address}.")

        return get

    def get_firmware_in_slot(slot):
        for adapter in NETWORK_ADAPTERS:
            if adapter.service_label == f"PCI-E Slot {slot}":
                return adapter.firmware
        raise Refusal(4, f"No network adapter is in slot {slot}.")

    return Resource(
        state,
        get_active_nic=interface,
        get_rde_network_adapter_list=NETWORK_ADAPTERS,
        get_firmware_by_mac_address=of_port("firmware"),
        get_serial_number_by_mac_address=of_port("serial_number"),
        get_part_number_by_mac_address=of_port("part_number"),
        get_product_name_by_mac_address=of_port("name"),
        get_firmware_by_slot_number=get_firmware_in_slot,
    )


def tavo(state):
    resource = Resource(
        state,
        get_tavo_version=lambda: _get_version(state),
        verify_self_test_result=lambda: not _list_failed_tests(state),
        get_failed_self_test=lambda: _list_failed_tests(state),
    )
    resource.log = _log(state)
    resource.network = _network(state)
    return resource
