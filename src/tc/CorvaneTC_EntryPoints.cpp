// The functions that the library exports. Exceptions pass to the host.
#include <fcntl.h>
#include <unistd.h>

#include <mutex>
#include <stdexcept>
#include <string>

#include "events/Canceled.h"
#include "mgmt/RIS/Interpreter.h"
#include "tc/CorvaneTC_UI_Facade.h"
#include "tc/cpu.h"

#define EXPORTED extern "C" __attribute__((visibility("default")))

namespace {

boost::shared_ptr<TC_Adapter> requireAdapter(const char* function) {
    const boost::shared_ptr<TC_Adapter> adapter = tcAdapter.load();
    if (!adapter) throw std::runtime_error(std::string(function) + "(): tcAdapter not initialized");
    return adapter;
}

/// A null text is refused; the standard library doesn't promise to do that.
std::string toString(const char* text) {
    if (!text) throw std::logic_error("basic_string: construction from null is not valid");
    return text;
}

/// A host may have closed its standard streams. The next file that is opened, such as a register file or the
/// suite's semaphore, would take the place of one, and receive all that is printed.
void fillStandardStreams() {
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        if (::fcntl(stream, F_GETFD) == -1) ::open("/dev/null", O_RDWR);  // gets the lowest free number
}

/// Python's lock keeps the commands of a host's threads apart. While it is left to others, this does, but for
/// commands in a callback. Never destroyed: a command can outlive the exit.
std::recursive_mutex& turns = *new std::recursive_mutex;

class Turn {
public:
    Turn() {
        fillStandardStreams();
        if (pause.isInForce() && !CorvaneTC_UI_Facade::isInCallback()) turn = std::unique_lock(turns);
    }

private:
    const InterpreterPause pause;
    std::unique_lock<std::recursive_mutex> turn;  // ends before the pause
};

}  // namespace

EXPORTED void InitializeTCTranslator(const char* language) {
    const Turn turn;
    const Start start;
    if (!start.isPossible()) return;
    const boost::shared_ptr<TC_Adapter> adapter = setupTC_Adapter();
    // A refused language leaves the host the component that it has; only the first stays without a language.
    if (!tcAdapter.load()) tcAdapter.store(adapter);
    adapter->initializeTC_Translator(toString(language));
    tcAdapter.store(adapter);
}

EXPORTED void Initialize(const char* configXml) {
    requireAdapter("Initialize")->initialize(toString(configXml));
}

EXPORTED void Uninitialize(const char* configXmlOrNull) {
    requireAdapter("Uninitialize")->uninitialize(configXmlOrNull ? configXmlOrNull : "");
}

EXPORTED bool IsInitialized() {
    return requireAdapter("IsInitialized")->isInitialized();
}

EXPORTED const char* ExecuteXMLCommand(const char* xml) {
    std::string reply;
    {
        const Turn turn;
        try {
            const boost::shared_ptr<TC_Adapter> adapter = requireAdapter("ExecuteXMLCommand");
            // While the exit waits for a start, there is an adapter that would still serve.
            if (!CorvaneTC_UI_Facade::haveCallbacksEnded())
                reply = adapter->executeXML_Command(toString(xml));
        } catch (const Canceled&) {
            // Else it wasn't the host that cancelled. Python may end the thread when the turn ends, which no
            // process survives while an exception is on its way.
            if (!CorvaneTC_UI_Facade::haveCallbacksEnded()) throw;
        }
    }
    // The newest adapter keeps it: the host may have started the component anew in its callback. Python's
    // lock is held again, so that no other thread of the host frees the reply before this one has it.
    return tcAdapter.load()->keepReply(reply).c_str();
}

/// The host may hold the answer for good: it is never released.
EXPORTED char* SetCallback(HostCallback callback) {
    requireAdapter("SetCallback")->setCallback(callback);
    return new char[3]{'O', 'K', '\0'};
}

EXPORTED void FreeLastExecuteXMLCommandResult() {
    requireAdapter("FreeLastExecuteXMLCommandResult")->freeLastExecuteXML_CommandResult();
}

EXPORTED void FreeLastSetCallbackResult() {}
