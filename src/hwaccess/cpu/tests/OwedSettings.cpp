#include "hwaccess/cpu/tests/OwedSettings.h"

#include <algorithm>
#include <chrono>
#include <exception>
#include <iterator>

#include "events/Canceled.h"
#include "events/Evt.h"
#include "events/OperationGuard.h"
#include "foundation/OnScopeExit.h"

namespace cpu {

namespace {

constexpr char SIGNATURE[] = "EventStatus cpu::OwedSettings::pay()";
constexpr unsigned int PAUSE_BETWEEN_TRIES = 2000;
/// The host must end, also when a tool of the management processor hangs.
constexpr std::chrono::minutes LONGEST_WAIT_AT_EXIT(2);

typedef std::unique_lock<std::recursive_timed_mutex> Lock;

}  // namespace

EventStatus OwedSettings::runAndRestore(UI_Facade& facade, const boost::function<void(EventStatus&)>& steps) {
    if (isInTest.exchange(true)) return Evt::anotherTestChangesPower;
    const OnScopeExit end([this] {
        leaveServer();
        isInTest = false;
    });
    EventStatus status = payUnlessEnded();
    if (status.hasFailureEvents()) return status;
    debtor = OwningProcess();
    std::exception_ptr exception;
    try {
        steps(status);
        checkForExit();  // what was measured since tells nothing
    } catch (...) {
        exception = std::current_exception();
    }
    // One failure is enough: the report tells what stays changed.
    const EventStatus unpaid = payUnlessEnded();
    if (!status.hasFailureEvents()) status.append(unpaid);
    if (exception) {
        facade.reportEventStatus(status);
        std::rethrow_exception(exception);
    }
    return status;
}

EventStatus OwedSettings::save(const ServerSetting& setting) {
    const Lock lock(mutex);
    checkForExit();
    std::string original;
    const EventStatus status = setting.read(original);
    if (!status.hasFailureEvents()) debts.emplace(setting.name, Debt{setting, original});
    return status;
}

EventStatus OwedSettings::change(const ServerSetting& setting, const std::string& value) {
    const Lock lock(mutex);
    watchExit();  // first, since the host may exit on another thread meanwhile
    checkForExit();
    Debt& debt = debts.at(setting.name);
    debt.note(value);
    debt.isUnread = true;
    const EventStatus status = setting.write(value);
    debt.readBack();
    return status;
}

bool OwedSettings::ignoresChange(const ServerSetting& setting) {
    const Lock lock(mutex);
    checkForExit();
    const Debt& debt = debts.at(setting.name);
    std::string present;
    return debt.ours.size() > 1 && !setting.read(present).hasFailureEvents() && present == debt.original;
}

bool OwedSettings::isOverruled(const ServerSetting& setting) {
    const Lock lock(mutex);
    checkForExit();
    std::string present;
    return !setting.read(present).hasFailureEvents() && present != debts.at(setting.name).present;
}

void OwedSettings::checkForExit() const {
    if (hasEnded) throw Canceled();
}

EventStatus OwedSettings::pay() {
    const Lock lock(mutex);
    if (isInTest || debts.empty()) return EventStatus();
    const OnScopeExit end([this] { leaveServer(); });
    return payUnlessEnded();
}

EventStatus OwedSettings::payUnlessEnded() {
    const Lock lock(mutex);
    // The thread that ends the process sees to it.
    return hasEnded ? EventStatus() : payAll();
}

EventStatus OwedSettings::payAll() {
    if (!serverLock->take()) return Evt::anotherTestChangesPower;
    std::erase_if(debts, [](const auto& entry) { return entry.second.ours.size() == 1; });
    unsigned int attempt = 1;
    const auto hasTriesLeft = [&](const auto& entry) {
        const Debt& debt = entry.second;
        return attempt == 1 || (debt.setting.tries >= attempt && !debt.isOfMissingProcessor());
    };
    for (; std::any_of(debts.begin(), debts.end(), hasTriesLeft); ++attempt) {
        if (attempt > 1) timeOperations->sleepMilliseconds(PAUSE_BETWEEN_TRIES);
        for (auto entry = debts.begin(); entry != debts.end();) {
            Debt& debt = entry->second;
            if (hasTriesLeft(*entry)) tryToPay(debt, attempt == debt.setting.tries);
            entry = debt.failure.hasFailureEvents() ? std::next(entry) : debts.erase(entry);
        }
    }
    EventStatus status;
    for (auto& [name, debt] : debts) {
        // The test during which a processor disappears must not pass.
        if (debt.isFresh || !debt.isOfMissingProcessor()) status.append(debt.failure);
        debt.isFresh = false;
    }
    return status;
}

void OwedSettings::tryToPay(Debt& debt, bool isLastTry) {
    debt.failure = guardOperation(SIGNATURE, [&](EventStatus& status) {
        if (!debt.isFresh) {
            std::string present;
            status = debt.setting.read(present);
            if (status.hasFailureEvents()) {
                // A write can make it readable again: that of a management library that has refused one.
                if (!isLastTry) return;
            } else if (!debt.isUnread && !debt.setting.movesByItself && !debt.ours.count(present)) {
                return;  // what somebody has chosen since stays
            }
        }
        status = debt.setting.write(debt.original);
    });
    if (!isLastTry || !debt.failure.hasFailureEvents()) return;
    // The original may be in force all the same: the answer was lost, or the setting never changed. Asked
    // earlier, a slow server could still tell the value before the test.
    EventStatus unread;
    guardOperation(SIGNATURE, unread, [&] {
        if (debt.readBack() && debt.present == debt.original) debt.failure = EventStatus();
    });
}

void OwedSettings::leaveServer() {
    const Lock lock(mutex);
    if (std::all_of(debts.begin(), debts.end(),
                    [](const auto& entry) { return entry.second.isOfMissingProcessor(); }))
        serverLock->release();
}

EventStatus OwedSettings::getReport() const {
    const Lock lock(mutex);
    if (isInTest || debts.empty()) return EventStatus();
    Event event = Evt::serverStaysChanged;
    for (const auto& [name, debt] : debts)
        event.addDetail(debt.setting.message % debt.present % debt.original);
    return event;
}

void OwedSettings::payAtExit() {
    hasEnded = true;
    // A forked child owes nothing, and must not wait for a thread that only its parent has.
    if (!debtor.isThisOne()) return;
    const Lock lock(mutex, LONGEST_WAIT_AT_EXIT);
    if (!lock) return;
    try {
        if (!debts.empty()) payAll();  // else another host's test would be refused for a moment
    } catch (...) {
        // Nobody is left to hear of it.
    }
    debts.clear();
    serverLock->release();
}

void OwedSettings::Debt::note(const std::string& value) {
    present = value;
    ours.insert(value);
}

bool OwedSettings::Debt::readBack() {
    std::string value;
    if (setting.read(value).hasFailureEvents()) return false;
    note(value);
    isUnread = false;
    return true;
}

bool OwedSettings::Debt::isOfMissingProcessor() const {
    return failure.hasEventWithKeyOf(Evt::logicalProcessorMissing);
}

}  // namespace cpu
