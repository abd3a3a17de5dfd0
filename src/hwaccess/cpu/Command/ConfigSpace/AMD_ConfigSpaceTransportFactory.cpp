#include "hwaccess/cpu/Command/ConfigSpace/AMD_ConfigSpaceTransportFactory.h"

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/Command/CPUID/AMD_Commands.h"
#include "os/pci/Filter.h"

namespace cpu::ConfigSpace::AMD {

namespace {

constexpr UINT16 AMD_PCI_VENDOR_ID = 0x1022;
constexpr UINT8 FIRST_NODE_DEVICE = 0x18;
constexpr UINT32 MAX_NODE = 7;
/// Two nodes in one package.
constexpr UINT8 SOCKET_G34 = 3;
constexpr UINT8 HYPER_TRANSPORT_CONFIGURATION = 0;
constexpr UINT8 MISCELLANEOUS_CONTROL = 3;

}  // namespace

boost::shared_ptr<ConfigSpaceTransport>
AMD_ConfigSpaceTransportFactory::create10H_HyperTransportConfiguration(UINT32 package) {
    return factory.create(getPCI_Header(HYPER_TRANSPORT_CONFIGURATION, package));
}

boost::shared_ptr<ConfigSpaceTransport> AMD_ConfigSpaceTransportFactory::create10H_MiscellaneousControl(
    UINT32 package) {
    return factory.create(getPCI_Header(MISCELLANEOUS_CONTROL, package));
}

PCI::PCI_Header AMD_ConfigSpaceTransportFactory::getPCI_Header(UINT8 function, UINT32 package) {
    const PCI::PCI_Headers all = pciOperations.getPCI_Headers(PCI::Filter::All());
    const PCI::PCI_Headers ofVendor = Utility::filterContainer(all, PCI::Filter::ByVendor(AMD_PCI_VENDOR_ID));
    const UINT8 device = getPCI_DeviceByPackage(package);
    const PCI::PCI_Headers found =
        Utility::filterContainer(ofVendor, PCI::Filter::ByBusDeviceFunction(0, device, function));
    if (found.size() == 1) return found.front();
    throw err::HardwareError(
        "PCI::PCI_Header cpu::ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory::getPCI_Header(UINT8, "
        "UINT32)",
        Utility::formatText(
            "%s with bus 0, device %d, and function %d",
            found.empty() ? "PCI_Header could not be found" : "more than one PCI_Header found",
            unsigned(device), unsigned(function)));
}

UINT8 AMD_ConfigSpaceTransportFactory::getPCI_DeviceByPackage(UINT32 package) {
    const auto command = cpuidCommands.createAMD_ExtendedFunction0001_Command();
    command->execute();
    const UINT32 nodesPerPackage = command->getPackageType() == SOCKET_G34 ? 2 : 1;
    if (package > MAX_NODE / nodesPerPackage)
        throw err::SoftwareInvalidArgument(
            "UINT8 cpu::ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory::getPCI_DeviceByPackage(UINT32)",
            "value out of range", "packageID", std::to_string(package));
    return static_cast<UINT8>(FIRST_NODE_DEVICE + package * nodesPerPackage);
}

}  // namespace cpu::ConfigSpace::AMD
