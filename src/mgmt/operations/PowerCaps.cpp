#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/RISManager.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

EventStatus Tavo_Operations::getSystemPowerReadings(UINT32& reading) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getSystemPowerReadings(UINT32&)",
        [this] { return commandFactory->createGetPowerReadingsCommand(); },
        &QAVEX::GetPowerReadingsCommand::getPresentPowerReading, reading, LOGS_NOTHING);
}

EventStatus Tavo_Operations::getMinPowerReading(UINT32& reading) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getMinPowerReading(UINT32&)",
        [this] { return commandFactory->createGetPowerReadingsCommand(); },
        &QAVEX::GetPowerReadingsCommand::getMinPowerReading, reading, LOGS_NOTHING);
}

EventStatus Tavo_Operations::getMaxPowerReading(UINT32& reading) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getMaxPowerReading(UINT32&)",
        [this] { return commandFactory->createGetPowerReadingsCommand(); },
        &QAVEX::GetPowerReadingsCommand::getMaxPowerReading, reading, LOGS_NOTHING);
}

EventStatus Tavo_Operations::getMinPowerCap(UINT32& minimumCap) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getMinPowerCap(UINT32&)", [&](EventStatus& status) {
            const auto minimum = commandFactory->createGetMinPowerCapCommand();
            const EventStatus first = minimum->execute();
            if (!first.hasFailureEvents()) {
                minimumCap = minimum->getMinPowerCapValue();
                return;
            }
            // What the server needs when idle is the next best answer.
            const auto capabilities = commandFactory->createGetPowerRegulatorCapabilitiesCommand();
            const EventStatus second = capabilities->execute();
            if (!second.hasFailureEvents()) {
                minimumCap = capabilities->getIdleMaxPowerValue();
                return;
            }
            status.append(first);
            status.append(second);
        });
}

EventStatus Tavo_Operations::getPowerCap(UINT32& cap) {
    const boost::shared_ptr<PowerSystemManager> power = findPowerResource();
    if (power && !risManager->hasUncommittedData() && power->getPowerCap(cap)) {
        dbg::info(0) << "Tavo_Operations::getPowerCap successful over RIS." << std::endl;
        return EventStatus();
    }
    dbg::info(0) << "Tavo_Operations::getPowerCap failed over RIS, falling back to QAVEX." << std::endl;
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerCap(UINT32&)",
        [this] { return commandFactory->createGetPowerCapCommand(); },
        &QAVEX::GetPowerCapCommand::getPowerCapValue, cap, LOGS_NOTHING);
}

EventStatus Tavo_Operations::setPowerCap(UINT32 cap) {
    const boost::shared_ptr<PowerSystemManager> power = findPowerResource();
    const bool wasSet = power && power->setPowerCap(static_cast<int>(cap));
    const bool wasCommitted = risManager && risManager->commitAllData();
    dbg::info(0) << "RIS Set PowerCap bool return is: " << wasSet << std::endl;
    dbg::info(0) << "RIS Commit All Data return is: " << wasCommitted << std::endl;
    if (wasSet && wasCommitted) {
        dbg::info(0) << "Tavo_Operations::setPowerCap successful over RIS." << std::endl;
        return EventStatus();
    }
    dbg::info(0) << "Tavo_Operations::setPowerCap failed over RIS, falling back to QAVEX." << std::endl;
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::setPowerCap(UINT32)",
        [&](EventStatus& status) { status = commandFactory->createSetPowerCapCommand(cap)->execute(); });
}

}  // namespace Tavo
