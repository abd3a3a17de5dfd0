#include "hwaccess/cpu/tests/ThrottleCheckTestAlgorithm.h"

#include <algorithm>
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
    if (!hotProcessors.empty()) {
        // It has rested since. That it stays cool now would prove nothing.
        log(", A processor became too hot in an earlier attempt.");
        facade.reportEvent(addSockets(Evt::heatTriggeredProcessorThrottling, hotProcessors));
        return;
    }
    facade.reportEventStatus(
        owedSettings.runAndRestore(facade, [&](EventStatus& status) { check(facade, status); }));
}

void ThrottleCheckTestAlgorithm::check(UI_Facade& facade, EventStatus& status) {
    samples.clear();
    speedUpPowerRegulator(status);
    if (!prepareHeatThresholds(status)) return;

    log(", Perform stress.");
    bool wasFullLoad = true;
    CompanionThreads threads(threadOperations);
    threads.launch([&] { wasFullLoad = performStress(facade, threads); });
    threads.launch([&] { monitorThread(threads); });
    threads.wait();
    // The stress can last longer than the monitor. The records tell all that has happened since the last
    // look, so only this one must succeed.
    const EventStatus lastLook = takeSamples();
    logSamples();

    log(", Verify heat threshold after stressing.");
    if (!hotProcessors.empty())
        status.append(addSockets(Evt::heatTriggeredProcessorThrottling, hotProcessors));
    else if (!wasFullLoad)
        status.append(Evt::loadInterrupted);
    status.append(lastLook.getEventsByCategory(EventCategorySet(FAILURE)));
    threads.join();  // last: what ended the stress must not hide what it has shown
}

void ThrottleCheckTestAlgorithm::speedUpPowerRegulator(EventStatus& status) {
    if (isPexa100) {
        log(", Pexa100 platform detected. Skipping Tavo power regulator setting operations.");
        return;
    }
    log(", Setup an object that will set the power regulator to static hi-performance mode, restoring "
        "previous setting when it leaves scope.");
    EventStatus events;
    guardOperation("void cpu::ThrottleCheckTestAlgorithm::speedUpPowerRegulator(EventStatus&)", events, [&] {
        const auto guard = tavoOperations->createProcessorPowerRegulatorSettingSetAndRestore();
        guard->release();  // the owed settings put it back, also when the host exits
        const ServerSetting powerRegulator = powerRegulatorOf(guard);
        events.append(owedSettings.save(powerRegulator));
        if (!events.hasFailureEvents()) events.append(owedSettings.change(powerRegulator, nameOf(Tavo::Max)));
    });
    if (!events.hasFailureEvents()) status.append(events);
}

bool ThrottleCheckTestAlgorithm::prepareHeatThresholds(EventStatus& status) {
    log(", Reset initial heat threshold status.");
    for (const auto& [processor, operations] : deviceOperations) {
        status.append(operations->resetHeatThresholdStatus());
        if (status.hasFailureEvents()) return false;  // a kernel that refuses one refuses all
    }

    log(", Verify heat threshold not already occuring.");
    std::set<UINT64> hotBefore;
    std::set<UINT64> unwatched;
    for (const auto& [processor, operations] : deviceOperations) {
        bool isExceeded = false;
        const EventStatus look = operations->wasHeatThresholdExceeded(isExceeded);
        if (look.hasEventWithKeyOf(Evt::heatNotRecorded))
            unwatched.insert(processor);
        else
            status.append(look);
        if (status.hasFailureEvents()) break;
        if (isExceeded) hotBefore.insert(processor);
    }
    if (!unwatched.empty()) status.append(addSockets(Evt::heatNotRecorded, unwatched));
    if (!hotBefore.empty()) {
        status.append(addSockets(Evt::heatThresholdExceededPriorToTesting, hotBefore));
        status.append(addSockets(Evt::heatTriggeredProcessorThrottling, hotBefore));
    }
    return !status.hasFailureEvents();
}

bool ThrottleCheckTestAlgorithm::performStress(UI_Facade& facade, const CompanionThreads& threads) {
    std::set<UINT64> processors;
    for (const auto& [processor, operations] : deviceOperations) processors.insert(processor);
    const boost::posix_time::seconds length(SLICE_SECONDS);
    boost::posix_time::time_duration idle;
    const unsigned int slices = static_cast<unsigned int>(durationInMinutes * 60 / SLICE_SECONDS);
    stressAlgorithm->setPriority(LOW_PRIORITY);
    facade.setProgressTotal(slices);
    for (unsigned int slice = 1; slice <= slices && !threads.hasFailed(); ++slice) {
        const auto idleBefore = timeOperations.getIdleTime(processors);
        stressAlgorithm->foregroundStress(length);
        idle += timeOperations.getIdleTime(processors) - idleBefore;
        facade.reportProgress(slice);
    }
    // A limit on the host's processor time lets the processors rest, and stay cool.
    return idle * 10 <= length * static_cast<int>(slices * processors.size());
}

void ThrottleCheckTestAlgorithm::monitorThread(const CompanionThreads& threads) {
    const UINT64 count = durationInMinutes * 60 / SAMPLE_SECONDS;
    for (UINT64 sample = 1; sample <= count && !threads.hasFailed(); ++sample) {
        timeOperations.sleepMilliseconds(SAMPLE_SECONDS * 1000);
        takeSamples();
    }
}

EventStatus ThrottleCheckTestAlgorithm::takeSamples() {
    EventStatus status;
    for (const auto& [processor, operations] : deviceOperations) {
        bool isExceeded = false;
        UINT16 temperature = 0;
        status.append(operations->wasHeatThresholdExceeded(isExceeded));
        operations->getCurrentTemperature(temperature);
        samples.push_back({processor, isExceeded, temperature});
        if (!isExceeded) continue;
        hotProcessors.insert(processor);
        operations->resetHeatThresholdStatus();
    }
    return status;
}

Event ThrottleCheckTestAlgorithm::addSockets(Event event, const std::set<UINT64>& processors) const {
    for (const UINT64 processor : processors) {
        const UserMessage socket = finder->describeSocketOf(processor);
        const std::vector<UserMessage> known = event.getDetails();
        if (std::find(known.begin(), known.end(), socket) == known.end()) event.addDetail(socket);
    }
    return event;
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
