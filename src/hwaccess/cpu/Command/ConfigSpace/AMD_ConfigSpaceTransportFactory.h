// Finds the PCI functions in which AMD processors of family 10h show their northbridge registers.
#pragma once

#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceTransport.h"
#include "os/pci/PCI_Operations.h"

namespace cpu::ConfigSpace::AMD {

/// By package ID. Throws err::SoftwareInvalidArgument for one that can't have such registers,
/// err::HardwareError unless exactly one function fits.
class AMD_ConfigSpaceTransportFactory : boost::noncopyable {
public:
    AMD_ConfigSpaceTransportFactory(ConfigSpaceTransportFactory& factory, PCI_Operations& pciOperations,
                                    CPUID::CommandFactory& cpuidCommands)
        : factory(factory), pciOperations(pciOperations), cpuidCommands(cpuidCommands) {}
    virtual ~AMD_ConfigSpaceTransportFactory() {}
    virtual boost::shared_ptr<ConfigSpaceTransport> create10H_HyperTransportConfiguration(UINT32 package);
    virtual boost::shared_ptr<ConfigSpaceTransport> create10H_MiscellaneousControl(UINT32 package);

private:
    PCI::PCI_Header getPCI_Header(UINT8 function, UINT32 package);
    UINT8 getPCI_DeviceByPackage(UINT32 package);

    ConfigSpaceTransportFactory& factory;
    PCI_Operations& pciOperations;
    CPUID::CommandFactory& cpuidCommands;
};

}  // namespace cpu::ConfigSpace::AMD
