#include "events/Evt.h"
#include "mgmt/RIS/LogTavo_Manager.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

/// The event for a loopback command's error code other than 0.
const ::Event& eventOfLoopbackError(UINT32 code) {
    switch (code) {
        case 1:
            return Evt::badMagic;
        case 2:
            return Evt::badLoopbackMode;
        case 0xFFFFFFFF:
            return Evt::loopbackTestAlreadyRunning;
        default:
            return Evt::loopbackTestUnknownError;
    }
}

}  // namespace

EventStatus Tavo_Operations::clearTAVO_EventLog() {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::Tavo_Operations::clearTAVO_EventLog()";
    EventStatus status;
    bool wasCleared = false;
    guardOperation(SIGNATURE, status, [&] {
        const boost::shared_ptr<Tavo_Manager> manager = findTavoManager();
        const boost::shared_ptr<LogTavo_Manager> log = manager ? manager->getLogTavo_Manager() : nullptr;
        wasCleared = log && log->clearTAVO_EventLog();
        dbg::info(0)
            << (wasCleared ? " Tavo_Operations::clearTAVO_EventLog() using RIS executed successfully \n"
                           : " Tavo_Operations::clearTAVO_EventLog() not executed successfully using RIS \n")
            << std::flush;
        if (!wasCleared) status.append(Evt::risInterfaceException);
    });
    if (wasCleared) return status;
    // What the library said stays in the result, also when this works.
    EventStatus second;
    guardOperation(SIGNATURE, second,
                   [&] { second = commandFactory->createSetStatusCommand(true, true)->execute(); });
    status.append(second);
    return status;
}

EventStatus Tavo_Operations::resetToFactoryDefaults(SMIF::ResetToFactoryDefaultsCommand::Action action) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::resetToFactoryDefaults("
        "Tavo::SMIF::ResetToFactoryDefaultsCommand::Action)";
    dbg::info(0) << SIGNATURE << std::endl;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createResetToFactoryDefaultsCommand(action);
        const bool wasExecuted = executeCommand(*command, status);
        const UINT32 code = command->getErrorCode();
        dbg::info(0) << SIGNATURE << "ResetToFactoryDefaultsCommand "
                     << (wasExecuted ? "successful." : "failed.") << std::endl;
        const auto report = [&](const ::Event& event, const char* problem) {
            status.append(event);
            dbg::info(0) << SIGNATURE << "ResetToFactoryDefaultsCommand " << problem
                         << " error code: " << code << std::endl;
        };
        switch (code) {
            case 0:
                dbg::info(0) << SIGNATURE << "ResetToFactoryDefaultsCommand received successful error code"
                             << std::endl;
                break;
            case 0x170001:
                report(Evt::invalidMagicWord, "invalid magic word");
                break;
            case 0x170002:
                report(Evt::nvramWriteFailure, "nvram write failure");
                break;
            case 0x170003:
                report(Evt::smifFlashInProgress, "smif flash in progress");
                break;
            default:
                report(Evt::unknownErrorCode, "unknown");
        }
    });
}

EventStatus Tavo_Operations::testNetworkLoopback(SMIF::NetworkLoopbackTestCommand::Mode mode,
                                                 UINT32 testValue, bool& isRunning) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::testNetworkLoopback("
        "Tavo::SMIF::NetworkLoopbackTestCommand::Mode, UINT32, bool&)",
        [&](EventStatus& status) {
            const auto command = commandFactory->createNetworkLoopbackTestCommand(mode, testValue);
            if (!executeCommand(*command, status)) return;
            if (const UINT32 code = command->getErrorCode())
                status.append(eventOfLoopbackError(code));
            else
                isRunning = command->isRunning();
        });
}

EventStatus Tavo_Operations::getNetworkLoopbackStatistics(bool& isRunning, UINT32& sent, UINT32& received,
                                                          UINT32& bad) {
    constexpr UINT32 ALREADY_RUNNING = 0xFFFFFFFF;
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNetworkLoopbackStatistics(bool&, UINT32&, UINT32&, "
        "UINT32&)",
        [&](EventStatus& status) {
            const auto command = commandFactory->createNetworkLoopbackTestCommand(
                SMIF::NetworkLoopbackTestCommand::READ_STATISTICS, 0);
            if (!executeCommand(*command, status)) return;
            const UINT32 code = command->getErrorCode();
            if (code != 0 && code != ALREADY_RUNNING) {
                status.append(eventOfLoopbackError(code));
                return;
            }
            isRunning = command->isRunning();
            sent = command->getSentPackets();
            received = command->getReceivedPackets();
            bad = command->getBadPackets();
        });
}

EventStatus Tavo_Operations::tryLogin(const std::string& password, bool& isLoggedIn) {
    isLoggedIn = false;
    UINT32 code = 0;
    EventStatus status;
    guardOperation("virtual EventStatus Tavo::Tavo_Operations::tryLogin(const string&, bool&)", status, [&] {
        const auto command = commandFactory->createLogoutLoginWithPasswordCommand(
            "Administrator", password, SMIF::LogoutLoginWithPasswordCommand::LOGIN);
        status = command->execute();
        code = command->getErrorCode();
    });
    isLoggedIn = !status.hasFailureEvents() && code == 0;
    return status;
}

}  // namespace Tavo
