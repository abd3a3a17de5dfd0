// What the tests owe the server: the settings that they have changed and must put back.
//
//     EventStatus Verifier::execute(UI_Facade& facade) {
//         return owedSettings.runAndRestore(facade, [&](EventStatus& status) {
//             status.append(owedSettings.save(powerCap));
//             if (status.hasFailureEvents()) return;
//             status.append(owedSettings.change(powerCap, "180"));
//         });
//     }
#pragma once

#include <boost/function.hpp>

#include <atomic>
#include <map>
#include <mutex>
#include <set>
#include <string>

#include "events/UI_Facade.h"
#include "os/FileLock.h"
#include "os/OwningProcess.h"
#include "os/TimeOperations.h"

namespace cpu {

/// The values of all settings are texts.
struct ServerSetting {
    std::string name;     // the same for all tests that change it
    UserMessage message;  // still lacks two parameters: the present value and the one before the test
    boost::function<EventStatus(std::string& value)> read;
    boost::function<EventStatus(const std::string& value)> write;
    unsigned int tries = 3;      // to put it back
    bool movesByItself = false;  // another value doesn't mean that somebody has chosen it
};

/// One object serves all tests of the process, over restarts of the component too: a test that knows nothing
/// of the debts of an earlier one takes a changed setting for the original. So would another process: the
/// server's lock is held as long as anything is owed.
///
/// What belongs to a processor that is gone (its settings fail with logicalProcessorMissing) stays owed, but
/// keeps nobody from testing.
class OwedSettings : boost::noncopyable {
public:
    /// `watchExit` must have payAtExit() called when the process ends, before anything ends that exists when
    /// it is called.
    OwedSettings(const TimeOperationsPtr& timeOperations, const boost::function<void()>& watchExit,
                 const FileLockPtr& serverLock)
        : timeOperations(timeOperations), watchExit(watchExit), serverLock(serverLock) {}

    /// Runs a test's steps, unless something can't be put back that an earlier test has left, or another test
    /// runs. Then puts back what they have changed. When an exception ends them, nobody sees the result: then
    /// it is reported here.
    EventStatus runAndRestore(UI_Facade& facade, const boost::function<void(EventStatus&)>& steps);

    // For the steps. Only what was saved can be changed. They throw Canceled once the process ends.
    EventStatus save(const ServerSetting& setting);
    EventStatus change(const ServerSetting& setting, const std::string& value);
    /// Whether the server still has the value from before the test, though it has accepted another one.
    bool ignoresChange(const ServerSetting& setting);
    /// Whether somebody else has changed it since.
    bool isOverruled(const ServerSetting& setting);

    // For everybody else. While a test runs these do nothing: its host may send further commands meanwhile.
    /// Puts everything back. The result fails as long as something is owed.
    EventStatus pay();
    /// A warning that tells each setting that is still changed.
    EventStatus getReport() const;
    /// For the last time: from then on nothing is changed, nor remembered or held any longer.
    void payAtExit();

private:
    struct Debt {
        ServerSetting setting;
        std::string original;
        std::string present = original;           // as far as known
        std::set<std::string> ours = {original};  // all that tests wrote and found
        bool isFresh = true;                      // the test that has changed it still runs
        bool isUnread = false;                    // since it was changed: what is read first is ours
        EventStatus failure = {};                 // of the last try

        void note(const std::string& value);
        /// After a write, since a platform may round what it is given. False when that fails.
        bool readBack();
        bool isOfMissingProcessor() const;
    };

    void checkForExit() const;
    EventStatus payUnlessEnded();
    EventStatus payAll();
    static void tryToPay(Debt& debt, bool isLastTry);
    /// Unless something is owed.
    void leaveServer();

    const TimeOperationsPtr timeOperations;
    const boost::function<void()> watchExit;
    const FileLockPtr serverLock;
    /// The host may exit on another thread, or in a signal handler on this one. Free in its callback.
    mutable std::recursive_timed_mutex mutex;
    OwningProcess debtor;
    std::map<std::string, Debt> debts;
    std::atomic<bool> isInTest = false;
    std::atomic<bool> hasEnded = false;
};

}  // namespace cpu
