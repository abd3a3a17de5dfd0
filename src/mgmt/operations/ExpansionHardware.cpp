// Expansion hardware, as the management library's inventory knows it.
#include <boost/algorithm/string/predicate.hpp>

#include "events/Evt.h"
#include "mgmt/RIS/System.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

constexpr char EXPANDER_CARD[] = "Zorvik 12G SAS Expander Card";
constexpr char PORT_ADAPTER[] = "Port Adapter";
constexpr char PCIE_SLOT[] = "PCI-E Slot";
constexpr std::size_t SLOT_PREFIX_SIZE = 11;  // and a blank
constexpr UINT8 SLOT_IN_USE = 4;

/// The list as far as it could be read; a failure is reported beside it.
template <typename List>
List readList(const boost::shared_ptr<System>& system, EventStatus (System::*reader)(List&),
              const char* label, EventStatus& status) {
    List list;
    status.append(system ? ((*system).*reader)(list) : EventStatus(Evt::risInterfaceException));
    dbg::info(0) << label << std::to_string(list.size()) << std::endl;
    return list;
}

/// Appends the devices that the condition takes.
template <typename Condition>
EventStatus selectDevices(const char* signature,
                          const boost::function<boost::shared_ptr<System>()>& findSystem,
                          DeviceInventoryList& selected, const Condition& isWanted) {
    return guardOperation(signature, [&](EventStatus& status) {
        for (const DeviceInventoryRecord& device :
             readList(findSystem(), &System::getDeviceCollection, "Number of Chassis Devices: ", status))
            if (isWanted(device)) selected.push_back(device);
    });
}

}  // namespace

EventStatus Tavo_Operations::expanderDeviceSlot(std::vector<std::string>& slots, std::string& expanderName) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::expanderDeviceSlot("
        "std::vector<std::__cxx11::basic_string<char> >&, std::__cxx11::string&)",
        [&](EventStatus& status) {
            dbg::info(0) << "Expander Device Name: " << expanderName << std::endl;
            const ExpanderDeviceRecords expanders =
                readList(findSystem(), &System::detectExpander, "ServerDeviceList Size: ", status);
            if (expanders.empty()) slots.push_back("Not Available");
            for (const ExpanderDeviceRecord& expander : expanders) {
                if (expander.name != EXPANDER_CARD) continue;
                dbg::info(0) << "pciSlot: " << expander.location << std::endl;
                if (boost::contains(expander.location, PCIE_SLOT))
                    slots.push_back(
                        expander.location.substr(std::min(SLOT_PREFIX_SIZE, expander.location.size())));
            }
        });
}

EventStatus Tavo_Operations::getNonSystemSlot(std::map<std::string, UINT8>& slotUsage) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNonSystemSlot("
        "std::map<std::__cxx11::basic_string<char>, unsigned char>&)",
        [&](EventStatus& status) {
            dbg::info(0) << "Tavo_Operations::getNonSystemSlot: " << std::endl;
            for (const ExpanderDeviceRecord& device :
                 readList(findSystem(), &System::detectExpander, "ServerDeviceList Size: ", status)) {
                const bool isCard =
                    device.name == EXPANDER_CARD || boost::contains(device.name, PORT_ADAPTER);
                if (isCard && boost::contains(device.location, PCIE_SLOT))
                    slotUsage[device.location] = SLOT_IN_USE;
            }
        });
}

EventStatus Tavo_Operations::getAuxiliaryPLUNACard(powercooling::AuxiliaryPLUNA_CardRecord& card) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getAuxiliaryPLUNACard("
        "powercooling::AuxiliaryPLUNA_CardRecord&)",
        [&](EventStatus& status) {
            dbg::info(0) << "Looking for Auxiliary PLUNA card through Redfish Interface..." << std::endl;
            const DeviceInventoryList devices =
                readList(findSystem(), &System::getDeviceCollection, "ServerDeviceList Size: ", status);
            if (devices.empty()) dbg::info(0) << "Server device list is coming empty..." << std::endl;
            for (const DeviceInventoryRecord& device : devices) {
                if (device.name != "Pensando DSP for Zorvik Tavo Mgmt PLUNA Mod" &&
                    device.productPartNumber != "K48213-Q07")
                    continue;
                card = {device.name, device.productPartNumber, device.productVersion, device.serialNumber};
                return;
            }
        });
}

EventStatus Tavo_Operations::getFibreChannelAdapters(DeviceInventoryList& adapters) {
    return selectDevices(
        "virtual EventStatus Tavo::Tavo_Operations::getFibreChannelAdapters(DeviceInventoryList&)",
        [this] { return findSystem(); }, adapters,
        [](const DeviceInventoryRecord& device) { return device.deviceType == "Fibre Channel"; });
}

EventStatus Tavo_Operations::findRetimers(DeviceInventoryList& retimers) {
    return selectDevices(
        "virtual EventStatus Tavo::Tavo_Operations::findRetimers(DeviceInventoryList&)",
        [this] { return findSystem(); }, retimers,
        [](const DeviceInventoryRecord& device) {
            return boost::contains(device.name, PORT_ADAPTER) ||
                   boost::contains(device.name, "Drive Adapter") || boost::contains(device.name, "re-timer");
        });
}

}  // namespace Tavo
