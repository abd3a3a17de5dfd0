// The steps that most device operations share.
#pragma once

#include <boost/shared_ptr.hpp>

namespace cpu {

/// Makes a command, runs it on the transport and gives what one accessor of it says.
template <typename Factory, typename Command, typename Transport, typename Value>
Value query(Factory& factory, boost::shared_ptr<Command> (Factory::*create)(), Transport& transport,
            Value (Command::*accessor)()) {
    const boost::shared_ptr<Command> command = (factory.*create)();
    command->execute(transport);
    return ((*command).*accessor)();
}

}  // namespace cpu
