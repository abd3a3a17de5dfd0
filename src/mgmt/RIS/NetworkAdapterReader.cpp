#include <boost/python.hpp>

#include "mgmt/RIS/NetworkTavo_Manager.h"
#include "mgmt/RIS/RecordReader.h"

namespace python = boost::python;

namespace {

/// Elements of another kind are left out.
template <auto field>
void listInto(const python::object& value, NetworkAdapterPort& port) {
    auto& elements = port.*field;
    readIfList(value, [&](const python::object& element) {
        const auto read =
            extractPython<typename std::remove_reference_t<decltype(elements)>::value_type>(element);
        if (read.valid()) elements.push_back(read);
    });
}

constexpr Attribute<NetworkAdapterPort> PORT_ATTRIBUTES[] = {
    {"id", into<&NetworkAdapterPort::id>},
    {"name", into<&NetworkAdapterPort::name>},
    {"mac_addresses", listInto<&NetworkAdapterPort::mac_addresses>},
    {"active_link_technology", into<&NetworkAdapterPort::active_link_technology>},
    {"physical_port_number", into<&NetworkAdapterPort::physical_port_number>},
    {"current_speed_mbps", into<&NetworkAdapterPort::current_speed_mbps>},
    {"link_status", into<&NetworkAdapterPort::link_status>},
    {"max_mtu", into<&NetworkAdapterPort::max_mtu>},
    {"capable_link_speeds_mbps", listInto<&NetworkAdapterPort::capable_link_speeds_mbps>},
    {"supported_network_technology", listInto<&NetworkAdapterPort::supported_network_technology>},
};

constexpr Attribute<PciDeviceInfo> PCI_ATTRIBUTES[] = {
    {"bay_number", into<&PciDeviceInfo::bay_number>},
    {"bus_number", into<&PciDeviceInfo::bus_number>},
    {"class_code", into<&PciDeviceInfo::class_code>},
    {"device_id", into<&PciDeviceInfo::device_id>},
    {"device_instance", into<&PciDeviceInfo::device_instance>},
    {"device_location", into<&PciDeviceInfo::device_location>},
    {"device_number", into<&PciDeviceInfo::device_number>},
    {"device_sub_instance", into<&PciDeviceInfo::device_sub_instance>},
    {"device_type", into<&PciDeviceInfo::device_type>},
    {"enclosure_number", into<&PciDeviceInfo::enclosure_number>},
    {"function_number", into<&PciDeviceInfo::function_number>},
    {"id", into<&PciDeviceInfo::id>},
    {"location_string", into<&PciDeviceInfo::location_string>},
    {"name", into<&PciDeviceInfo::name>},
    {"segment_number", into<&PciDeviceInfo::segment_number>},
    {"structured_name", into<&PciDeviceInfo::structured_name>},
    {"sub_class_code", into<&PciDeviceInfo::sub_class_code>},
    {"subsystem_device_id", into<&PciDeviceInfo::subsystem_device_id>},
    {"subsystem_vendor_id", into<&PciDeviceInfo::subsystem_vendor_id>},
    {"uefi_device_path", into<&PciDeviceInfo::uefi_device_path>},
    {"vendor_id", into<&PciDeviceInfo::vendor_id>},
};

void readPorts(const python::object& value, NetworkAdapter& adapter) {
    appendRecords(value, PORT_ATTRIBUTES, adapter.network_ports);
}

void readPCI_Device(const python::object& value, NetworkAdapter& adapter) {
    if (!value.is_none()) readAttributes(value, PCI_ATTRIBUTES, adapter.pci_device_info);
}

constexpr Attribute<NetworkAdapter> ADAPTER_ATTRIBUTES[] = {
    {"name", into<&NetworkAdapter::name>},
    {"model", into<&NetworkAdapter::model>},
    {"firmware", into<&NetworkAdapter::firmware>},
    {"service_label", into<&NetworkAdapter::service_label>},
    {"part_location", into<&NetworkAdapter::part_location>},
    {"manufacturer", into<&NetworkAdapter::manufacturer>},
    {"sku", into<&NetworkAdapter::sku>},
    {"part_number", into<&NetworkAdapter::part_number>},
    {"serial_number", into<&NetworkAdapter::serial_number>},
    {"network_ports", readPorts},
    {"pci_device_info", readPCI_Device},
};

}  // namespace

EventStatus NetworkTavo_Manager::getNetworkAdapterList(NetworkAdapterList& adapters) {
    adapters.clear();
    return call(
        {.signature = "virtual EventStatus NetworkTavo_Manager::getNetworkAdapterList(NetworkAdapterList&)",
         .method = "get_rde_network_adapter_list",
         .statusLine = "%s statusCode = ",
         .successLine = "%s RIS call successful for get_rde_network_adapter_list ",
         .reportsRefusal = true},
        [&](const python::object& payload) { readList(payload, appendTo(adapters, ADAPTER_ATTRIBUTES)); });
}
