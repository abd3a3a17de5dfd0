#include "tc/CorvaneTC_Adapter.h"

#include <stdexcept>

#include "events/Canceled.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "model/Property.h"
#include "tc/CorvaneTC_ExceptionReportHelper.h"
#include "tc/CorvaneTC_XML_Converter.h"
#include "xml/XML_TextNormalizer.h"

namespace {

constexpr char EXECUTE[] = "CorvaneTC_Adapter::executeXML_Command";

std::string makeErrorReply(const std::string& commandName, const std::string& message) {
    return Utility::stringify(
        *CorvaneTC_ExceptionReportHelper().generateExceptionReport(EXECUTE, commandName, message));
}

}  // namespace

CorvaneTC_Adapter::CorvaneTC_Adapter(
    UserMessageStringifier& stringifier, CorvaneTC_Module& catalogModule, CorvaneTC_Module& idModule,
    CorvaneTC_Module& runTestModule, CorvaneTC_Module& cancelTestModule, CorvaneTC_Module& runDiagnosisModule,
    CorvaneTC_Module& deviceActionModule, CorvaneTC_Module& getDiagVersionModule,
    CorvaneTC_Module& testSequenceSetupModule, CorvaneTC_Module& testSequenceTeardownModule,
    DebuggerInitializer& debuggerInitializer, DiagConfigFileReader& diagConfigFileReader)
    : stringifier(stringifier),
      commands{
          {"catalog", catalogModule, true},
          {"id", idModule, true},
          {"runTest", runTestModule, false},
          {"cancelTest", cancelTestModule, false},
          {"runDiagnosis", runDiagnosisModule, false},
          {"deviceAction", deviceActionModule, false},
          {"getDiagVersion", getDiagVersionModule, false},
          {"diagRunBegin", testSequenceSetupModule, false},
          {"diagRunEnd", testSequenceTeardownModule, false},
      },
      debuggerInitializer(debuggerInitializer),
      diagConfigFileReader(diagConfigFileReader) {}

void CorvaneTC_Adapter::initializeTC_Translator(const std::string& language) {
    stringifier.setLanguage(language);
    Property::INVALID = stringifier.getString(Msg::invalid);
    Property::NOT_AVAILABLE = stringifier.getString(Msg::notAvailable);
}

void CorvaneTC_Adapter::initialize(const std::string& configurationXML) {
    const std::string component = CorvaneTC_XML_Converter().getComponentAttributeValue(configurationXML);
    const std::string baseName = component.substr(component.find_last_of("/\\") + 1);
    const UINT16 level = diagConfigFileReader.getTCDebugFlagLevel(component);
    if (level != 0) debuggerInitializer.initialize(baseName + ".debug", level);
    initialized = true;
    dbg::info(0) << "CorvaneTC_Adapter::initialize called with config=\n" << configurationXML << std::endl;
}

void CorvaneTC_Adapter::uninitialize(const std::string& configurationXML) {
    dbg::info(0) << "CorvaneTC_Adapter::uninitialize called with config=\n" << configurationXML << std::endl;
    debuggerInitializer.shutdown();
    initialized = false;
}

const CorvaneTC_Adapter::Command& CorvaneTC_Adapter::findCommand(const std::string& name) const {
    for (const Command& command : commands)
        if (command.name == name) return command;
    dbg::info(0) << EXECUTE << " throwing 'Unrecognized command'" << std::endl;
    throw std::range_error("Unrecognized command: " + name);
}

std::string CorvaneTC_Adapter::executeXML_Command(const std::string& xmlCommand) {
    dbg::info(0) << EXECUTE << " beginning with xmlCommand=\n" << xmlCommand << std::endl;
    std::string commandName;
    std::string reply;
    bool logReply = true;
    try {
        commandName = CorvaneTC_XML_Converter().extractCommandName(xmlCommand);
        const Command& command = findCommand(commandName);
        reply = command.module.run(xmlCommand);
        logReply = !command.logsItsReply;
    } catch (const Canceled&) {
        throw;
    } catch (const std::exception& exception) {
        reply = makeErrorReply(commandName, exception.what());
    } catch (...) {
        reply = makeErrorReply(commandName, "An unexpected exception has been caught");
    }
    reply = XML_TextNormalizer::replaceForeignCharacters(reply);
    if (logReply) dbg::info(0) << EXECUTE << " ending, returning:\n" << reply << std::endl;
    return reply;
}

void CorvaneTC_Adapter::freeLastExecuteXML_CommandResult() {
    dbg::info(0) << "CorvaneTC_Adapter::freeLastExecuteXML_CommandResult beginning" << std::endl;
    if (!replies.empty()) replies.pop();
    dbg::info(0) << "CorvaneTC_Adapter::freeLastExecuteXML_CommandResult ending" << std::endl;
}

void CorvaneTC_Adapter::setCallback(HostCallback callback) {
    for (const Command& command : commands) command.module.setCallback(callback);
}
