#include "hwaccess/cpu/tests/OwedSettings.h"

#include <algorithm>
#include <chrono>
#include <exception>
#include <iterator>

#include "events/Evt.h"
#include "events/OperationGuard.h"

namespace cpu {

namespace {

constexpr char SIGNATURE[] = "EventStatus cpu::OwedSettings::pay()";
constexpr unsigned int PAUSE_BETWEEN_TRIES = 2000;
/// The host must end, also when a tool of the management processor hangs.
constexpr std::chrono::minutes LONGEST_WAIT_AT_EXIT(2);

typedef std::unique_lock<std::recursive_timed_mutex> Lock;

}  // namespace

EventStatus OwedSettings::runAndRestore(UI_Facade& facade, const boost::function<void(EventStatus&)>& steps) {
    EventStatus status = pay();
    if (status.hasFailureEvents()) return status;
    debtor = OwningProcess();
    std::exception_ptr exception;
    try {
        steps(status);
    } catch (...) {
        exception = std::current_exception();
    }
    status.append(pay());
    if (exception) {
        facade.reportEventStatus(status);
        std::rethrow_exception(exception);
    }
    return status;
}

EventStatus OwedSettings::save(const ServerSetting& setting) {
    const Lock lock(mutex);
    std::string original;
    const EventStatus status = setting.read(original);
    if (!status.hasFailureEvents()) debts.emplace(setting.name, Debt{setting, {original}});
    return status;
}

EventStatus OwedSettings::change(const std::vector<ServerSetting>& settings, const std::string& value) {
    const Lock lock(mutex);
    EventStatus status;
    for (const ServerSetting& setting : settings) {
        Debt& debt = debts.at(setting.name);
        debt.note(value);
        status.append(setting.write(value));
        // A platform may round what it is given.
        std::string present;
        if (!setting.read(present).hasFailureEvents()) debt.note(present);
    }
    watchExit();
    return status;
}

void OwedSettings::takeOver(const ServerSetting& setting, const std::string& original,
                            const std::string& value) {
    const Lock lock(mutex);
    debts.emplace(setting.name, Debt{setting, {original, value}});
    watchExit();
}

EventStatus OwedSettings::pay() {
    const Lock lock(mutex);
    ++paymentCount;
    std::erase_if(debts, [](const auto& entry) { return !entry.second.isOwed(); });
    unsigned int attempt = 1;
    const auto hasTriesLeft = [&](const auto& entry) { return entry.second.setting.tries >= attempt; };
    for (; std::any_of(debts.begin(), debts.end(), hasTriesLeft); ++attempt) {
        if (attempt > 1) timeOperations->sleepMilliseconds(PAUSE_BETWEEN_TRIES);
        for (auto entry = debts.begin(); entry != debts.end();) {
            Debt& debt = entry->second;
            if (hasTriesLeft(*entry)) tryToPay(debt, attempt == debt.setting.tries);
            entry = debt.failure.hasFailureEvents() ? std::next(entry) : debts.erase(entry);
        }
    }
    EventStatus status;
    for (const auto& [name, debt] : debts) status.append(debt.failure);
    if (!debts.empty()) watchExit();
    return status;
}

void OwedSettings::tryToPay(Debt& debt, bool isLastTry) {
    std::string present;
    debt.failure = guardOperation(SIGNATURE, [&](EventStatus& status) {
        if (!debt.isFresh) {
            status = debt.setting.read(present);
            if (status.hasFailureEvents()) return;
            const bool isOurs =
                std::find(debt.values.begin(), debt.values.end(), present) != debt.values.end();
            if (!isOurs) return;  // somebody has chosen it since: it stays
        }
        status = debt.setting.write(debt.values.front());
    });
    if (!isLastTry || !debt.failure.hasFailureEvents()) return;
    debt.isFresh = false;
    // The original may be in force all the same: the answer was lost, or the setting never changed. Asked
    // earlier, a slow server could still tell the value before the test.
    EventStatus unread;
    guardOperation(SIGNATURE, unread, [&] {
        if (debt.setting.read(present).hasFailureEvents()) return;
        debt.note(present);
        if (present == debt.values.front()) debt.failure = EventStatus();
    });
}

EventStatus OwedSettings::getReport() const {
    const Lock lock(mutex);
    if (debts.empty()) return EventStatus();
    Event event = Evt::serverStaysChanged;
    for (const auto& [name, debt] : debts)
        event.addDetail(debt.setting.message % debt.values.back() % debt.values.front());
    return event;
}

void OwedSettings::payAtExit() {
    // A forked child owes nothing, and must not wait for a thread that only its parent has.
    if (!debtor.isThisOne()) return;
    const Lock lock(mutex, LONGEST_WAIT_AT_EXIT);
    if (!lock) return;
    try {
        pay();
    } catch (...) {
        // Nobody is left to hear of it.
    }
    debts.clear();
}

void OwedSettings::Debt::note(const std::string& value) {
    if (value != values.back()) values.push_back(value);
}

bool OwedSettings::Debt::isOwed() const {
    return std::count(values.begin(), values.end(), values.front()) != std::ssize(values);
}

}  // namespace cpu
