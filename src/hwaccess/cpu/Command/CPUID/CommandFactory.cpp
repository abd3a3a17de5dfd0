#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"

#include <boost/make_shared.hpp>

#include "hwaccess/cpu/Command/CPUID/AMD_Commands.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"

namespace cpu::CPUID {

namespace {

template <typename Command>
boost::shared_ptr<Command> make() {
    return boost::make_shared<Command>(InstructionFactory().create());
}

}  // namespace

boost::shared_ptr<AMD::ExtendedFunction0001_Command>
CommandFactory::createAMD_ExtendedFunction0001_Command() {
    return make<AMD::ExtendedFunction0001_Command>();
}
boost::shared_ptr<AMD::ExtendedFunction0005_Command>
CommandFactory::createAMD_ExtendedFunction0005_Command() {
    return make<AMD::ExtendedFunction0005_Command>();
}
boost::shared_ptr<AMD::ExtendedFunction0006_Command>
CommandFactory::createAMD_ExtendedFunction0006_Command() {
    return make<AMD::ExtendedFunction0006_Command>();
}
boost::shared_ptr<AMD::ExtendedFunction0008_Command>
CommandFactory::createAMD_ExtendedFunction0008_Command() {
    return make<AMD::ExtendedFunction0008_Command>();
}
boost::shared_ptr<Intel::StandardFunction0004_Command>
CommandFactory::createIntelStandardFunction0004_Command() {
    return make<Intel::StandardFunction0004_Command>();
}
boost::shared_ptr<Intel::StandardFunction0006_Command>
CommandFactory::createIntelStandardFunction0006_Command() {
    return make<Intel::StandardFunction0006_Command>();
}
boost::shared_ptr<Intel::StandardFunction000B_Command>
CommandFactory::createIntelStandardFunction000B_Command() {
    return make<Intel::StandardFunction000B_Command>();
}
boost::shared_ptr<ExtendedFunction0000_Command> CommandFactory::createExtendedFunction0000_Command() {
    return make<ExtendedFunction0000_Command>();
}
boost::shared_ptr<ProcessorNameStringCommand> CommandFactory::createProcessorNameStringCommand() {
    return make<ProcessorNameStringCommand>();
}
boost::shared_ptr<StandardFunction0000_Command> CommandFactory::createStandardFunction0000_Command() {
    return make<StandardFunction0000_Command>();
}
boost::shared_ptr<StandardFunction0001_Command> CommandFactory::createStandardFunction0001_Command() {
    return make<StandardFunction0001_Command>();
}

}  // namespace cpu::CPUID
