#include "tc/cpu.h"

#include <boost/make_shared.hpp>
#include <boost/regex.hpp>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <list>
#include <mutex>
#include <thread>

#include "events/OperationGuard.h"
#include "foundation/Lasting.h"
#include "mgmt/ManagementProcessorLock.h"
#include "mgmt/RIS/Interpreter.h"
#include "os/OwningProcess.h"
#include "tc/CorvaneTC_UI_Facade.h"
#include "tc/Services.h"

namespace {

void endWithProcess();
void endWithPython();

/// At exit everything cleans up in reverse: what exists now is still there when the component ends.
void watchExit() {
    std::atexit(endWithProcess);
}

/// Only root can open it. Any file that others can open would let them keep all tests from running.
constexpr char POWER_TESTS_LOCK[] = "/sys/firmware/dmi/tables/DMI";

/// What the tests owe the server survives a restart of the component. Never destroyed: a test may still run
/// on another thread when the process ends.
cpu::OwedSettings& getOwedSettings() {
    static cpu::OwedSettings& owedSettings =
        *new cpu::OwedSettings(boost::make_shared<CommonTimeOperations>(), watchExit,
                               boost::make_shared<FileLock>(POWER_TESTS_LOCK));
    return owedSettings;
}

/// Held during a start, and for good from the end on: then no session may follow.
std::recursive_timed_mutex starting;
/// The host must end, also when a start hangs.
constexpr std::chrono::seconds LONGEST_START(20);

/// A restart leaves a command the services that it has begun with. Never destroyed: it can outlive the exit.
/// Unlike a vector, a list is whole while entries log out: the host may exit in a signal handler, or fork.
std::list<boost::shared_ptr<Services>>& allServices = *new std::list<boost::shared_ptr<Services>>;

bool isUnused(const boost::shared_ptr<Services>& services) {
    return services.use_count() == 1;
}

/// A host may still call on another thread, or in an exit handler of its own.
class EndedAdapter : public TC_Adapter {
public:
    void initializeTC_Translator(const std::string&) override {}
    void initialize(const std::string&) override {}
    void uninitialize(const std::string&) override {}
    bool isInitialized() override { return false; }
    std::string executeXML_Command(const std::string&) override { return noReply; }
    /// Of a command that ran when the process ended.
    const std::string& keepReply(const std::string& reply) override {
        return reply.empty() ? noReply : *lasting(reply);
    }
    void freeLastExecuteXML_CommandResult() override {}
    void setCallback(HostCallback) override {}

private:
    const std::string noReply;
};

std::atomic<bool> hasEnded = false;

std::recursive_mutex ending;
/// The next callback of a command that runs at the end cancels it.
constexpr std::chrono::seconds LONGEST_CANCELATION(1);
/// Has started the component. A forked child has none of its other threads, which run commands.
OwningProcess starter;

/// All that ends with the component, in this order.
void endComponent() {
    if (CorvaneTC_UI_Facade::haveCallbacksEnded()) return;
    CorvaneTC_UI_Facade::endCallbacks();
    watchExit();  // for a second thread that exits: it waits there
    if (starter.isThisOne()) (void)starting.try_lock_for(LONGEST_START);
    tcAdapter.store(boost::make_shared<EndedAdapter>());
    hasEnded = true;
    getOwedSettings().payAtExit();
    for (const auto& services : allServices) services->tavoOperationsFactory.endSession();
    guardOperation("endComponent()", [](EventStatus&) {
        InterprocessOperations interprocessOperations;
        ManagementProcessorLock::end(interprocessOperations);
    });
    // The static data of other libraries goes next: Boost can't match an expression without it.
    const auto deadline = std::chrono::steady_clock::now() + LONGEST_CANCELATION;
    while (starter.isThisOne() && !std::all_of(allServices.begin(), allServices.end(), isUnused) &&
           !CorvaneTC_UI_Facade::isInCallback() && std::chrono::steady_clock::now() < deadline)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // A command that still runs, on another thread or in the host's callback, needs its services for good.
    std::erase_if(allServices, isUnused);
}

void endWithProcess() {
    const InterpreterPause pause;
    // Kept for good: a second thread that exits, or returns from main(), would end the process too early.
    ending.lock();
    endComponent();
}

/// Python ends its other threads, so that a command could never put back what it has changed, nor a start log
/// out. Without either the host may go on when Python has ended.
void endWithPython() {
    const InterpreterPause pause;
    const std::lock_guard<std::recursive_mutex> lock(ending);
    if (const std::unique_lock<std::recursive_timed_mutex> noStart(starting, std::try_to_lock); noStart) {
        long users = 0;
        for (const auto& services : allServices) users += services.use_count() - 1;
        if (users <= 1) return;  // the component itself
    }
    endComponent();
    leaveInterpreter();
}

}  // namespace

boost::atomic_shared_ptr<TC_Adapter>& tcAdapter = *new boost::atomic_shared_ptr<TC_Adapter>;

Start::Start() : lock(starting, std::defer_lock) {
    // Once the host exits, nobody begins: the end would have to wait for one start after the other.
    while (!hasEnded && (CorvaneTC_UI_Facade::haveCallbacksEnded() || !lock.try_lock()))
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

Start::~Start() {
    if (lock) std::erase_if(allServices, isUnused);
}

boost::shared_ptr<TC_Adapter> setupTC_Adapter() {
    // What is needed to the end must be there before the component asks to be told of it: first the data that
    // Boost makes with the first regular expression and its match.
    boost::regex_match("x", boost::regex("x"));
    watchExit();  // the host may exit meanwhile
    starter = OwningProcess();
    const ExitHandler pythonExitHandler(endWithPython);
    const boost::shared_ptr<Services> services =
        boost::make_shared<Services>(boost::ref(getOwedSettings()), endWithPython);
    allServices.push_back(services);
    watchExit();  // now that the session has loaded OpenSSL, which it needs for its end
    return boost::shared_ptr<TC_Adapter>(services, &services->adapter);
}
