#include <boost/make_shared.hpp>

#include "events/Evt.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/RISManager.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

constexpr unsigned int MAXIMUM_TRIES = 20;
constexpr unsigned int PAUSE_BETWEEN_TRIES = 2000;

}  // namespace

EventStatus Tavo_Operations::getProcessorPowerRegulatorSetting(ProcessorPowerRegulatorSetting& setting) {
    dbg::info(0) << "Tavo_Operations::getProcessorPowerRegulatorSetting executing over RIS." << std::endl;
    const EventStatus status = getProcessorPowerRegulatorSetting_RIS(setting);
    if (!status.hasEventWithKeyOf(Evt::risInterfaceException)) return status;
    dbg::err(0) << "Tavo_Operations::getProcessorPowerRegulatorSetting now falling back to QUILBO."
                << std::endl;
    return getProcessorPowerRegulatorSetting_QUILBO(setting);
}

EventStatus Tavo_Operations::setProcessorPowerRegulatorSetting(ProcessorPowerRegulatorSetting setting) {
    dbg::info(0) << "Tavo_Operations::setProcessorPowerRegulatorSetting executing over RIS." << std::endl;
    const EventStatus status = setProcessorPowerRegulatorSetting_RIS(setting);
    if (!status.hasEventWithKeyOf(Evt::risInterfaceException)) return status;
    dbg::err(0) << "Tavo_Operations::setProcessorPowerRegulatorSetting now falling back to QUILBO."
                << std::endl;
    return setProcessorPowerRegulatorSetting_QUILBO(setting);
}

EventStatus Tavo_Operations::getProcessorPowerRegulatorSetting_RIS(ProcessorPowerRegulatorSetting& setting) {
    return guardOperation(
        "EventStatus Tavo::Tavo_Operations::getProcessorPowerRegulatorSetting_RIS("
        "Tavo::ProcessorPowerRegulatorSetting&)",
        [&](EventStatus& status) {
            const boost::shared_ptr<PowerSystemManager> power = findPowerResource();
            std::string name;
            if (!power || risManager->hasUncommittedData() || !power->getPowerRegulatorMode(name)) {
                dbg::info(0)
                    << "Tavo_Operations::getProcessorPowerRegulatorSetting_RIS not read successfully "
                       "over RIS."
                    << std::endl;
                status.append(Evt::risInterfaceException);
                return;
            }
            dbg::info(0) << "Tavo_Operations::getProcessorPowerRegulatorSetting_RIS read successfully."
                         << std::endl;
            dbg::info(0) << "Tavo_Operations::getProcessorPowerRegulatorSetting_RIS value is " << name
                         << std::endl;
            setting = settingOf(name);
        });
}

EventStatus Tavo_Operations::getProcessorPowerRegulatorSetting_QUILBO(
    ProcessorPowerRegulatorSetting& setting) {
    return readValue(
        "EventStatus Tavo::Tavo_Operations::getProcessorPowerRegulatorSetting_QUILBO("
        "Tavo::ProcessorPowerRegulatorSetting&)",
        [this] { return commandFactory->createGetHostPowerSaverCommand(); },
        &QAVEX::GetHostPowerSaverCommand::getProcessorPowerRegulatorSetting, setting, LOGS_NOTHING);
}

EventStatus Tavo_Operations::setProcessorPowerRegulatorSetting_RIS(ProcessorPowerRegulatorSetting setting) {
    const std::string name = nameOf(setting);
    dbg::info(0) << "Tavo_Operations::setProcessorPowerRegulatorSetting_RIS value is " << name << std::endl;
    return guardOperation(
        "EventStatus Tavo::Tavo_Operations::setProcessorPowerRegulatorSetting_RIS("
        "Tavo::ProcessorPowerRegulatorSetting)",
        [&](EventStatus& status) {
            if (setting == NoSetting) return;
            ProcessorPowerRegulatorSetting readBack = NoSetting;
            for (unsigned int tries = 0; tries < MAXIMUM_TRIES; ++tries) {
                const boost::shared_ptr<PowerSystemManager> power = findPowerResource();
                if (!power || !power->setPowerRegulatorMode(name) || !risManager->commitAllData()) {
                    status.append(Evt::risInterfaceException);
                    return;
                }
                status = getProcessorPowerRegulatorSetting(readBack);
                dbg::info(0) << "Tavo_Operations::setProcessorPowerRegulatorSetting_RIS commited to RIS."
                             << std::endl;
                if (readBack == setting) return;
                timeOperations->sleepMilliseconds(PAUSE_BETWEEN_TRIES);
            }
            status.append(Evt::powerRegulatorSettingWasNotSet);
        });
}

EventStatus Tavo_Operations::setProcessorPowerRegulatorSetting_QUILBO(
    ProcessorPowerRegulatorSetting setting) {
    constexpr char SIGNATURE[] =
        "EventStatus Tavo::Tavo_Operations::setProcessorPowerRegulatorSetting_QUILBO("
        "Tavo::ProcessorPowerRegulatorSetting)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createSetHostPowerSaverCommand(setting);
        if (setting == NoSetting) return;
        ProcessorPowerRegulatorSetting readBack = NoSetting;
        for (unsigned int tries = 1; tries <= MAXIMUM_TRIES; ++tries) {
            status = command->execute();
            getProcessorPowerRegulatorSetting(readBack);
            if (readBack == setting) return;
            timeOperations->sleepMilliseconds(PAUSE_BETWEEN_TRIES);
            dbg::info(0) << SIGNATURE << "Retry number " << tries << std::endl;
        }
        status.append(Evt::powerRegulatorSettingWasNotSet);
    });
}

ProcessorPowerRegulatorSettingSetAndRestorePtr
Tavo_Operations::createProcessorPowerRegulatorSettingSetAndRestore() {
    return boost::make_shared<ProcessorPowerRegulatorSettingSetAndRestore>(commandFactory);
}

ProcessorPowerRegulatorSettingSetAndRestorePtr
Tavo_Operations::createProcessorPowerRegulatorSettingSetAndRestore(ProcessorPowerRegulatorSetting setting) {
    return boost::make_shared<ProcessorPowerRegulatorSettingSetAndRestore>(commandFactory, setting);
}

}  // namespace Tavo
