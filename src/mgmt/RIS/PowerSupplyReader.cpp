#include <boost/algorithm/string/predicate.hpp>
#include <boost/python.hpp>

#include <iostream>

#include "foundation/Debugger.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/RecordReader.h"

namespace python = boost::python;

using powercooling::PowerSupply;

namespace {

std::string statusOf(const std::string& libraryState) {
    if (libraryState == "Ok") return "OK";
    if (libraryState == "ACPowerLost") return "Input Voltage Lost";
    return libraryState;
}

/// Some servers have their supplies on a power backplane.
std::string hardwarePathOf(int bay, const std::string& serverModel) {
    for (const char* model : {"Kestrin", "Vobran", "Pelliq"})
        if (boost::contains(serverModel, model)) return "ps-" + std::to_string(bay);
    return "ps-1/" + std::to_string(bay);
}

/// Writes the text to the log, if there is one.
bool readText(const python::object& entry, const char* attribute, const char* label, std::string& text) {
    if (!readIfText(entry.attr(attribute), text)) return false;
    dbg::info(0) << label << text << std::endl;
    return true;
}

PowerSupply readPowerSupply(const python::object& entry, int position, const std::string& serverModel) {
    PowerSupply supply;
    const Optional<int> watts = extractPython<int>(entry.attr("power_capacity_watts"));
    if (watts.valid()) {
        std::cout << "powerCapacity " << std::to_string(watts) << std::endl;
        supply.capacity = std::to_string(watts);
    }
    std::string state;
    if (readText(entry, "state", "stateValueString ", state)) supply.present = state != "Absent";
    readText(entry, "oem_state", "oemStateValueString ", supply.status);
    supply.status = statusOf(supply.status);
    dbg::info(0) << "powerSupplyRecord.status " << supply.status << std::endl;
    readText(entry, "power_capacity_watts", "Capacity ", supply.capacity);
    supply.listPosition = static_cast<UINT8>(position);
    readText(entry, "serial_number", "serialNumber ", supply.serialNumber);
    readText(entry, "firmware_version", "firmwareVersion ", supply.firmwareVersion);
    readText(entry, "spare_part_number", "sparePartNumber ", supply.sparePartNumber);

    const Optional<int> bay = extractPython<int>(entry.attr("bay_number"));
    if (bay.valid()) {
        supply.hardwarePath = hardwarePathOf(bay, serverModel);
        dbg::info(0) << "hardwarePath " << supply.hardwarePath << std::endl;
        supply.label = std::to_string(position) + "-P/S " + std::to_string(bay);
        supply.displayName = supply.label;
    }
    const python::object hotPluggable = entry.attr("hotplug_capable");
    const python::extract<bool> redundancy(hotPluggable);
    if (redundancy.check()) {
        supply.redundancySupported = redundancy();
        dbg::info(0) << "redundancySupported " << redundancy() << std::endl;
    }
    std::string type;
    if (readIfText(entry.attr("power_supply_type"), type)) {
        supply.isPowerSupplyAC = type == "AC";
        dbg::info(0) << "isPowerSupplyAC " << supply.isPowerSupplyAC << std::endl;
    }
    return supply;
}

}  // namespace

EventStatus PowerSystemManager::getPowerSupplies(powercooling::PowerSupplies& supplies) {
    supplies.clear();
    return call({.signature =
                     "virtual EventStatus PowerSystemManager::getPowerSupplies(powercooling::PowerSupplies&)",
                 .method = "power_supplies",
                 .entryLine = "Clearing power supply records ",
                 .statusLine = "statusCode = boost::python::extract<int>(powerSuppliesMethodReturn[0].attr("
                               "status_code))"},
                [&](const python::object& payload) {
                    return readIfList(payload, [&](const python::object& entry) {
                        const int position = static_cast<int>(supplies.size()) + 1;
                        supplies.push_back(readPowerSupply(entry, position, serverModel));
                    });
                });
}
