// The steps that several device operations share.
#pragma once

#include <boost/shared_ptr.hpp>

#include <stdexcept>

#include "events/Evt.h"
#include "events/OperationGuard.h"

namespace cpu {

/// Makes a command, runs it on the transport and gives what one accessor of it says.
template <typename Factory, typename Command, typename Transport, typename Value>
Value query(Factory& factory, boost::shared_ptr<Command> (Factory::*create)(), Transport& transport,
            Value (Command::*accessor)()) {
    const boost::shared_ptr<Command> command = (factory.*create)();
    command->execute(transport);
    return ((*command).*accessor)();
}

/// A log that isn't set is best left alone: with Secure Boot, Linux lets nobody write to registers.
template <typename Command, typename Transport>
void clearLog(const char* signature, EventStatus& status, const boost::shared_ptr<Command>& command,
              Transport& transport) {
    try {
        command->execute(transport);
    } catch (const std::runtime_error&) {
        status.append(
            Event(Evt::thermalLogNotCleared.getKey(), eventOfCurrentException(signature).getDetails()));
    }
}

}  // namespace cpu
