#include "events/Evt.h"
#include "foundation/Debugger.h"
#include "foundation/OnScopeExit.h"
#include "hwaccess/cpu/tests/ForcePowerReductionTestAlgorithm.h"

namespace cpu {

namespace {

const boost::posix_time::time_duration STRESS_DURATION = boost::posix_time::milliseconds(500);

void log(const char* text) {
    dbg::info(0)
        << "virtual EventStatus cpu::ForcePowerReductionTestAlgorithmVerifierProcHot::execute(UI_Facade&)"
        << text << std::endl;
}

}  // namespace

ForcePowerReductionTestAlgorithmVerifierProcHot::ForcePowerReductionTestAlgorithmVerifierProcHot(
    const StressAlgorithmPtr& stressAlgorithm, const LogicalProcessorDeviceOperationsMap& deviceOperations,
    const Tavo::Tavo_OperationsPtr& tavoOperations, OwedSettings& owedSettings)
    : stressAlgorithm(stressAlgorithm),
      deviceOperations(deviceOperations),
      tavoOperations(tavoOperations),
      owedSettings(owedSettings),
      powerCap(powerCapOf(tavoOperations)) {}

EventStatus ForcePowerReductionTestAlgorithmVerifierProcHot::execute(UI_Facade& facade) {
    bool hasStressed = false;
    // The records that the stress left aren't for the next test to find.
    const OnScopeExit end([&] {
        if (hasStressed) resetThrottledStatus();
    });
    return owedSettings.runAndRestore(facade,
                                      [&](EventStatus& status) { verify(facade, status, hasStressed); });
}

void ForcePowerReductionTestAlgorithmVerifierProcHot::verify(UI_Facade& facade, EventStatus& status,
                                                             bool& hasStressed) {
    log(": INITIALIZATION");
    facade.setProgressTotal(7);

    log(", Step 1: Save the initial power cap setting, so we can restore it.");
    status.append(owedSettings.save(powerCap));
    if (status.hasFailureEvents()) return;
    facade.reportProgress(1);

    log(", Step 2: Reset the throttled status of all logical processors in the package.");
    status.append(resetThrottledStatus());
    if (status.hasFailureEvents()) return;
    facade.reportProgress(2);

    log(", Step 3: Preliminary stress - processors should not throttle here; test fails if any do.");
    hasStressed = true;
    stressAlgorithm->foregroundStress(STRESS_DURATION);
    status.append(verifyThrottledStatus(false));
    if (status.hasFailureEvents()) return;
    facade.reportProgress(3);

    log(", Step 4: Obtain the minimum power cap value that can be set.");
    UINT32 minimum = 0;
    status.append(readLowestPowerCap(*tavoOperations, minimum));
    dbg::info(0) << " Obtained minimum possible power cap setting: " << minimum << " watts" << std::endl;
    if (status.hasFailureEvents()) return;
    facade.reportProgress(4);

    log(", Step 5: Set the power cap to the minimum.");
    dbg::info(0) << " Setting power cap to minimum possible setting: " << minimum << " watts" << std::endl;
    status.append(owedSettings.change(powerCap, std::to_string(minimum)));
    if (status.hasFailureEvents()) return;
    facade.reportProgress(5);

    log(", Step 6: Stress again - this time processors should throttle; test fails if any do not.");
    stressAlgorithm->foregroundStress(STRESS_DURATION);
    status.append(judgeUnderPowerCap(verifyThrottledStatus(true), powerCap, owedSettings));
    if (status.hasFailureEvents()) return;
    facade.reportProgress(6);
}

EventStatus ForcePowerReductionTestAlgorithmVerifierProcHot::resetThrottledStatus() {
    EventStatus status;
    for (const auto& [processor, operations] : deviceOperations) {
        status.append(operations->resetProcessorThrottledStatus());
        if (status.hasFailureEvents()) break;  // a kernel that refuses one refuses all
    }
    return status;
}

EventStatus ForcePowerReductionTestAlgorithmVerifierProcHot::verifyThrottledStatus(
    bool isThrottlingExpected) {
    EventStatus status;
    for (const auto& [processor, operations] : deviceOperations) {
        bool isThrottled = false;
        status.append(operations->hasProcessorThrottled(isThrottled));
        if (isThrottled != isThrottlingExpected)
            status.append(isThrottlingExpected ? Evt::processorThrottleStressTestFailed
                                               : Evt::heatTriggeredPrematureProcessorThrottling);
    }
    return status;
}

}  // namespace cpu
