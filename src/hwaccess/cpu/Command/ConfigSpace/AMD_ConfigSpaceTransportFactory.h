// Finds the PCI functions in which AMD processors of family 10h show their northbridge registers.
#pragma once

#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceTransport.h"
#include "os/pci/PCI_Operations.h"

namespace cpu::ConfigSpace::AMD {

/// A node is a processor package, 0 to 7. Throws err::SoftwareInvalidArgument for others, err::HardwareError
/// unless exactly one function fits.
class AMD_ConfigSpaceTransportFactory : boost::noncopyable {
public:
    AMD_ConfigSpaceTransportFactory(ConfigSpaceTransportFactory& factory, PCI_Operations& pciOperations)
        : factory(factory), pciOperations(pciOperations) {}
    virtual ~AMD_ConfigSpaceTransportFactory() {}
    virtual boost::shared_ptr<ConfigSpaceTransport> create10H_HyperTransportConfiguration(UINT32 node);
    virtual boost::shared_ptr<ConfigSpaceTransport> create10H_MiscellaneousControl(UINT32 node);

private:
    PCI::PCI_Header getPCI_Header(UINT8 function, UINT32 node);
    UINT8 getPCI_DeviceByNode(UINT32 node);

    ConfigSpaceTransportFactory& factory;
    PCI_Operations& pciOperations;
};

}  // namespace cpu::ConfigSpace::AMD
