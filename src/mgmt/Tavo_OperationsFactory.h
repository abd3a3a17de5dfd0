// Makes the objects through which discovery and tests talk to the management processor.
#pragma once

#include "mgmt/CommandFactory.h"
#include "mgmt/Tavo_Operations.h"
#include "os/pci/PCI_OperationsFactory.h"

namespace Tavo {

class Tavo_OperationsFactory : boost::noncopyable {
public:
    /// Builds all that the objects share, and opens the management library's session when wanted.
    explicit Tavo_OperationsFactory(bool withSession = true);
    Tavo_OperationsFactory(const CommandFactoryPtr& commandFactory,
                           const boost::shared_ptr<PCI_OperationsFactory>& pciOperationsFactory,
                           const TimeOperationsPtr& timeOperations,
                           const boost::shared_ptr<RISManager>& risManager,
                           const boost::shared_ptr<FanPerformanceModeSettings>& fanPerformanceModeSettings,
                           const boost::shared_ptr<SysConfFileReader>& sysConfFileReader,
                           const boost::shared_ptr<SMBIOS_TableOperations>& smbiosTableOperations);
    virtual ~Tavo_OperationsFactory();

    /// A new object each time; all share the factory's services, and so one channel and one session.
    virtual Tavo_OperationsPtr create();
    /// Without the session the object never uses the management library.
    virtual Tavo_OperationsPtr create(bool withSession);
    /// For a process that ends while somebody still holds the factory.
    void endSession();
    /// For the records that the objects read inventory data into.
    virtual boost::shared_ptr<FRU::FRU_Factory> createFRU_Factory();

private:
    const boost::shared_ptr<PCI_OperationsFactory> pciOperationsFactory;
    const CommandFactoryPtr commandFactory;
    const TimeOperationsPtr timeOperations;
    const boost::shared_ptr<RISManager> risManager;
    const boost::shared_ptr<FanPerformanceModeSettings> fanPerformanceModeSettings;
    const boost::shared_ptr<SysConfFileReader> sysConfFileReader;
    const boost::shared_ptr<SMBIOS_TableOperations> smbiosTableOperations;
};

}  // namespace Tavo
