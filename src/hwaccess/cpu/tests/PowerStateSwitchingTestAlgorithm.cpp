#include "hwaccess/cpu/tests/PowerStateSwitchingTestAlgorithm.h"

#include <cmath>

#include "events/Evt.h"
#include "foundation/Debugger.h"
#include "os/OnScopeExit.h"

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

    log(CPUFREQ, ", Step 2: Set processor power regulator setting to high power mode.");
    governorControl->SetGlobalMaxFrequency();
    status = governorControl->getEventStatus();
    if (status.hasFailureEvents()) return;
    timeOperations->sleepMilliseconds(delayInMilliseconds);
    facade.reportProgress(2);

    log(CPUFREQ, ", Step 3: Time the duration of a stress exercise in high power mode for benchmarking.");
    PerformanceMeasurement measurement(CPUFREQ, benchmarkInSeconds, [this](UINT64 loops) {
        return stressAlgorithm->performTimedExercise(loops);
    });
    measurement.benchmark();
    facade.reportProgress(3);

    log(CPUFREQ, ", Step 4: Time the duration of a stress exercise in high performance mode.");
    measurement.runAtHighPerformance();
    facade.reportProgress(4);

    log(CPUFREQ, ", Step 5: Set processor power regulator setting to low performance mode.");
    governorControl->SetGlobalMinFrequency();
    status = governorControl->getEventStatus();
    if (status.hasFailureEvents()) return;
    timeOperations->sleepMilliseconds(delayInMilliseconds);
    facade.reportProgress(5);

    log(CPUFREQ, ", Step 6: Time the duration of a stress exercise in low performance mode.");
    measurement.runAtLowPerformance();
    facade.reportProgress(6);

    if (measurement.isDifferenceSignificant())
        facade.reportProgress(7);
    else
        status.append(Evt::powerStateTransitionFailure);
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

    log(QUILBO, ", Step 2: Set processor power regulator setting to high power mode.");
    if (!switchTo(Tavo::Max, status)) return;
    facade.reportProgress(2);

    log(QUILBO, ", Step 3: Time the duration of a stress exercise in high power mode for benchmarking.");
    // The slow run is watched for twice as long.
    UINT32 samples = benchmarkInSeconds;
    PerformanceMeasurement measurement(QUILBO, benchmarkInSeconds,
                                       [&](UINT64 loops) { return exerciseWatched(loops, samples); });
    measurement.benchmark();
    facade.reportProgress(3);

    log(QUILBO, ", Step 4: Time the duration of a stress exercise in high performance mode.");
    measurement.runAtHighPerformance();
    facade.reportProgress(4);

    log(QUILBO, ", Step 5: Set processor power regulator setting to low performance mode.");
    if (!switchTo(Tavo::Min, status)) return;
    facade.reportProgress(5);

    log(QUILBO, ", Step 6: Time the duration of a stress exercise in low performance mode.");
    samples *= 2;
    measurement.runAtLowPerformance();
    facade.reportProgress(6);

    if (measurement.isDifferenceSignificant()) {
        facade.reportProgress(7);
    } else if (heatThresholdExceeded) {
        status.append(Evt::heatTriggeredProcessorThrottling);
    } else {
        status.append(tavoOperations->getProchotReasons());
        if (!status.hasFailureEvents()) status.append(Evt::powerStateTransitionFailure);
    }
}

bool PowerStateSwitchingTestAlgorithmQuilbo::switchTo(Tavo::ProcessorPowerRegulatorSetting setting,
                                                      EventStatus& status) {
    status.append(owedSettings.change({powerRegulator}, nameOf(setting)));
    if (status.hasFailureEvents()) return false;
    timeOperations->sleepMilliseconds(delayInMilliseconds);
    return true;
}

StressAlgorithm::Duration PowerStateSwitchingTestAlgorithmQuilbo::exerciseWatched(UINT64 loops,
                                                                                  UINT32 samples) {
    StressAlgorithm::Duration elapsed;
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
            operations->wasHeatThresholdExceeded(isExceeded);
            if (isExceeded) heatThresholdExceeded = true;
            if (isVoltageCloseEnough(voltage, lastVoltage)) continue;
            lastVoltage = voltage;
            dbg::info(0) << "Current p-state voltage for " << processor << " is " << voltage << " at " << time
                         << std::endl;
        }
    }
}

}  // namespace cpu
