// Runs a CPUID command as soon as it is made.
#pragma once

#include <boost/shared_ptr.hpp>

#include "events/EventStatus.h"

namespace cpu {

/// The command, executed; its events are appended.
///
///     const auto leaf0 = executed(cpuidCommands.createStandardFunction0000_Command(), status);
template <typename Command>
boost::shared_ptr<Command> executed(const boost::shared_ptr<Command>& command, EventStatus& status) {
    status.append(command->execute());
    return command;
}

}  // namespace cpu
