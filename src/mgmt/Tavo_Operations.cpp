#include "mgmt/Tavo_Operations.h"

#include <boost/make_shared.hpp>

#include "foundation/Debugger.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/RISManager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/RIS/Tavo_Manager.h"

namespace Tavo {

namespace {

boost::shared_ptr<RISManager> openSession(const boost::shared_ptr<RISManager>& given,
                                          bool withoutRISManager) {
    if (given || withoutRISManager) return given;
    dbg::info(0) << "<<<< Tavo_Operations::risManagerPtr is NULL" << std::endl;
    return boost::make_shared<RISManager>(false, true);
}

}  // namespace

Tavo_Operations::Tavo_Operations(
    const CommandFactoryPtr& commandFactory, const PCI_OperationsPtr& pciOperations,
    const TimeOperationsPtr& timeOperations, const boost::shared_ptr<RISManager>& risManager,
    const boost::shared_ptr<FanPerformanceModeSettings>& fanPerformanceModeSettings,
    const boost::shared_ptr<SysConfFileReader>& sysConfFileReader,
    const boost::shared_ptr<SMBIOS_TableOperations>& smbiosTableOperations, bool withoutRISManager)
    : commandFactory(commandFactory),
      pciOperations(pciOperations),
      timeOperations(timeOperations),
      risManager(openSession(risManager, withoutRISManager)),
      fanPerformanceModeSettings(fanPerformanceModeSettings),
      sysConfFileReader(sysConfFileReader),
      smbiosTableOperations(smbiosTableOperations) {}

Tavo_Operations::Tavo_Operations(
    const CommandFactoryPtr& commandFactory, const PCI_OperationsPtr& pciOperations,
    const TimeOperationsPtr& timeOperations,
    const boost::shared_ptr<FanPerformanceModeSettings>& fanPerformanceModeSettings,
    const boost::shared_ptr<SysConfFileReader>& sysConfFileReader,
    const boost::shared_ptr<SMBIOS_TableOperations>& smbiosTableOperations, bool)
    : Tavo_Operations(commandFactory, pciOperations, timeOperations, nullptr, fanPerformanceModeSettings,
                      sysConfFileReader, smbiosTableOperations, true) {}

Tavo_Operations::~Tavo_Operations() {}

boost::shared_ptr<System> Tavo_Operations::findSystem() const {
    return risManager ? risManager->getSystem() : nullptr;
}

boost::shared_ptr<PowerSystemManager> Tavo_Operations::findPowerResource() const {
    const boost::shared_ptr<System> system = findSystem();
    return system ? system->getPowerSystemManager() : nullptr;
}

boost::shared_ptr<Tavo_Manager> Tavo_Operations::findTavoManager() const {
    return risManager ? risManager->getTavo() : nullptr;
}

}  // namespace Tavo
