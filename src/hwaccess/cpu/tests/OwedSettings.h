// What the tests owe the server: the settings that they have changed and must put back.
//
//     EventStatus Verifier::execute(UI_Facade& facade) {
//         return owedSettings.runAndRestore(facade, [&](EventStatus& status) {
//             status.append(owedSettings.save(powerCap));
//             if (status.hasFailureEvents()) return;
//             status.append(owedSettings.change({powerCap}, "180"));
//         });
//     }
#pragma once

#include <boost/function.hpp>

#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "os/OwningProcess.h"
#include "os/TimeOperations.h"
#include "tc/UI_Facade.h"

namespace cpu {

/// The values of all settings are texts.
struct ServerSetting {
    std::string name;     // the same for all tests that change it
    UserMessage message;  // still lacks two parameters: the present value and the one before the test
    boost::function<EventStatus(std::string& value)> read;
    boost::function<EventStatus(const std::string& value)> write;
    unsigned int tries = 3;  // to put it back
};

/// One object serves all tests of the process, over restarts of the component too: a test that knows nothing
/// of the debts of an earlier one takes a changed setting for the original.
class OwedSettings : boost::noncopyable {
public:
    /// `watchExit` must have payAtExit() called when the process ends, before anything ends that exists when
    /// it is called.
    OwedSettings(const TimeOperationsPtr& timeOperations, const boost::function<void()>& watchExit)
        : timeOperations(timeOperations), watchExit(watchExit) {}

    /// Runs a test's steps, unless something can't be put back that an earlier test has left. Then puts back
    /// what they have changed. When an exception ends them, nobody sees the result: then it is reported here.
    EventStatus runAndRestore(UI_Facade& facade, const boost::function<void(EventStatus&)>& steps);

    // For the steps. Only what was saved can be changed.
    EventStatus save(const ServerSetting& setting);
    EventStatus change(const std::vector<ServerSetting>& settings, const std::string& value);
    /// For a setting that has been changed already.
    void takeOver(const ServerSetting& setting, const std::string& original, const std::string& value);

    /// Puts everything back. The result fails as long as something is owed.
    EventStatus pay();
    /// How often that was tried.
    unsigned int getPaymentCount() const { return paymentCount; }
    /// A warning that tells each setting that is still changed.
    EventStatus getReport() const;
    /// For the last time: then nothing is remembered, nor held any longer.
    void payAtExit();

private:
    struct Debt {
        ServerSetting setting;
        /// The original first, then what tests wrote and found. The present one is the last.
        std::vector<std::string> values;
        bool isFresh = true;       // the test that has changed it still runs
        EventStatus failure = {};  // of the last try

        void note(const std::string& value);
        bool isOwed() const;
    };

    static void tryToPay(Debt& debt, bool isLastTry);

    const TimeOperationsPtr timeOperations;
    const boost::function<void()> watchExit;
    /// The host may exit on another thread, or in a signal handler on this one. Free in its callback.
    mutable std::recursive_timed_mutex mutex;
    OwningProcess debtor;
    std::map<std::string, Debt> debts;
    unsigned int paymentCount = 0;
};

}  // namespace cpu
