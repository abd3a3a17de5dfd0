// Makes the requests to management controllers. Nothing is sent before their execute().
#pragma once

#include "hwaccess/IPMI/GetDeviceID_Command.h"

namespace IPMI {

/// Throws err::SoftwareInvalidArgument without a transport.
class CommandFactory : boost::noncopyable {
public:
    virtual ~CommandFactory() {}
    virtual GetDeviceID_CommandPtr createGetDeviceID_Command(TransportPtr transport);
};

typedef boost::shared_ptr<CommandFactory> CommandFactoryPtr;

}  // namespace IPMI
