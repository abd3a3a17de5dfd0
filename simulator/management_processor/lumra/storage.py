"""Storage controllers with their volumes, drives and ports; batteries."""
from .resource import Record, Refusal, Resource, table

# The same controllers for all lists: which one a list shows is the difference.
CONTROLLERS = table(
    "id model manufacturer serial_number part_number durable_name total_cache_size persistent_cache_size bus_number",
    ("storage-2", "Ferrox 8-port", "Microchip", "FX0001", "FX-1", "5000000000000001", 4096, 2048, 0x3B),
    ("storage-3", "MegaRAID 8-port", "Broadcom", "MR0001", "MR-1", "5000000000000002", 8192, 0, 0x86),
    ("storage-4", "Boot 2-port", "Marvell", "BC0001", "BC-1", "5000000000000003", None, None, 0xAF),
    firmware_version="5.61",
    health="OK",
    state="Enabled",
    cache_state="Enabled",
    cache_health="OK",
    max_lanes=8,
    lanes_in_use=8,
    max_pcie_type="Gen3",
    pcie_type="Gen3",
)
for slot, controller in enumerate(CONTROLLERS, 2):
    controller.location_ordinal_value = slot
    controller.product_part_number = controller.part_number + "P"
FERROX, MEGARAID, BOOT = CONTROLLERS

DRIVES = table(
    "controller name model serial_number media_type spindle_speed protocol predicated_media_life_left_percent",
    (FERROX, "Drive 1", "HD-1200", "DRIVE001", "HDD", 7200, "SAS", None),
    (FERROX, "Drive 2", "HD-1200", "DRIVE002", "HDD", 7200, "SAS", None),
    (MEGARAID, "Drive 1", "SS-960", "DRIVE003", "SSD", None, "SATA", 97),
    (BOOT, "Drive 1", "NV-480", "DRIVE004", "SSD", None, "NVMe", 100),
    health="OK",
    state="Enabled",
    block_size_bytes=512,
    capacity_bytes=1200243695616,
    negotiated_speed_gbs=12,
    revision="FW1",
    service_label="Port=1I:Box=1:Bay=1",
    failure_predicted=False,
    encryption_ability="None",
    encryption_status="Unencrypted",
    status_indicator="OK",
    indicator_led="Off",
)

PORTS = table(
    "controller name port_id location_ordinal_value",
    (FERROX, "Port 1I", "1I", 1),
    (FERROX, "Port 2I", "2I", 2),
    (MEGARAID, "Port 1I", "1I", 1),
    health="OK",
    health_rollup="OK",
    state="Enabled",
    port_type="BidirectionalPort",
    port_protocol="SAS",
    location_type="Connector",
    service_label="Internal",
    width=4,
    active_width=4,
    max_speed_gbs=22.5,
    current_speed_gbs=12.0,
)

BATTERIES = table(
    "product_name serial_number spare_part_number model firmware_version max_cap_watts charge_level_percent",
    ("Storage Battery", "BAT0001", "BAT-1S", "BAT-1", "0.70", 96, 100),
    health="OK",
    state="Enabled",
    remaining_charge_time=0,
)


def get_inventory():
    """The controllers as devices of the server."""
    return [
        Record(
            name=controller.model,
            device_type="Storage Controller",
            location=f"PCI-E Slot {controller.location_ordinal_value}",
            manufacturer=controller.manufacturer,
            firmware_version=controller.firmware_version,
            part_number=controller.part_number,
            product_part_number=controller.product_part_number,
            product_version="A",
            serial_number=controller.serial_number,
            status_health=controller.health,
        )
        for controller in CONTROLLERS
    ]


def _of(controller, things):
    return [thing for thing in things if thing.controller is controller]


def storage(state):
    # The state counts a controller's volumes; all look the same.
    def count(controller):
        return state.get_number("volumes." + controller.id)

    def list_volumes(controller):
        return table(
            "id name",
            *((str(number), f"Volume {number}") for number in range(1, count(controller) + 1)),
            state="Enabled",
            health="OK",
            block_size_bytes=512,
            capacity_bytes=1200209747968,
            raid_type="RAID1",
            strip_size_bytes=262144,
            write_cache_state="Protected",
        )

    def list_controller(controller):
        """With its parts in objects and lists of their own."""
        pci = Record(
            bus_number=controller.bus_number,
            device_number=0,
            function_number=0,
            vendor_id=0xE7B1,
            device_id=1,
            sub_vendor_id=0xE7B1,
            subsystem_id=2,
            class_code=1,
            sub_class_code=4,
            device_location=f"PCI-E Slot {controller.location_ordinal_value}",
        )
        return [
            Record(
                id=controller.id,
                health_rollup=controller.health,
                health=controller.health,
                state=controller.state,
                controller_info=controller,
                pci_resource=pci,
                logical_volumes=list_volumes(controller),
                physical_drives=_of(controller, DRIVES),
                ports=_of(controller, PORTS),
            )
        ]

    def list_boot_controller():
        """With everything but its volume and drives on the controller itself."""
        volume = list_volumes(BOOT)[0]
        return [Record(**vars(BOOT), logical_volume=volume, physical_drives=_of(BOOT, DRIVES))]

    def find(controller_id):
        for controller in (FERROX, MEGARAID):
            if controller.id == controller_id:
                return controller
        raise Refusal(4, f'No controller "{controller_id}" can change its volumes.')

    def create_volume(controller_id):
        controller = find(controller_id)
        number = count(controller) + 1
        state.set("volumes." + controller.id, number)
        return f"Volume {number} was created."

    def delete_volumes(controller_id):
        controller = find(controller_id)
        if count(controller) == 0:
            raise Refusal(40, "There are no volumes.")
        state.set("volumes." + controller.id, 0)

    return Resource(
        state,
        get_battery_list=BATTERIES,
        do_volume_creation=create_volume,
        delete_all_volumes_for_controller_id=delete_volumes,
        get_boot_controller_list=list_boot_controller,
        get_rde_ferrox_controller_list=lambda: list_controller(FERROX),
        get_rde_megaraid_controller_list=lambda: list_controller(MEGARAID),
        get_rde_boot_controller_list=lambda: list_controller(BOOT),
    )
