// What hard work leaves behind on the simulated processors: logs of heat and throttling.
#pragma once

#include <filesystem>

#include "simulator/management_processor/State.h"
#include "simulator/server/TestedProcess.h"

class Processors {
public:
    Processors(const std::filesystem::path& serverDirectory, const simulator::State& state)
        : serverDirectory(serverDirectory), state(state) {}

    /// Until the process ends.
    void execute(const TestedProcess& process) const;

private:
    /// What a while of hard work leaves in registers and counters.
    void recordWork() const;

    const std::filesystem::path serverDirectory;
    const simulator::State state;
};
