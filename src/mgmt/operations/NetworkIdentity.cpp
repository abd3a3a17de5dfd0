#include "events/Evt.h"
#include "mgmt/RIS/NetworkTavo_Manager.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

boost::shared_ptr<NetworkTavo_Manager> Tavo_Operations::findNetworkManager() const {
    const boost::shared_ptr<Tavo_Manager> manager = findTavoManager();
    return manager ? manager->getNetworkTavo_Manager() : nullptr;
}

EventStatus Tavo_Operations::askNetworkManager(const char* signature, const char* name,
                                               EventStatus (NetworkTavo_Manager::*getter)(std::string&),
                                               std::string& text) {
    return guardOperation(signature, [&](EventStatus& status) {
        const boost::shared_ptr<NetworkTavo_Manager> network = findNetworkManager();
        status.append(network ? ((*network).*getter)(text) : EventStatus(Evt::risInterfaceException));
        dbg::info(0) << name << " from RIS is " << text << std::endl;
    });
}

EventStatus Tavo_Operations::getTAVO_DNSName(std::string& name) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_DNSName(std::__cxx11::string&)";
    const EventStatus first =
        askNetworkManager(SIGNATURE, "DNS Name", &NetworkTavo_Manager::getDNS_Name, name);
    if (!first.hasFailureEvents()) return first;
    const EventStatus second = readValue(
        SIGNATURE, [this] { return commandFactory->createGetNetworkConfigurationCommand(); },
        &SMIF::GetNetworkConfigurationCommand::getDNS_Name, name, LOGS_NOTHING);
    if (!second.hasFailureEvents()) dbg::info(0) << "DNS Name from SMIF is " << name << std::endl;
    return second;
}

EventStatus Tavo_Operations::getNIC_MAC_Address(std::string& address) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getNIC_MAC_Address(std::__cxx11::string&)";
    const EventStatus first =
        askNetworkManager(SIGNATURE, "MAC Address", &NetworkTavo_Manager::getMAC_Address, address);
    if (!address.empty()) return first;
    const EventStatus second = readValue(
        SIGNATURE, [this] { return commandFactory->createGetNetworkConfigurationCommand(); },
        &SMIF::GetNetworkConfigurationCommand::getMAC_Address, address, LOGS_NOTHING);
    if (!second.hasFailureEvents()) dbg::info(0) << "MAC Adddress from SMIF is " << address << std::endl;
    return second;
}

EventStatus Tavo_Operations::getIPv6_Address(std::string& address) {
    return askNetworkManager(
        "virtual EventStatus Tavo::Tavo_Operations::getIPv6_Address(std::__cxx11::string&)", "IPv6 Address",
        &NetworkTavo_Manager::getIPv6_Address, address);
}

EventStatus Tavo_Operations::getNetworkAdapterList(NetworkAdapterList& adapters) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNetworkAdapterList(NetworkAdapterList&)",
        [&](EventStatus& status) {
            const boost::shared_ptr<NetworkTavo_Manager> network = findNetworkManager();
            status =
                network ? network->getNetworkAdapterList(adapters) : EventStatus(Evt::risInterfaceException);
        });
}

EventStatus Tavo_Operations::getNetworkPortFirmware(const std::string& macAddress, std::string& firmware) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNetworkPortFirmware(const string&, "
        "std::__cxx11::string&)",
        [&](EventStatus& status) {
            const boost::shared_ptr<NetworkTavo_Manager> network = findNetworkManager();
            if (!network || !network->getPortFirmwareVersion(macAddress, firmware))
                status.append(Evt::risInterfaceException);
        });
}

EventStatus Tavo_Operations::getNetworkSlotNumberFirmware(UINT32& slotNumber, std::string& firmware) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNetworkSlotNumberFirmware(UINT32&, "
        "std::__cxx11::string&)",
        [&](EventStatus& status) {
            const boost::shared_ptr<NetworkTavo_Manager> network = findNetworkManager();
            if (!network || !network->getSlotNumberFirmwareVersion(static_cast<int>(slotNumber), firmware))
                status.append(Evt::risInterfaceException);
        });
}

}  // namespace Tavo
