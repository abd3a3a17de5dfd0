// Whether the processors bear full load for a time without getting so hot that they slow down.
#pragma once

#include <set>
#include <vector>

#include "hwaccess/cpu/DeviceOperations.h"
#include "hwaccess/cpu/discovery/ProcessorPackageInformationFinder.h"
#include "hwaccess/cpu/tests/CompanionThreads.h"
#include "hwaccess/cpu/tests/PowerSettings.h"
#include "hwaccess/cpu/tests/StressAlgorithm.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"
#include "mgmt/Tavo_Operations.h"

namespace cpu {

/// One look at one processor.
struct ThrottlingDetail {
    UINT64 logicalProcessor;
    bool hasThrottled;
    UINT16 currentTemperature;
};

class ThrottleCheckTestAlgorithm : public TestAlgorithm {
public:
    ThrottleCheckTestAlgorithm(ThreadOperations& threadOperations, const StressAlgorithmPtr& stressAlgorithm,
                               const LogicalProcessorDeviceOperationsMap& deviceOperations,
                               const boost::shared_ptr<ProcessorPackageInformationFinder>& finder,
                               const Tavo::Tavo_OperationsPtr& tavoOperations, TimeOperations& timeOperations,
                               OwedSettings& owedSettings, UINT64 durationInMinutes, bool isPexa100)
        : threadOperations(threadOperations),
          stressAlgorithm(stressAlgorithm),
          deviceOperations(deviceOperations),
          finder(finder),
          tavoOperations(tavoOperations),
          timeOperations(timeOperations),
          owedSettings(owedSettings),
          durationInMinutes(durationInMinutes),
          isPexa100(isPexa100) {}

    void run(UI_Facade& facade) override;

private:
    void check(UI_Facade& facade, EventStatus& status);

    /// For as long as the test runs. A server where that can't be had is tested as it is.
    void speedUpPowerRegulator(EventStatus& status);

    /// False when a processor is too hot, or can't be asked, before anything has begun.
    bool prepareHeatThresholds(EventStatus& status);

    // The two threads of the stress.
    /// Whether the processors had full load, all but a tenth of the time.
    bool performStress(UI_Facade& facade, const CompanionThreads& threads);
    void monitorThread(const CompanionThreads& threads);
    /// Of all processors; clears the records that are set.
    EventStatus takeSamples();
    /// Adds the processors' sockets, each once.
    Event addSockets(Event event, const std::set<UINT64>& processors) const;
    void logSamples() const;

    ThreadOperations& threadOperations;
    const StressAlgorithmPtr stressAlgorithm;
    const LogicalProcessorDeviceOperationsMap deviceOperations;
    const boost::shared_ptr<ProcessorPackageInformationFinder> finder;
    const Tavo::Tavo_OperationsPtr tavoOperations;
    TimeOperations& timeOperations;
    OwedSettings& owedSettings;
    const UINT64 durationInMinutes;
    const bool isPexa100;

    /// Under load, in any attempt.
    std::set<UINT64> hotProcessors;
    std::vector<ThrottlingDetail> samples;  // of one attempt
};

}  // namespace cpu
