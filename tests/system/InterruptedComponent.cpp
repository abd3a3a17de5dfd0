// Stands for the component: in its one test SIGNAL arrives, such as the user's Ctrl-C, while a command is
// busy that the test started.
#include <signal.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <string>

#include "events/Canceled.h"

namespace {

char* (*callback)(char const*);

/// As a terminal does: to the host and to all that it has started.
void interrupt() {
    ::kill(0, std::atoi(std::getenv("SIGNAL")));
}

const char* runTest() {
    ::setpgid(0, 0);
    FILE* const command = ::popen("cat", "w");
    ::signal(SIGINT, SIG_DFL);  // an interpreter in the component may take the signal from the host
    interrupt();
    try {
        while (true) callback("<bogus/>");
    } catch (const Canceled&) {
        return ::pclose(command) == 0 ? "<testResult currentState=\"canceled\" testTime=\"1 ms\"/>"
                                      : "<testResult currentState=\"failed\" testTime=\"1 ms\"/>";
    }
}

const char* hang() {
    ::setpgid(0, 0);
    while (true) interrupt();
}

}  // namespace

#pragma GCC visibility push(default)
extern "C" {

void InitializeTCTranslator(const char*) {}
void Initialize(const char*) {}
void Uninitialize(const char*) {}
bool IsInitialized() {
    return true;
}

const char* ExecuteXMLCommand(const char* xml) {
    const std::string command = xml;
    if (command == "<cancelTest/>") throw Canceled();
    if (command == "<hang/>") return hang();
    if (command.starts_with("<runTest")) return runTest();
    return "<idResult><device name=\"a\"><test name=\"First\"/><test name=\"Second\"/></device></idResult>";
}

char* SetCallback(char* (*newCallback)(char const*)) {
    callback = newCallback;
    return nullptr;
}

void FreeLastExecuteXMLCommandResult() {}
void FreeLastSetCallbackResult() {}
}
#pragma GCC visibility pop
