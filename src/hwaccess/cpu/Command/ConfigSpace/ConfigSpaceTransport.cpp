#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceTransport.h"

#include <boost/make_shared.hpp>

#include "foundation/Utility.h"

namespace cpu::ConfigSpace {

namespace {

std::string getPath(const PCI::PCI_Header& header) {
    return Utility::formatText("/sys/bus/pci/devices/0000:%1$02x:%2$02x.%3$x/config",
                               unsigned(header.getBus()), unsigned(header.getDevice()),
                               unsigned(header.getFunction()));
}

}  // namespace

LinuxConfigSpaceTransport::LinuxConfigSpaceTransport(IO_ConnectionOperations& operations,
                                                     PCI::PCI_Header header)
    : file(operations, getPath(header)) {}

boost::shared_ptr<ConfigSpaceTransport> ConfigSpaceTransportFactory::create(PCI::PCI_Header header) {
    return boost::make_shared<LinuxConfigSpaceTransport>(operations, header);
}

}  // namespace cpu::ConfigSpace
