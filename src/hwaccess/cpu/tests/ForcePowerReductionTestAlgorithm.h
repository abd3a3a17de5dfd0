// Whether the processors give up power when the management processor imposes its lowest power cap.
#pragma once

#include "hwaccess/cpu/DeviceOperations.h"
#include "hwaccess/cpu/tests/PowerSettings.h"
#include "hwaccess/cpu/tests/StressAlgorithm.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"
#include "hwaccess/cpu/tests/TestAlgorithmVerifier.h"

namespace cpu {

class ForcePowerReductionTestAlgorithm : public TestAlgorithm {
public:
    explicit ForcePowerReductionTestAlgorithm(const TestAlgorithmVerifierPtr& verifier)
        : verifier(verifier) {}
    void run(UI_Facade& facade) override;

private:
    TestAlgorithmVerifierPtr verifier;
};

/// Makes the verifier that the system configuration names for the server.
class ForcePowerReductionTestAlgorithmVerifierFactory {
public:
    ForcePowerReductionTestAlgorithmVerifierFactory(
        const std::string& verificationMethod, const StressAlgorithmPtr& stressAlgorithm,
        const Tavo::Tavo_OperationsPtr& tavoOperations,
        const boost::shared_ptr<ThreadOperations>& threadOperations,
        const boost::shared_ptr<TimeOperations>& timeOperations,
        const LogicalProcessorDeviceOperationsMap& deviceOperations, OwedSettings& owedSettings)
        : verificationMethod(verificationMethod),
          stressAlgorithm(stressAlgorithm),
          tavoOperations(tavoOperations),
          threadOperations(threadOperations),
          timeOperations(timeOperations),
          deviceOperations(deviceOperations),
          owedSettings(owedSettings) {}
    /// Throws std::runtime_error for a method that nobody knows.
    TestAlgorithmVerifierPtr createVerifier() const;

private:
    std::string verificationMethod;
    StressAlgorithmPtr stressAlgorithm;
    Tavo::Tavo_OperationsPtr tavoOperations;
    boost::shared_ptr<ThreadOperations> threadOperations;
    boost::shared_ptr<TimeOperations> timeOperations;
    LogicalProcessorDeviceOperationsMap deviceOperations;
    OwedSettings& owedSettings;
};

/// Each processor must say that it was throttled under the lowest cap, and none without it.
class ForcePowerReductionTestAlgorithmVerifierProcHot : public TestAlgorithmVerifier {
public:
    ForcePowerReductionTestAlgorithmVerifierProcHot(
        const StressAlgorithmPtr& stressAlgorithm,
        const LogicalProcessorDeviceOperationsMap& deviceOperations,
        const Tavo::Tavo_OperationsPtr& tavoOperations, OwedSettings& owedSettings);
    EventStatus execute(UI_Facade& facade) override;
    EventStatus resetThrottledStatus();
    /// Of all processors, whatever fails.
    EventStatus verifyThrottledStatus(bool isThrottlingExpected);

private:
    void verify(UI_Facade& facade, EventStatus& status, bool& hasStressed);

    const StressAlgorithmPtr stressAlgorithm;
    const LogicalProcessorDeviceOperationsMap deviceOperations;
    const Tavo::Tavo_OperationsPtr tavoOperations;
    OwedSettings& owedSettings;
    const ServerSetting powerCap;
    EventStatus lastVerdict;  // of an attempt that came to its stress
};

/// The power controller of the system board must count throttling under the lowest cap.
class ForcePowerReductionTestAlgorithmVerifierPowerPIC : public TestAlgorithmVerifier {
public:
    ForcePowerReductionTestAlgorithmVerifierPowerPIC(
        const StressAlgorithmPtr& stressAlgorithm, const Tavo::Tavo_OperationsPtr& tavoOperations,
        const boost::shared_ptr<ThreadOperations>& threadOperations,
        const boost::shared_ptr<TimeOperations>& timeOperations, OwedSettings& owedSettings);
    EventStatus execute(UI_Facade& facade) override;

private:
    EventStatus saveConfiguration();
    EventStatus setPowerLimit();
    EventStatus preStressSetup();
    EventStatus stressSystem();
    EventStatus verifyPowerReduction();
    EventStatus readCounters();

    const StressAlgorithmPtr stressAlgorithm;
    const Tavo::Tavo_OperationsPtr tavoOperations;
    const boost::shared_ptr<ThreadOperations> threadOperations;
    const boost::shared_ptr<TimeOperations> timeOperations;
    OwedSettings& owedSettings;
    const ServerSetting powerRegulator;
    const ServerSetting powerCap;
    UINT32 minimumPowerCap = 0;
    // Of the power-cap duty cycle the low word decides; the others are logged.
    UINT16 averagePowerCount = 0;
    UINT16 dutyCycleHighWord = 0;
    UINT16 dutyCycleLowWord = 0;
};

}  // namespace cpu
