// How the simulated processors work: slowly when their settings say so, and with logs of heat and throttling.
#pragma once

#include <filesystem>

#include "simulator/management_processor/State.h"
#include "simulator/server/TestedProcess.h"

class Processors {
public:
    /// The cpufreq files' limits, in kHz.
    static constexpr long LOWEST_FREQUENCY = 800000;
    static constexpr long HIGHEST_FREQUENCY = 3200000;

    Processors(const std::filesystem::path& serverDirectory, const simulator::State& state)
        : serverDirectory(serverDirectory), state(state) {}

    /// Until the process ends.
    void execute(TestedProcess& process);

private:
    bool areSlow() const { return shouldBeSlow() != (state.getNumber(simulator::SLOWED_BACKWARDS) != 0); }
    bool shouldBeSlow() const;
    bool isAtLowestFrequency(const std::filesystem::path& cpufreq) const;
    /// What a while of hard work leaves in registers and counters.
    void recordWork() const;

    const std::filesystem::path serverDirectory;
    const simulator::State state;
};
