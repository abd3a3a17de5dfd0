// Whether the processors really get slower when their power regulation says so.
#pragma once

#include <atomic>

#include "hwaccess/cpu/DeviceOperations.h"
#include "hwaccess/cpu/tests/CompanionThreads.h"
#include "hwaccess/cpu/tests/PerformanceMeasurement.h"
#include "hwaccess/cpu/tests/PowerSettings.h"
#include "hwaccess/cpu/tests/ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"
#include "hwaccess/cpu/tests/TestAlgorithmVerifier.h"
#include "mgmt/Tavo_Operations.h"

namespace cpu {

class PowerStateSwitchingTestAlgorithm : public TestAlgorithm {
public:
    explicit PowerStateSwitchingTestAlgorithm(const TestAlgorithmVerifierPtr& verifier)
        : verifier(verifier) {}
    void run(UI_Facade& facade) override;

private:
    TestAlgorithmVerifierPtr verifier;
};

/// Switches through the kernel's frequency control.
class PowerStateSwitchingTestAlgorithmCPUFreq : public TestAlgorithmVerifier {
public:
    PowerStateSwitchingTestAlgorithmCPUFreq(
        const boost::shared_ptr<ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent>& governorControl,
        const StressAlgorithmPtr& stressAlgorithm, const boost::shared_ptr<TimeOperations>& timeOperations,
        OwedSettings& owedSettings, UINT32 benchmarkInSeconds, UINT32 delayInMilliseconds)
        : governorControl(governorControl),
          stressAlgorithm(stressAlgorithm),
          timeOperations(timeOperations),
          owedSettings(owedSettings),
          benchmarkInSeconds(benchmarkInSeconds),
          delayInMilliseconds(delayInMilliseconds) {}
    EventStatus execute(UI_Facade& facade) override;

private:
    void verify(UI_Facade& facade, EventStatus& status);
    /// False when that failed.
    bool switchTo(bool isFast, EventStatus& status);

    const boost::shared_ptr<ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent> governorControl;
    const StressAlgorithmPtr stressAlgorithm;
    const boost::shared_ptr<TimeOperations> timeOperations;
    OwedSettings& owedSettings;
    const UINT32 benchmarkInSeconds;
    const UINT32 delayInMilliseconds;
};

/// Switches the management processor's power regulator, and watches the processors' heat meanwhile.
class PowerStateSwitchingTestAlgorithmQuilbo : public TestAlgorithmVerifier {
public:
    PowerStateSwitchingTestAlgorithmQuilbo(
        const boost::shared_ptr<LogicalProcessorDeviceOperationsMap>& deviceOperations,
        const boost::shared_ptr<TimeOperations>& timeOperations,
        const Tavo::Tavo_OperationsPtr& tavoOperations, const StressAlgorithmPtr& stressAlgorithm,
        const boost::shared_ptr<ThreadOperations>& threadOperations, OwedSettings& owedSettings,
        UINT32 benchmarkInSeconds, UINT32 delayInMilliseconds);
    EventStatus execute(UI_Facade& facade) override;

private:
    void verify(UI_Facade& facade, EventStatus& status);
    /// False when that failed.
    bool switchTo(Tavo::ProcessorPowerRegulatorSetting setting, EventStatus& status);
    StressAlgorithm::Durations exerciseWatched(UINT64 loops, UINT32 samples);
    void monitorThread(UINT32 samples, const CompanionThreads& threads);

    const boost::shared_ptr<LogicalProcessorDeviceOperationsMap> deviceOperations;
    const boost::shared_ptr<TimeOperations> timeOperations;
    const Tavo::Tavo_OperationsPtr tavoOperations;
    const StressAlgorithmPtr stressAlgorithm;
    const boost::shared_ptr<ThreadOperations> threadOperations;
    OwedSettings& owedSettings;
    const UINT32 benchmarkInSeconds;
    const UINT32 delayInMilliseconds;
    const ServerSetting powerRegulator;
    std::atomic<bool> heatThresholdExceeded = false;
};

}  // namespace cpu
