#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceCommandFactory.h"

#include <boost/make_shared.hpp>

namespace cpu::ConfigSpace {

boost::shared_ptr<AMD::ReportedTemperatureControlCommand>
ConfigSpaceCommandFactory::createAMD_ReportedTemperatureControlCommand() {
    return boost::make_shared<AMD::ReportedTemperatureControlCommand>();
}

boost::shared_ptr<AMD::HardwareThermalControlCommand__Clear>
ConfigSpaceCommandFactory::createAMD_HardwareThermalControlCommand__Clear() {
    return boost::make_shared<AMD::HardwareThermalControlCommand__Clear>();
}

boost::shared_ptr<AMD::HardwareThermalControlCommand__Read>
ConfigSpaceCommandFactory::createAMD_HardwareThermalControlCommand__Read() {
    return boost::make_shared<AMD::HardwareThermalControlCommand__Read>();
}

boost::shared_ptr<AMD::HyperTransportLinkControlCommand>
ConfigSpaceCommandFactory::createAMD_HyperTransportLinkControlCommand() {
    return boost::make_shared<AMD::HyperTransportLinkControlCommand>();
}

boost::shared_ptr<AMD::HyperTransportLinkFrequencyCommand>
ConfigSpaceCommandFactory::createAMD_HyperTransportLinkFrequencyCommand() {
    return boost::make_shared<AMD::HyperTransportLinkFrequencyCommand>();
}

}  // namespace cpu::ConfigSpace
