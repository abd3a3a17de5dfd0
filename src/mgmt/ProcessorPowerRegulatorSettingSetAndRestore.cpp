/*
 * Reads the power regulator's setting when the object is made, may write another one, and writes
 * the first one back when the object is destroyed. The state between these steps is
 * originalSetting: while it is NoSetting, the destructor leaves the server alone. That is the case
 * after the default constructor, a failed read or release(). For their work, read() and write()
 * run commands from the factory.
 */
#include "mgmt/ProcessorPowerRegulatorSettingSetAndRestore.h"

#include "events/Errors.h"
#include "events/OperationGuard.h"
#include "mgmt/CommandFactory.h"

namespace Tavo {

namespace {

// Called from the initializer lists, so a null factory is refused before read() could dereference
// it.
const CommandFactoryPtr& requireFactory(const CommandFactoryPtr& commandFactory, const char* caller) {
    if (!commandFactory)
        throw err::SoftwareAssertionError(caller, "NULL commandFactoryPtr passed to constructor");
    return commandFactory;
}

}  // namespace

ProcessorPowerRegulatorSettingSetAndRestore::ProcessorPowerRegulatorSettingSetAndRestore(
    const CommandFactoryPtr& commandFactory)
    : commandFactory(requireFactory(commandFactory,
                                    "Tavo::ProcessorPowerRegulatorSettingSetAndRestore::"
                                    "ProcessorPowerRegulatorSettingSetAndRestore(Tavo::CommandFactoryPtr)")) {
    eventStatus = read(originalSetting);
}

ProcessorPowerRegulatorSettingSetAndRestore::ProcessorPowerRegulatorSettingSetAndRestore(
    const CommandFactoryPtr& commandFactory, ProcessorPowerRegulatorSetting setting)
    : commandFactory(requireFactory(commandFactory,
                                    "Tavo::ProcessorPowerRegulatorSettingSetAndRestore::"
                                    "ProcessorPowerRegulatorSettingSetAndRestore(Tavo::CommandFactoryPtr, "
                                    "Tavo::ProcessorPowerRegulatorSetting)")) {
    eventStatus = read(originalSetting);
    // Without a known original there would be nothing to go back to, so nothing is written. An
    // equal setting needs no command here, yet the destructor still writes it back.
    if (originalSetting == NoSetting || originalSetting == setting) return;
    // An exception that left the constructor would keep the destructor from running, and with it
    // the restoring.
    guardOperation("ProcessorPowerRegulatorSettingSetAndRestore", eventStatus,
                   [&] { eventStatus.append(write(setting)); });
}

ProcessorPowerRegulatorSettingSetAndRestore::~ProcessorPowerRegulatorSettingSetAndRestore() {
    if (originalSetting == NoSetting) return;
    EventStatus unread;
    // An exception that left a destructor would end the program, and no caller remains to take the
    // events.
    guardOperation(
        "virtual Tavo::ProcessorPowerRegulatorSettingSetAndRestore::"
        "~ProcessorPowerRegulatorSettingSetAndRestore()",
        unread, [this] { write(originalSetting); });
}

EventStatus ProcessorPowerRegulatorSettingSetAndRestore::read(ProcessorPowerRegulatorSetting& setting) const {
    const auto command = commandFactory->createGetHostPowerSaverCommand();
    const EventStatus status = command->execute();
    // After a failure the caller's variable keeps its value; for originalSetting that is
    // NoSetting.
    if (!status.hasFailureEvents()) setting = command->getProcessorPowerRegulatorSetting();
    return status;
}

EventStatus ProcessorPowerRegulatorSettingSetAndRestore::write(ProcessorPowerRegulatorSetting setting) const {
    return commandFactory->createSetHostPowerSaverCommand(setting)->execute();
}

}  // namespace Tavo
