#include "mgmt/ProcessorPowerRegulatorSettingSetAndRestore.h"

#include "events/OperationGuard.h"
#include "foundation/Errors.h"
#include "mgmt/CommandFactory.h"

namespace Tavo {

namespace {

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
    storeOriginalProcessorPowerRegulatorSetting();
}

ProcessorPowerRegulatorSettingSetAndRestore::ProcessorPowerRegulatorSettingSetAndRestore(
    const CommandFactoryPtr& commandFactory, ProcessorPowerRegulatorSetting setting)
    : commandFactory(requireFactory(commandFactory,
                                    "Tavo::ProcessorPowerRegulatorSettingSetAndRestore::"
                                    "ProcessorPowerRegulatorSettingSetAndRestore(Tavo::CommandFactoryPtr, "
                                    "Tavo::ProcessorPowerRegulatorSetting)")) {
    storeOriginalProcessorPowerRegulatorSetting();
    if (!originalSettingStored || setting == originalSetting) return;
    try {
        eventStatus.append(setProcessorPowerRegulatorSetting(setting));
    } catch (...) {
        // The management processor may have changed the setting before the command failed, and no destructor
        // runs.
        const std::exception_ptr failure = std::current_exception();
        EventStatus unread;
        guardOperation("ProcessorPowerRegulatorSettingSetAndRestore", unread,
                       [this] { setProcessorPowerRegulatorSetting(originalSetting); });
        std::rethrow_exception(failure);
    }
}

ProcessorPowerRegulatorSettingSetAndRestore::~ProcessorPowerRegulatorSettingSetAndRestore() {
    EventStatus unread;
    guardOperation(
        "virtual Tavo::ProcessorPowerRegulatorSettingSetAndRestore::"
        "~ProcessorPowerRegulatorSettingSetAndRestore()",
        unread, [this] { restore(); });
}

EventStatus ProcessorPowerRegulatorSettingSetAndRestore::restore() {
    if (!originalSettingStored) return EventStatus();
    EventStatus status = setProcessorPowerRegulatorSetting(originalSetting);
    eventStatus.append(status);
    // A management processor that lets nobody change the setting has still the original.
    if (status.hasFailureEvents() && isOriginalSettingInForce()) status = EventStatus();
    originalSettingStored = status.hasFailureEvents();
    return status;
}

bool ProcessorPowerRegulatorSettingSetAndRestore::isOriginalSettingInForce() const {
    const auto command = commandFactory->createGetHostPowerSaverCommand();
    return !command->execute().hasFailureEvents() &&
           command->getProcessorPowerRegulatorSetting() == originalSetting;
}

void ProcessorPowerRegulatorSettingSetAndRestore::storeOriginalProcessorPowerRegulatorSetting() {
    const auto command = commandFactory->createGetHostPowerSaverCommand();
    eventStatus.append(command->execute());
    if (eventStatus.hasFailureEvents()) return;
    originalSetting = command->getProcessorPowerRegulatorSetting();
    originalSettingStored = true;
}

EventStatus ProcessorPowerRegulatorSettingSetAndRestore::setProcessorPowerRegulatorSetting(
    ProcessorPowerRegulatorSetting setting) {
    return commandFactory->createSetHostPowerSaverCommand(setting)->execute();
}

}  // namespace Tavo
