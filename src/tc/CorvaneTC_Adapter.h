// Hands each command to its module and keeps the replies.
#pragma once

#include <deque>
#include <stack>
#include <string>
#include <vector>

#include "datafiles/DiagConfigFileReader.h"
#include "events/UserMessageStringifier.h"
#include "foundation/DebuggerInitializer.h"
#include "tc/TC_Adapter.h"

class CorvaneTC_Adapter : public TC_Adapter {
public:
    CorvaneTC_Adapter(UserMessageStringifier& stringifier, CorvaneTC_Module& catalogModule,
                      CorvaneTC_Module& idModule, CorvaneTC_Module& runTestModule,
                      CorvaneTC_Module& cancelTestModule, CorvaneTC_Module& runDiagnosisModule,
                      CorvaneTC_Module& deviceActionModule, CorvaneTC_Module& getDiagVersionModule,
                      CorvaneTC_Module& testSequenceSetupModule, CorvaneTC_Module& testSequenceTeardownModule,
                      DebuggerInitializer& debuggerInitializer, DiagConfigFileReader& diagConfigFileReader);

    void initializeTC_Translator(const std::string& language) override;
    void initialize(const std::string& configurationXML) override;
    void uninitialize(const std::string& configurationXML) override;
    bool isInitialized() override { return initialized; }
    std::string executeXML_Command(const std::string& xmlCommand) override;
    const std::string& keepReply(const std::string& reply) override { return replies.emplace(reply); }
    void freeLastExecuteXML_CommandResult() override;
    void setCallback(HostCallback callback) override;

private:
    struct Command {
        std::string name;
        CorvaneTC_Module& module;
        bool logsItsReply;  // the module does it, so the adapter doesn't
    };

    const Command& findCommand(const std::string& name) const;

    UserMessageStringifier& stringifier;
    bool initialized = false;
    /// A deque never moves its elements: hosts hold pointers into them.
    std::stack<std::string, std::deque<std::string>> replies;
    const std::vector<Command> commands;
    DebuggerInitializer& debuggerInitializer;
    DiagConfigFileReader& diagConfigFileReader;
};
