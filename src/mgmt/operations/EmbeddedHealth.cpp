// The server's power supplies and its event log.
#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/RIS/LogTavo_Manager.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

EventStatus Tavo_Operations::getPowerSupplyDeviceRecords(powercooling::PowerSupplies& supplies) {
    return guardOperation(
        "virtual EventStatus "
        "Tavo::Tavo_Operations::getPowerSupplyDeviceRecords(powercooling::PowerSupplies&)",
        [&](EventStatus& status) {
            dbg::info(0) << "Running Tavo_Operations::getPowerSupplyDeviceRecords()" << std::endl;
            const auto command = commandFactory->createGetEmbeddedHealthCommand();
            if (!executeCommand(*command, status)) return;
            if (!command->getPowerSupplies(supplies)) status.append(Evt::noPowerSupplyList);
        });
}

EventStatus Tavo_Operations::getPowerSupplyDeviceStatus(const std::string& label, bool& isGood) {
    isGood = false;
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplyDeviceStatus(const string&, bool&)",
        [&](EventStatus& status) {
            const auto command = commandFactory->createGetEmbeddedHealthCommand();
            if (!executeCommand(*command, status)) return;
            powercooling::PowerSupply supply;
            if (!command->getPowerSupply(label, supply)) {
                status.append(Evt::deviceFailure);
                return;
            }
            isGood = Utility::findStringCaseInsensitive(supply.status, "Ok") != std::string::npos ||
                     Utility::findStringCaseInsensitive(supply.status, "Good") != std::string::npos;
        });
}

EventStatus Tavo_Operations::getOMBERLog(Events& events) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getOMBERLog(Tavo::Events&)", [&](EventStatus& status) {
            dbg::info(0) << "Tavo_Operations::getOMBERLog executing over RIS." << std::endl;
            const boost::shared_ptr<Tavo_Manager> manager = findTavoManager();
            const boost::shared_ptr<LogTavo_Manager> log = manager ? manager->getLogTavo_Manager() : nullptr;
            status.append(log ? log->getOMBERLog_RIS(events) : EventStatus(Evt::risInterfaceException));
            if (!status.hasFailureEvents()) return;
            dbg::err(0) << "Tavo_Operations::getOMBERLog executing over QUILBO." << std::endl;
            const auto command = commandFactory->createGetOMBERLogCommand();
            if (executeCommand(*command, status)) events = command->getEvents();
        });
}

}  // namespace Tavo
