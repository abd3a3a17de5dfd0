#include "hwaccess/cpu/tests/PowerStateSwitchingTestAlgorithm.h"

#include <cmath>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/OnScopeExit.h"

namespace cpu {

namespace {

constexpr char RUN[] = "virtual void cpu::PowerStateSwitchingTestAlgorithm::run(UI_Facade&)";
constexpr char CPUFREQ[] =
    "virtual EventStatus cpu::PowerStateSwitchingTestAlgorithmCPUFreq::execute(UI_Facade&)";
constexpr char QUILBO[] =
    "virtual EventStatus cpu::PowerStateSwitchingTestAlgorithmQuilbo::execute(UI_Facade&)";
constexpr unsigned int STEPS = 7;

void log(const char* signature, const char* text) {
    dbg::info(0) << signature << text << std::endl;
}

/// Within 2 %.
bool isVoltageCloseEnough(float voltage, float reference) {
    return std::fabs(voltage - reference) <= 0.02f * std::fabs(voltage);
}

}  // namespace

void PowerStateSwitchingTestAlgorithm::run(UI_Facade& facade) {
    log(RUN, "Executing test algorithm verifier");
    facade.reportEventStatus(verifier->execute(facade));
    log(RUN, "Finished executing test algorithm verifier");
}

EventStatus PowerStateSwitchingTestAlgorithmCPUFreq::execute(UI_Facade& facade) {
    const OnScopeExit end([this] { governorControl->deInitialize(); });
    return owedSettings.runAndRestore(facade, [&](EventStatus& status) { verify(facade, status); });
}

void PowerStateSwitchingTestAlgorithmCPUFreq::verify(UI_Facade& facade, EventStatus& status) {
    facade.setProgressTotal(STEPS);
    dbg::info(0)
        << "Step 1: Setup an object that will save and restore the current processor power regulator "
           "setting."
        << std::endl;
    governorControl->Initialize();
    status = governorControl->getEventStatus();
    if (status.hasFailureEvents()) return;
    facade.reportProgress(1);

    const bool slowDown = measureSlowDown(
        facade, CPUFREQ, benchmarkInSeconds, [&](bool isFast) { return switchTo(isFast, status); },
        [this](UINT64 loops) { return stressAlgorithm->performTimedExercise(loops); });
    if (slowDown || status.hasFailureEvents()) return;
    status.append(governorControl->areLimitsOverruled()
                      ? Evt::powerStateTransitionFailure + Msg::frequencyLimitsChanged
                      : Evt::powerStateTransitionFailure);
}

bool PowerStateSwitchingTestAlgorithmCPUFreq::switchTo(bool isFast, EventStatus& status) {
    if (isFast)
        governorControl->SetGlobalMaxFrequency();
    else
        governorControl->SetGlobalMinFrequency();
    status = governorControl->getEventStatus();
    if (status.hasFailureEvents()) return false;
    timeOperations->sleepMilliseconds(delayInMilliseconds);
    return true;
}

PowerStateSwitchingTestAlgorithmQuilbo::PowerStateSwitchingTestAlgorithmQuilbo(
    const boost::shared_ptr<LogicalProcessorDeviceOperationsMap>& deviceOperations,
    const boost::shared_ptr<TimeOperations>& timeOperations, const Tavo::Tavo_OperationsPtr& tavoOperations,
    const StressAlgorithmPtr& stressAlgorithm, const boost::shared_ptr<ThreadOperations>& threadOperations,
    OwedSettings& owedSettings, UINT32 benchmarkInSeconds, UINT32 delayInMilliseconds)
    : deviceOperations(deviceOperations),
      timeOperations(timeOperations),
      tavoOperations(tavoOperations),
      stressAlgorithm(stressAlgorithm),
      threadOperations(threadOperations),
      owedSettings(owedSettings),
      benchmarkInSeconds(benchmarkInSeconds),
      delayInMilliseconds(delayInMilliseconds),
      powerRegulator(powerRegulatorOf(tavoOperations)) {}

EventStatus PowerStateSwitchingTestAlgorithmQuilbo::execute(UI_Facade& facade) {
    return owedSettings.runAndRestore(facade, [&](EventStatus& status) { verify(facade, status); });
}

void PowerStateSwitchingTestAlgorithmQuilbo::verify(UI_Facade& facade, EventStatus& status) {
    heatThresholdExceeded = false;
    facade.setProgressTotal(STEPS);
    log(QUILBO, ", Step 1: Save the processor power regulator setting.");
    status.append(owedSettings.save(powerRegulator));
    if (status.hasFailureEvents()) return;
    facade.reportProgress(1);

    // Earlier heat explains nothing. A log that can't be cleared isn't watched, and is no reason to end.
    unwatched.clear();
    for (const auto& [processor, operations] : *deviceOperations)
        if (operations->resetHeatThresholdStatus().hasFailureEvents()) unwatched.insert(processor);
    UINT32 samples = 0;
    const bool slowDown = measureSlowDown(
        facade, QUILBO, benchmarkInSeconds,
        [&](bool isFast) {
            // Slow runs are watched for twice as long.
            samples = isFast ? benchmarkInSeconds : 2 * benchmarkInSeconds;
            return switchTo(isFast ? Tavo::Max : Tavo::Min, status);
        },
        [&](UINT64 loops) { return exerciseWatched(loops, samples); });
    if (slowDown || status.hasFailureEvents()) return;
    if (heatThresholdExceeded) {
        status.append(Evt::heatTriggeredProcessorThrottling);
    } else {
        // A reason is the same event with a detail.
        const EventStatus reasons = tavoOperations->getProchotReasons();
        if (!reasons.hasEventWithKeyOf(Evt::powerStateTransitionFailure))
            status.append(Evt::powerStateTransitionFailure);
        status.append(reasons);
    }
}

bool PowerStateSwitchingTestAlgorithmQuilbo::switchTo(Tavo::ProcessorPowerRegulatorSetting setting,
                                                      EventStatus& status) {
    status.append(owedSettings.change(powerRegulator, nameOf(setting)));
    if (status.hasFailureEvents()) return false;
    timeOperations->sleepMilliseconds(delayInMilliseconds);
    return true;
}

StressAlgorithm::Durations PowerStateSwitchingTestAlgorithmQuilbo::exerciseWatched(UINT64 loops,
                                                                                   UINT32 samples) {
    StressAlgorithm::Durations elapsed;
    CompanionThreads threads(*threadOperations);
    threads.launch([&] { monitorThread(samples, threads); });
    threads.launch([&] { stressAlgorithm->performTimedExerciseRef(loops, elapsed); });
    threads.join();
    return elapsed;
}

void PowerStateSwitchingTestAlgorithmQuilbo::monitorThread(UINT32 samples, const CompanionThreads& threads) {
    bool isExceeded = false;
    float lastVoltage = 0.0f;
    for (UINT32 sample = 1; sample <= samples && !threads.hasFailed(); ++sample) {
        timeOperations->sleepMilliseconds(1000);
        float voltage = 0.0f;
        for (const auto& [processor, operations] : *deviceOperations) {
            const std::string time = timeOperations->getCurrentTime();
            operations->getPStateVoltage(voltage);
            if (!unwatched.count(processor)) operations->wasHeatThresholdExceeded(isExceeded);
            if (isExceeded) heatThresholdExceeded = true;
            if (isVoltageCloseEnough(voltage, lastVoltage)) continue;
            lastVoltage = voltage;
            dbg::info(0) << "Current p-state voltage for " << processor << " is " << voltage << " at " << time
                         << std::endl;
        }
    }
}

}  // namespace cpu
