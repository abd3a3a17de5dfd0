#include "mgmt/RIS/NetworkTavo_Manager.h"

#include <boost/python.hpp>

#include "events/OperationGuard.h"
#include "mgmt/RIS/CheckedCall.h"

namespace python = boost::python;

NetworkTavo_Manager::NetworkTavo_Manager(python::object tavo) {
    guardOperation("NetworkTavo_Manager::NetworkTavo_Manager(boost::python::api::object)",
                   [&](EventStatus&) { attach(tavo, LUMRA_NETWORK_TAVO_MANAGER_CLASS_NAME); });
}

EventStatus NetworkTavo_Manager::askActiveInterface(
    const char* signature, const boost::function<void(const python::object&)>& read) const {
    return call({.signature = signature, .method = "get_active_nic", .refusalIsFailure = true}, read);
}

EventStatus NetworkTavo_Manager::getMAC_Address(std::string& address) {
    return askActiveInterface(
        "virtual EventStatus NetworkTavo_Manager::getMAC_Address(std::__cxx11::string&)",
        [&](const python::object& interface) {
            const python::object first = interface[0];
            address = pythonTextUnlessNone(first.attr("mac_address"));
            dbg::info(0) << " MAC Address obtained through RIS is " << address << '\n';
        });
}

EventStatus NetworkTavo_Manager::getDNS_Name(std::string& name) {
    return askActiveInterface(
        "virtual EventStatus NetworkTavo_Manager::getDNS_Name(std::__cxx11::string&)",
        [&](const python::object& interface) { name = pythonTextUnlessNone(interface.attr("hostname")); });
}

EventStatus NetworkTavo_Manager::getIPv6_Address(std::string& address) {
    return askActiveInterface(
        "virtual EventStatus NetworkTavo_Manager::getIPv6_Address(std::__cxx11::string&)",
        [&](const python::object& interface) {
            const python::object answer = callMethod(interface.attr("ipv6"), "get_address");
            const bool found = statusCodeOf(answer) == 0 && !payloadOf(answer).is_none();
            address = found ? pythonText(payloadOf(answer)) : "";
            dbg::info(0) << (found ? "IPv6 Address: " + address : "IPv6 Address not found!") << std::endl;
        });
}

bool NetworkTavo_Manager::getPortFirmwareVersion(std::string macAddress, std::string& version) {
    const std::string OPERATION = "NetworkTavo_Manager::getPortFirmwareVersion";
    return call(checkedCall("virtual bool NetworkTavo_Manager::getPortFirmwareVersion(std::__cxx11::string, "
                            "std::__cxx11::string&)",
                            OPERATION, "get_firmware_by_mac_address", macAddress),
                checkedText(OPERATION, version));
}

bool NetworkTavo_Manager::getPortSerialNumber(std::string macAddress, std::string& serialNumber) {
    const std::string OPERATION = "NetworkTavo_Manager::getPortSerialNumber";
    return call(checkedCall("virtual bool NetworkTavo_Manager::getPortSerialNumber(std::__cxx11::string, "
                            "std::__cxx11::string&)",
                            OPERATION, "get_serial_number_by_mac_address", macAddress),
                checkedText(OPERATION, serialNumber));
}

bool NetworkTavo_Manager::getPortPartNumber(std::string macAddress, std::string& partNumber) {
    const std::string OPERATION = "NetworkTavo_Manager::getPortPartNumber";
    return call(checkedCall("virtual bool NetworkTavo_Manager::getPortPartNumber(std::__cxx11::string, "
                            "std::__cxx11::string&)",
                            OPERATION, "get_part_number_by_mac_address", macAddress),
                checkedText(OPERATION, partNumber));
}

bool NetworkTavo_Manager::getNetworkProductName(std::string macAddress, std::string& productName) {
    return call(
        {.signature = "virtual bool NetworkTavo_Manager::getNetworkProductName(std::__cxx11::string, "
                      "std::__cxx11::string&)",
         .method = "get_product_name_by_mac_address",
         .argument = macAddress,
         .entryLine = "NetworkTavo_Manager::getNetworkProductName executing get_product_name_by_mac_address.",
         .refusalLine = "NetworkTavo_Manager::getNetworkProductName Value.Check failed."},
        [&](const python::object& payload) { return readIfText(payload, productName); });
}

bool NetworkTavo_Manager::getSlotNumberFirmwareVersion(int slotNumber, std::string& version) {
    const std::string OPERATION = "NetworkTavo_Manager::getSlotNumberFirmwareVersion";
    LibraryCall query = checkedCall(
        "virtual bool NetworkTavo_Manager::getSlotNumberFirmwareVersion(int, std::__cxx11::string&)",
        OPERATION, "get_firmware_by_slot_number", slotNumber);
    query.entryLine.clear();
    return call(query, checkedText(OPERATION, version));
}
