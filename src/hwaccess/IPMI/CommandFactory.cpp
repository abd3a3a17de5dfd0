#include "hwaccess/IPMI/CommandFactory.h"

#include <boost/make_shared.hpp>

#include "hwaccess/IPMI/CallConventions.h"

namespace IPMI {

GetDeviceID_CommandPtr CommandFactory::createGetDeviceID_Command(TransportPtr transport) {
    return logCall("IPMI::CommandFactory::createGetDeviceID_Command", [&] {
        requireTransport(
            "virtual IPMI::GetDeviceID_CommandPtr "
            "IPMI::CommandFactory::createGetDeviceID_Command(IPMI::TransportPtr)",
            transport);
        return boost::make_shared<GetDeviceID_Command>(transport);
    });
}

}  // namespace IPMI
