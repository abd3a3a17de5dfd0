#include "hwaccess/cpu/discovery/HyperTransportProperties.h"

#include "events/Errors.h"
#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

using ConfigSpace::ConfigSpaceCommandFactory;
using ConfigSpace::ConfigSpaceTransport;
using ConfigSpace::AMD::HyperTransportLinkControlCommand;

namespace {

template <Optional<unsigned char> (HyperTransportLinkControlCommand::*GETTER)() const>
std::string readWidth(ConfigSpaceCommandFactory& commands, ConfigSpaceTransport& transport) {
    const auto command = commands.createAMD_HyperTransportLinkControlCommand();
    command->execute(transport);
    return formatIfAvailable((*command.*GETTER)(), [](unsigned int bits) { return std::to_string(bits); });
}

std::string readFrequency(ConfigSpaceCommandFactory& commands, ConfigSpaceTransport& transport) {
    const auto command = commands.createAMD_HyperTransportLinkFrequencyCommand();
    command->execute(transport);
    return formatIfAvailable(command->getLinkFrequency(), formatMegahertz);
}

}  // namespace

const HypertransportLinkValue HypertransportLinkValues::FREQUENCY = {
    DevicePropertyNames::HYPERTRANSPORT_LINK_FREQUENCY, readFrequency};
const HypertransportLinkValue HypertransportLinkValues::INBOUND_WIDTH = {
    DevicePropertyNames::HYPERTRANSPORT_INBOUND_LINK_WIDTH,
    readWidth<&HyperTransportLinkControlCommand::getIncomingLinkWidth>};
const HypertransportLinkValue HypertransportLinkValues::OUTBOUND_WIDTH = {
    DevicePropertyNames::HYPERTRANSPORT_OUTBOUND_LINK_WIDTH,
    readWidth<&HyperTransportLinkControlCommand::getOutgoingLinkWidth>};

Property HypertransportLinkPropertyOperation::getProperty() {
    const auto transport = transports.create10H_HyperTransportConfiguration(package.getPackageID());
    std::string text = Property::NOT_AVAILABLE;
    try {
        text = value.read(commands, *transport);
    } catch (const err::OperatingSystemError&) {
        // The system doesn't show these registers.
    }
    return Property(value.name, text);
}

}  // namespace cpu
