#include "mgmt/Tavo_OperationsFactory.h"

#include <boost/make_shared.hpp>

#include "datafiles/FileReaderFactory.h"
#include "mgmt/RIS/RISManager.h"
#include "smbios/SMBIOS_TableOperations.h"

namespace Tavo {

namespace {

/// Unknown when there is no management processor, or none can be found.
Tavo_Version detectVersion(const PCI_OperationsFactory& pciOperationsFactory) {
    Tavo_Version version = TAVO_UNKNOWN;
    PCI::PCI_Header unused;
    Tavo_VersionGetter(pciOperationsFactory.create()).getVersion(version, unused);
    return version;
}

}  // namespace

Tavo_OperationsFactory::Tavo_OperationsFactory(bool withSession)
    : pciOperationsFactory(boost::make_shared<PCI_OperationsFactory>()),
      commandFactory(boost::make_shared<CommandFactory>(detectVersion(*pciOperationsFactory))),
      timeOperations(boost::make_shared<CommonTimeOperations>()),
      risManager(withSession ? boost::make_shared<RISManager>(false, true) : nullptr),
      fanPerformanceModeSettings(boost::make_shared<FanPerformanceModeSettings>()),
      sysConfFileReader(FileReaderFactory().createSysConfFileReader()),
      smbiosTableOperations(boost::make_shared<SMBIOS_TableOperations>()) {}

Tavo_OperationsFactory::Tavo_OperationsFactory(
    const CommandFactoryPtr& commandFactory,
    const boost::shared_ptr<PCI_OperationsFactory>& pciOperationsFactory,
    const TimeOperationsPtr& timeOperations, const boost::shared_ptr<RISManager>& risManager,
    const boost::shared_ptr<FanPerformanceModeSettings>& fanPerformanceModeSettings,
    const boost::shared_ptr<SysConfFileReader>& sysConfFileReader,
    const boost::shared_ptr<SMBIOS_TableOperations>& smbiosTableOperations)
    : pciOperationsFactory(pciOperationsFactory),
      commandFactory(commandFactory),
      timeOperations(timeOperations),
      risManager(risManager),
      fanPerformanceModeSettings(fanPerformanceModeSettings),
      sysConfFileReader(sysConfFileReader),
      smbiosTableOperations(smbiosTableOperations) {}

Tavo_OperationsFactory::~Tavo_OperationsFactory() {}

Tavo_OperationsPtr Tavo_OperationsFactory::create() {
    return boost::make_shared<Tavo_Operations>(commandFactory, pciOperationsFactory->create(), timeOperations,
                                               risManager, fanPerformanceModeSettings, sysConfFileReader,
                                               smbiosTableOperations, false);
}

Tavo_OperationsPtr Tavo_OperationsFactory::create(bool withSession) {
    if (withSession) return create();
    return boost::make_shared<Tavo_Operations>(commandFactory, pciOperationsFactory->create(), timeOperations,
                                               fanPerformanceModeSettings, sysConfFileReader,
                                               smbiosTableOperations, false);
}

void Tavo_OperationsFactory::endSession() {
    if (risManager) risManager->logout();
}

boost::shared_ptr<FRU::FRU_Factory> Tavo_OperationsFactory::createFRU_Factory() {
    return boost::make_shared<FRU::FRU_Factory>();
}

}  // namespace Tavo
