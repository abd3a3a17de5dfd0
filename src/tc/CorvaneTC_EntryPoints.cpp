// The functions that the library exports. Exceptions pass to the host.
#include <stdexcept>
#include <string>

#include "os/OnScopeExit.h"
#include "tc/cpu.h"

#define EXPORTED extern "C" __attribute__((visibility("default")))

namespace {

/// Made when first used, after the library's static data: so it is released before them, which it may need.
boost::shared_ptr<TC_Adapter>& getAdapter() {
    static boost::shared_ptr<TC_Adapter> tcAdapter;
    return tcAdapter;
}

/// A host may release what it has from an exit handler of its own, which can run after ours. Then nothing is
/// left to do, and an exception would end the process.
bool hasEnded = false;

TC_Adapter& requireAdapter(const char* function) {
    const boost::shared_ptr<TC_Adapter>& tcAdapter = getAdapter();
    if (!tcAdapter) throw std::runtime_error(std::string(function) + "(): tcAdapter not initialized");
    return *tcAdapter;
}

/// A null text is refused; the standard library doesn't promise to do that.
std::string toString(const char* text) {
    if (!text) throw std::logic_error("basic_string: construction from null is not valid");
    return text;
}

}  // namespace

EXPORTED void InitializeTCTranslator(const char* language) {
    const boost::shared_ptr<TC_Adapter> adapter = setupTC_Adapter();
    // A refused language leaves the host the component that it has; only the first stays without a language.
    if (!getAdapter()) getAdapter() = adapter;
    // At exit everything cleans up in reverse. OpenSSL, which the services have loaded, must come after them:
    // a session with the management processor needs it for its end.
    static const OnScopeExit releaseFirst([] {
        getAdapter().reset();
        hasEnded = true;
    });
    adapter->initializeTC_Translator(toString(language));
    getAdapter() = adapter;
}

EXPORTED void Initialize(const char* configXml) {
    requireAdapter("Initialize").initialize(toString(configXml));
}

EXPORTED void Uninitialize(const char* configXmlOrNull) {
    if (hasEnded) return;
    requireAdapter("Uninitialize").uninitialize(configXmlOrNull ? configXmlOrNull : "");
}

EXPORTED bool IsInitialized() {
    return !hasEnded && requireAdapter("IsInitialized").isInitialized();
}

EXPORTED const char* ExecuteXMLCommand(const char* xml) {
    // The host may exit in its callback. Nothing that other threads of the test still use may end then.
    const boost::shared_ptr<TC_Adapter> held = getAdapter();
    return requireAdapter("ExecuteXMLCommand").executeXML_Command(toString(xml)).c_str();
}

/// The host may hold the answer for good: it is never released.
EXPORTED char* SetCallback(HostCallback callback) {
    requireAdapter("SetCallback").setCallback(callback);
    return new char[3]{'O', 'K', '\0'};
}

EXPORTED void FreeLastExecuteXMLCommandResult() {
    if (hasEnded) return;
    requireAdapter("FreeLastExecuteXMLCommandResult").freeLastExecuteXML_CommandResult();
}

EXPORTED void FreeLastSetCallbackResult() {}
