// Makes the commands on northbridge registers. Nothing is read or written before their execute().
#pragma once

#include <boost/shared_ptr.hpp>

#include "hwaccess/cpu/Command/ConfigSpace/AMD_Commands.h"

namespace cpu::ConfigSpace {

class ConfigSpaceCommandFactory {
public:
    virtual ~ConfigSpaceCommandFactory() {}
    virtual boost::shared_ptr<AMD::ReportedTemperatureControlCommand>
    createAMD_ReportedTemperatureControlCommand();
    virtual boost::shared_ptr<AMD::HardwareThermalControlCommand__Clear>
    createAMD_HardwareThermalControlCommand__Clear();
    virtual boost::shared_ptr<AMD::HardwareThermalControlCommand__Read>
    createAMD_HardwareThermalControlCommand__Read();
    virtual boost::shared_ptr<AMD::HyperTransportLinkControlCommand>
    createAMD_HyperTransportLinkControlCommand();
    virtual boost::shared_ptr<AMD::HyperTransportLinkFrequencyCommand>
    createAMD_HyperTransportLinkFrequencyCommand();
};

}  // namespace cpu::ConfigSpace
