"""The system object with what hangs below it, and the ROM object."""
from . import hardware, storage
from .resource import Record, Resource, choose, table


def _summarize(healths):
    return "OK" if all(health == "OK" for health in healths) else "Critical"


def _list_temperatures(state):
    return [
        Record(
            sensor_number=number,
            name=name,
            reading=int(reading),
            units="Celsius",
            lower_threshold_critical=None,
            upper_threshold_critical=int(limit),
            context=context,
            state="Enabled",
        )
        for number, (name, context, reading, limit) in enumerate(state.get_list("temperatures"), 1)
    ]


def _list_fans(state):
    return [
        Record(
            name=label,
            reading=int(speed),
            units="Percent",
            lower_threshold_critical=None,
            upper_threshold_critical=None,
            state="Absent" if status == "Not Installed" else "Enabled",
            health="OK" if status.upper() == "OK" else status,
        )
        for label, zone, status, speed in state.get_list("fans")
    ]


def _list_power_supplies(state):
    return [
        Record(
            bay_number=bay,
            state="Enabled" if present.upper() == "YES" else "Absent",
            oem_state="Ok" if status.startswith("Good") else status,
            power_capacity_watts=int(watts),
            serial_number=serial_number,
            firmware_version=version,
            spare_part_number=spare_part,
            hotplug_capable=True,
            power_supply_type="AC",
        )
        for bay, (label, present, status, watts, serial_number, spare_part, version) in enumerate(
            state.get_list("powerSupplies"), 1
        )
    ]


def _get_health(state):
    return Record(
        bios_or_hardware_health="OK",
        fans=_summarize(fan.health for fan in _list_fans(state)),
        memory="OK",
        network="OK",
        power_supplies=_summarize(supply.oem_state.upper() for supply in _list_power_supplies(state)),
        processors="OK",
        vantis_battery="OK",
        storage="OK",
        temperatures="OK",
    )


def _list_firmware(state):
    """Unlike other entries, these have a method for each value."""
    rows = (
        ("System ROM", "U30 v2.10", "System Board", "1"),
        ("Tavo", state.get("firmwareVersion"), "System Board", "2"),
        ("Power Management Controller", state.get("powerPicVersion"), "System Board", "3"),
    )
    return [
        Resource(state, get_name=name, get_version_string=version, get_device_context=context, get_device_class=kind)
        for name, version, context, kind in rows
    ]


def _power(state):
    regulators = ("OSControl", "Min", "Dynamic", "Max")
    return Resource(
        state,
        get_limit_in_watts=lambda: state.get_number("powerCap"),
        set_limit_in_watts=lambda watts: state.change("powerCap", choose(watts, range(100000))),
        get_power_regulator_mode=lambda: state.get("regulator"),
        set_power_regulator_mode=lambda mode: state.change("regulator", choose(mode, regulators)),
        pic_firmware_revision=lambda: state.get("powerPicVersion"),
        get_power_pic_type=lambda: state.get_number("powerPicType"),
        power_supplies=lambda: _list_power_supplies(state),
        system_maintenance_switches=hardware.MAINTENANCE_SWITCHES,
    )


def _led(state):
    return Resource(
        state,
        get_indicator_led=lambda: state.get("indicatorLed"),
        set_indicator_led=lambda light: state.change("indicatorLed", choose(light, ("Off", "Lit", "Blinking"))),
    )


def _diagnostics(state):
    lights = ("Normal", "Caution", "Critical")
    return Resource(
        state,
        get_health_led_status=lambda: Record(setting=state.get("healthLed")),
        set_health_led=lambda light: state.change("healthLed", choose(light, lights)),
    )


def _reads_spd_bytes(state):
    return bool(state.get_number("readSpdBytes"))


def _memory(state):
    def list_dimms():
        readable = hardware.SPD_BYTES if _reads_spd_bytes(state) else []
        return [Record(**vars(dimm), spd_bytes=readable if dimm.size else []) for dimm in hardware.DIMMS]

    return Resource(
        state,
        get_amp_mode_supported=hardware.AMP_MODES,
        get_amp_mode_active="AdvancedECC",
        get_memory_dimm_list=list_dimms,
    )


def system(state):
    resource = Resource(
        state,
        get_server_name=lambda: state.get("serverName"),
        get_model=hardware.MODEL,
        get_uuid="11111111-1111-1111-1111-111111111111",
        get_power_supply_redundancy_mode="Redundant",
        get_intrusion_sensor="Normal",
        get_innovation_engine_version="0.2.3.0",
        get_read_spd_bytes_enabled=lambda: _reads_spd_bytes(state),
        set_read_spd_bytes_enabled=lambda enabled: state.change("readSpdBytes", int(enabled)),
        component_metrics=lambda: _list_temperatures(state),
        temperature_fan_metrics=lambda: _list_fans(state),
        get_fans_rotor_type=lambda: table(
            "fan_number", *((number,) for number, _ in enumerate(_list_fans(state), 1)), rotor_type="Dual"
        ),
        get_firmware_list=lambda: _list_firmware(state),
        get_health_status=lambda: _get_health(state),
        get_usb_ports_collection=hardware.USB_PORTS,
        get_server_device_collection=lambda: hardware.DEVICES + storage.get_inventory(),
        get_expander_device=hardware.EXPANDERS,
        get_backplane_devices=hardware.BACKPLANES,
    )
    resource.power = _power(state)
    resource.led = _led(state)
    resource.diagnostics = _diagnostics(state)
    resource.memory = _memory(state)
    resource.storage = storage.storage(state)
    return resource


def rom(state):
    return Resource(state, get_all_bios_settings=hardware.BIOS_SETTINGS)
