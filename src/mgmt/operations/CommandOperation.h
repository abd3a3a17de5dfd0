// What the operations over SMIF and QAVEX commands share.
//
//     EventStatus Tavo_Operations::getMaxUsers(UINT32& maxUsers) {
//         return readValue("virtual EventStatus Tavo::Tavo_Operations::getMaxUsers(UINT32&)",
//                          [this] { return commandFactory->createGetStatusCommand(); },
//                          &SMIF::GetStatusCommand::getMaxUsers, maxUsers);
//     }
#pragma once

#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "mgmt/CommandFactory.h"
#include "mgmt/Tavo_Operations.h"

namespace Tavo {

inline void logRunning(const char* signature) {
    dbg::info(0) << "Running: " << signature << std::endl;
}

/// Executes a command, whose status replaces the operation's. Whether the command may be read.
inline bool executeCommand(Tavo_Command& command, EventStatus& status) {
    status = command.execute();
    return !status.hasFailureEvents();
}

enum RunningLine { LOGS_RUNNING, LOGS_NOTHING };

/// An operation that reads one value of one command. After a failure the value is what it was.
template <typename Create, typename Getter, typename Value>
EventStatus readValue(const char* signature, const Create& create, Getter getter, Value& value,
                      RunningLine runningLine = LOGS_RUNNING) {
    return guardOperation(signature, [&](EventStatus& status) {
        const auto command = create();
        if (runningLine == LOGS_RUNNING) logRunning(signature);
        if (executeCommand(*command, status)) value = ((*command).*getter)();
    });
}

}  // namespace Tavo
