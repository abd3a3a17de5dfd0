#include "hwaccess/cpu/tests/ThrottleCheckTestAlgorithm.h"

#include <iomanip>

#include "events/Evt.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"

namespace cpu {

namespace {

constexpr UINT64 SLICE_SECONDS = 15;
constexpr UINT64 SAMPLE_SECONDS = 5;

void log(const char* text) {
    dbg::info(0) << "virtual void cpu::ThrottleCheckTestAlgorithm::run(UI_Facade&)" << text << std::endl;
}

}  // namespace

void ThrottleCheckTestAlgorithm::run(UI_Facade& facade) {
    facade.reportEventStatus(
        owedSettings.runAndRestore(facade, [&](EventStatus& status) { check(facade, status); }));
}

void ThrottleCheckTestAlgorithm::check(UI_Facade& facade, EventStatus& status) {
    wasHeatThresholdExceeded = false;
    samples.clear();
    unwatched.clear();
    speedUpPowerRegulator(status);
    if (!prepareHeatThresholds(status)) return;

    log(", Perform stress.");
    for (const auto& [processor, operations] : deviceOperations) unwatched[processor];
    CompanionThreads threads(threadOperations);
    threads.launch([&] { performStress(facade, threads); });
    threads.launch([&] { monitorThread(threads); });
    threads.join();
    logSamples();

    log(", Verify heat threshold after stressing.");
    if (wasHeatThresholdExceeded) status.append(Evt::heatTriggeredProcessorThrottling);
    for (const auto& [processor, lastEvents] : unwatched) status.append(lastEvents);
}

void ThrottleCheckTestAlgorithm::speedUpPowerRegulator(EventStatus& status) {
    if (isPexa100) {
        log(", Pexa100 platform detected. Skipping Tavo power regulator setting operations.");
        return;
    }
    log(", Setup an object that will set the power regulator to static hi-performance mode, restoring "
        "previous "
        "setting when it leaves scope.");
    EventStatus events;
    guardOperation("void cpu::ThrottleCheckTestAlgorithm::speedUpPowerRegulator(EventStatus&)", events, [&] {
        const auto guard = tavoOperations->createProcessorPowerRegulatorSettingSetAndRestore(Tavo::Max);
        events.append(guard->getEventStatus());
        const Tavo::ProcessorPowerRegulatorSetting original = guard->getOriginalSetting();
        if (original == Tavo::NoSetting) return;
        owedSettings.takeOver(powerRegulatorOf(guard), nameOf(original), nameOf(Tavo::Max));
        guard->release();
    });
    if (!events.hasFailureEvents()) status.append(events);
}

bool ThrottleCheckTestAlgorithm::prepareHeatThresholds(EventStatus& status) {
    log(", Reset initial heat threshold status.");
    for (const auto& [processor, operations] : deviceOperations)
        status.append(operations->resetHeatThresholdStatus());

    log(", Verify heat threshold not already occuring.");
    bool isExceeded = false;
    for (const auto& [processor, operations] : deviceOperations) {
        status.append(operations->wasHeatThresholdExceeded(isExceeded));
        if (status.hasFailureEvents()) return false;
        if (!isExceeded) continue;
        status.append(Evt::heatThresholdExceededPriorToTesting);
        status.append(Evt::heatTriggeredProcessorThrottling);
        return false;
    }
    return true;
}

void ThrottleCheckTestAlgorithm::performStress(UI_Facade& facade, const CompanionThreads& threads) {
    const unsigned int slices = static_cast<unsigned int>(durationInMinutes * 60 / SLICE_SECONDS);
    stressAlgorithm->setPriority(LOW_PRIORITY);
    facade.setProgressTotal(slices);
    for (unsigned int slice = 1; slice <= slices && !threads.hasFailed(); ++slice) {
        stressAlgorithm->foregroundStress(boost::posix_time::seconds(SLICE_SECONDS));
        facade.reportProgress(slice);
    }
}

void ThrottleCheckTestAlgorithm::monitorThread(const CompanionThreads& threads) {
    const UINT64 count = durationInMinutes * 60 / SAMPLE_SECONDS;
    for (UINT64 sample = 1; sample <= count && !threads.hasFailed(); ++sample) {
        timeOperations.sleepMilliseconds(SAMPLE_SECONDS * 1000);
        for (const auto& [processor, operations] : deviceOperations) {
            bool isExceeded = false;
            UINT16 temperature = 0;
            const EventStatus events = operations->wasHeatThresholdExceeded(isExceeded);
            operations->getCurrentTemperature(temperature);
            if (!events.hasFailureEvents())
                unwatched.erase(processor);
            else if (const auto found = unwatched.find(processor); found != unwatched.end())
                found->second = events;
            samples.push_back({processor, isExceeded, temperature});
            if (!isExceeded) continue;
            wasHeatThresholdExceeded = true;
            operations->resetHeatThresholdStatus();
        }
    }
}

void ThrottleCheckTestAlgorithm::logSamples() const {
    dbg::info(0) << "indexNumber "
                 << "logicalProcessor "
                 << "currentTemperature  "
                 << "hasThrottled " << std::endl;
    for (std::size_t index = 0; index < samples.size(); ++index) {
        const ThrottlingDetail& sample = samples[index];
        dbg::info(0) << std::setw(12) << index << std::setw(17) << sample.logicalProcessor << std::setw(20)
                     << sample.currentTemperature << std::setw(13) << (sample.hasThrottled ? "true" : "false")
                     << std::endl;
    }
}

}  // namespace cpu
