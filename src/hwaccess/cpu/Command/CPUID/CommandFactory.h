// Makes the commands that read CPUID leaves. They answer for the processor that the calling thread runs on.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

namespace cpu::CPUID {

namespace AMD {
class ExtendedFunction0001_Command;
class ExtendedFunction0005_Command;
class ExtendedFunction0006_Command;
class ExtendedFunction0008_Command;
}  // namespace AMD

namespace Intel {
class StandardFunction0004_Command;
class StandardFunction0006_Command;
class StandardFunction000B_Command;
}  // namespace Intel

class ExtendedFunction0000_Command;
class ProcessorNameStringCommand;
class StandardFunction0000_Command;
class StandardFunction0001_Command;

/// Every call gives a new command over a new instruction; nothing is executed yet.
class CommandFactory : boost::noncopyable {
public:
    virtual ~CommandFactory() {}
    virtual boost::shared_ptr<AMD::ExtendedFunction0001_Command> createAMD_ExtendedFunction0001_Command();
    virtual boost::shared_ptr<AMD::ExtendedFunction0005_Command> createAMD_ExtendedFunction0005_Command();
    virtual boost::shared_ptr<AMD::ExtendedFunction0006_Command> createAMD_ExtendedFunction0006_Command();
    virtual boost::shared_ptr<AMD::ExtendedFunction0008_Command> createAMD_ExtendedFunction0008_Command();
    virtual boost::shared_ptr<Intel::StandardFunction0004_Command> createIntelStandardFunction0004_Command();
    virtual boost::shared_ptr<Intel::StandardFunction0006_Command> createIntelStandardFunction0006_Command();
    virtual boost::shared_ptr<Intel::StandardFunction000B_Command> createIntelStandardFunction000B_Command();
    virtual boost::shared_ptr<ExtendedFunction0000_Command> createExtendedFunction0000_Command();
    virtual boost::shared_ptr<ProcessorNameStringCommand> createProcessorNameStringCommand();
    virtual boost::shared_ptr<StandardFunction0000_Command> createStandardFunction0000_Command();
    virtual boost::shared_ptr<StandardFunction0001_Command> createStandardFunction0001_Command();
};

}  // namespace cpu::CPUID
