#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "hwaccess/cpu/tests/CompanionThreads.h"
#include "hwaccess/cpu/tests/ForcePowerReductionTestAlgorithm.h"

namespace cpu {

namespace {

constexpr int RESET_SECONDS = 30;
constexpr unsigned int STRESS_SECONDS = 10;
constexpr UINT16 NOT_READ = 1000;

void log(const char* text) {
    dbg::info(0)
        << "virtual EventStatus cpu::ForcePowerReductionTestAlgorithmVerifierPowerPIC::execute(UI_Facade&)"
        << text << std::endl;
}

}  // namespace

ForcePowerReductionTestAlgorithmVerifierPowerPIC::ForcePowerReductionTestAlgorithmVerifierPowerPIC(
    const StressAlgorithmPtr& stressAlgorithm, const Tavo::Tavo_OperationsPtr& tavoOperations,
    const boost::shared_ptr<ThreadOperations>& threadOperations,
    const boost::shared_ptr<TimeOperations>& timeOperations, OwedSettings& owedSettings)
    : stressAlgorithm(stressAlgorithm),
      tavoOperations(tavoOperations),
      threadOperations(threadOperations),
      timeOperations(timeOperations),
      owedSettings(owedSettings),
      powerRegulator(powerRegulatorOf(tavoOperations)),
      powerCap(powerCapOf(tavoOperations)) {}

EventStatus ForcePowerReductionTestAlgorithmVerifierPowerPIC::execute(UI_Facade& facade) {
    typedef ForcePowerReductionTestAlgorithmVerifierPowerPIC Self;
    struct Step {
        const char* logText;
        EventStatus (Self::*action)();
    };
    constexpr Step STEPS[] = {
        {", Step 1: Save configuration.", &Self::saveConfiguration},
        {", Step 2: Set power limit", &Self::setPowerLimit},
        {", Step 3: Pre-Stress setup", &Self::preStressSetup},
        {", Step 4: Stress system", &Self::stressSystem},
        {", Step 5: Verify", &Self::verifyPowerReduction},
    };
    constexpr unsigned int RESTORING = std::size(STEPS) + 1;

    const EventStatus status = owedSettings.runAndRestore(facade, [&](EventStatus& status) {
        log(": INITIALIZATION");
        facade.setProgressTotal(RESTORING);
        for (unsigned int step = 0; step < std::size(STEPS); ++step) {
            log(STEPS[step].logText);
            status.append((this->*STEPS[step].action)());
            if (status.hasFailureEvents()) return;
            facade.reportProgress(step + 1);
        }
        log(", Step 6: Restore configuration");
    });
    if (!status.hasFailureEvents()) {
        facade.reportProgress(RESTORING);
        log(", NOTE: Exiting the test.");
    }
    return status;
}

EventStatus ForcePowerReductionTestAlgorithmVerifierPowerPIC::saveConfiguration() {
    // What keeps one from being read keeps the others, too: one failure is enough.
    EventStatus status = owedSettings.save(powerRegulator);
    if (!status.hasFailureEvents()) status.append(owedSettings.save(powerCap));
    if (!status.hasFailureEvents()) status.append(readLowestPowerCap(*tavoOperations, minimumPowerCap));
    dbg::info(0) << " Obtained minimum possible power cap setting: " << minimumPowerCap << " watts"
                 << std::endl;
    return status;
}

EventStatus ForcePowerReductionTestAlgorithmVerifierPowerPIC::setPowerLimit() {
    EventStatus status = owedSettings.change(powerRegulator, nameOf(Tavo::Max));
    dbg::info(0) << " Setting power cap to minimum possible setting: " << minimumPowerCap << " watts"
                 << std::endl;
    status.append(owedSettings.change(powerCap, std::to_string(minimumPowerCap)));
    return status;
}

EventStatus ForcePowerReductionTestAlgorithmVerifierPowerPIC::preStressSetup() {
    dbg::info(0) << " Waiting until the duty cycle of the power cap reads 0" << std::endl;
    averagePowerCount = dutyCycleHighWord = dutyCycleLowWord = NOT_READ;
    const auto timer = timeOperations->createElapsedTimer();
    while (true) {
        const EventStatus status = readCounters();
        // The counter decides before the time: another program can hold up its answer for longer than that.
        if (status.hasFailureEvents() || dutyCycleLowWord == 0) return status;
        if (timer->getElapsedDuration().total_seconds() > RESET_SECONDS)
            return Evt::averagePowerCapDutyCycleResetFailed;
    }
}

EventStatus ForcePowerReductionTestAlgorithmVerifierPowerPIC::stressSystem() {
    averagePowerCount = dutyCycleHighWord = NOT_READ;
    dutyCycleLowWord = 0;
    EventStatus status;
    CompanionThreads threads(*threadOperations);
    threads.launch([this] { stressAlgorithm->foregroundStress(boost::posix_time::seconds(STRESS_SECONDS)); });
    for (unsigned int poll = 0; poll < STRESS_SECONDS && !threads.hasFailed(); ++poll) {
        if (dutyCycleLowWord != 0 || status.hasFailureEvents()) break;
        timeOperations->sleepMilliseconds(1000);
        status.append(readCounters());
    }
    threads.join();
    return status;
}

EventStatus ForcePowerReductionTestAlgorithmVerifierPowerPIC::verifyPowerReduction() {
    if (dutyCycleLowWord != 0) return EventStatus();
    // The processors themselves weren't asked: the controller may be what fails.
    return judgeUnderPowerCap(Evt::processorThrottleStressTestFailed + Msg::powerControllerCountedNothing,
                              powerCap, owedSettings);
}

EventStatus ForcePowerReductionTestAlgorithmVerifierPowerPIC::readCounters() {
    const EventStatus status = explain(Evt::powerCountersNotRead, [this](EventStatus& status) {
        status = tavoOperations->getAveragePowerCount(averagePowerCount);
        if (!status.hasFailureEvents())
            status.append(tavoOperations->getAveragePowerCapDutyCycleMSW(dutyCycleHighWord));
        if (!status.hasFailureEvents())
            status.append(tavoOperations->getAveragePowerCapDutyCycleLSW(dutyCycleLowWord));
    });
    dbg::info(0) << " averagePowerCount is " << averagePowerCount << std::endl;
    dbg::info(0) << " averagePowerCapDutyCycleMSW is " << dutyCycleHighWord << std::endl;
    dbg::info(0) << " averagePowerCapDutyCycleLSW is " << dutyCycleLowWord << std::endl;
    return status;
}

}  // namespace cpu
