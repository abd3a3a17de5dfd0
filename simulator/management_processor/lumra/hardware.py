"""What is built into the server, beside its storage: it agrees with the simulated firmware tables."""
from .resource import Record, table

MODEL = "Velk10 R3"

USB_PORTS = table(
    "name location speed_capability",
    ("USB Port 1", "Front", "USB 3.0"),
    ("USB Port 2", "Rear", "USB 3.0"),
    ("USB Port 3", "Internal", "USB 2.0"),
)

AMP_MODES = Record(
    advanced_ecc=True, lock_step=False, intrasocket_mirroring=True, raidxor=False, online_spare_rank=True
)

DIMMS = table(
    "size socket slot channel memory_controller",
    (16384, 1, 1, 1, 0),
    (0, 1, 2, 1, 0),
)
SPD_BYTES = [0x23, 0x12, 0x0C, 0x01] + [0] * 508  # 512 bytes, DDR4, registered

BIOS_SETTINGS = {"BootMode": "UEFI", "SecureBoot": "Disabled", "VirtualSerialPort": "COM1"}
MAINTENANCE_SWITCHES = {f"S{number}": "Off" for number in range(1, 13)}

_INVENTORY = "name device_type location manufacturer serial_number part_number product_part_number product_version"
DEVICES = table(
    _INVENTORY + " firmware_version",
    ("System Board", "System Board", "Embedded", "Tarnex", "BRD0001", "BRD-1", None, "A", None),
    ("16Gb Host Bus Adapter", "Fibre Channel", "PCI-E Slot 6", "Tarnex", "FC0001", "FC-1", "FC-1P", "B", "1.4"),
    ("NVMe Port Adapter", "Riser", "PCI-E Slot 7", "Tarnex", "PA0001", "PA-1", "PA-1P", "A", "2.0"),
    ("PCIe re-timer", "Retimer", "Embedded", "Tarnex", "RT0001", "RT-1", "RT-1P", "A", "2.1"),
    ("Management card", "Controller", "Embedded", "Tarnex", "MC0001", "MC-1", "K48213-Q07", "C", "0.9"),
    status_health="OK",
)
EXPANDERS = table(
    "name location",
    ("Zorvik 12G SAS Expander Card", "PCI-E Slot 5"),
    ("NVMe Port Adapter", "PCI-E Slot 7"),
)
BACKPLANES = table(
    _INVENTORY,
    ("NVMe Backplane 1", "Backplane", "Slot=7:Port=1I:Box=1", "Tarnex", "BP0001", "BP-1", "BP-1P", "A"),
    ("NVMe Backplane 2", "Backplane", "Port=2I:Box=2", "Tarnex", "BP0002", "BP-1", "BP-1P", "A"),
    firmware_version="1.20",
    status_state="Enabled",
    status_health="OK",
)

NETWORK_ADAPTERS = table(
    "name model firmware serial_number part_number sku",
    ("Ethernet 1Gb 2-port", "NIC-2", "1.3310", "NIC0001", "NIC-1", "NIC-1S"),
    manufacturer="Tarnex",
    service_label="PCI-E Slot 1",
    part_location="Slot 1",
    network_ports=table(
        "id name physical_port_number mac_addresses link_status current_speed_mbps",
        ("1", "Port 1", "1", ["02:00:00:00:01:01"], "Up", 1000),
        ("2", "Port 2", "2", ["02:00:00:00:01:02"], "Down", 0),
        active_link_technology="Ethernet",
        max_mtu=9000,
        capable_link_speeds_mbps=[100, 1000],
        supported_network_technology=["Ethernet"],
    ),
    pci_device_info=Record(
        bay_number=0,
        bus_number=0x5E,
        class_code=2,
        device_id=0x1521,
        device_instance=1,
        device_location="PCI-E Slot 1",
        device_number=0,
        device_sub_instance=1,
        device_type="Ethernet",
        enclosure_number=0,
        function_number=0,
        id="1",
        location_string="PCI-E Slot 1",
        name="Ethernet 1Gb 2-port",
        segment_number=0,
        structured_name="NIC.Slot.1.1",
        sub_class_code=0,
        subsystem_device_id=1,
        subsystem_vendor_id=0x8086,
        uefi_device_path="PciRoot(0x0)",
        vendor_id=0x8086,
    ),
)
