// The width and the frequency of a package's first working HyperTransport link.
#pragma once

#include "hwaccess/cpu/Command/ConfigSpace/AMD_ConfigSpaceTransportFactory.h"
#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceCommandFactory.h"
#include "hwaccess/cpu/discovery/DevicePropertyOperation.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"

namespace cpu {

/// How one of the link's properties is read.
struct HypertransportLinkValue {
    const PropertyName& name;
    std::string (*read)(ConfigSpace::ConfigSpaceCommandFactory& commands,
                        ConfigSpace::ConfigSpaceTransport& transport);
};

/// A processor without such links makes the property invalid.
class HypertransportLinkPropertyOperation : public DevicePropertyOperation {
public:
    HypertransportLinkPropertyOperation(const HypertransportLinkValue& value,
                                        ConfigSpace::ConfigSpaceCommandFactory& commands,
                                        ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory& transports,
                                        const ProcessorPackageHandle& package)
        : value(value), commands(commands), transports(transports), package(package) {}
    Property getProperty() override;

private:
    const HypertransportLinkValue& value;
    ConfigSpace::ConfigSpaceCommandFactory& commands;
    ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory& transports;
    ProcessorPackageHandle package;
};

namespace HypertransportLinkValues {
extern const HypertransportLinkValue FREQUENCY, INBOUND_WIDTH, OUTBOUND_WIDTH;
}

}  // namespace cpu
