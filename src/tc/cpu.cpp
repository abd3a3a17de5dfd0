#include "tc/cpu.h"

#include <boost/make_shared.hpp>

#include "datafiles/EventTableImpl.h"
#include "datafiles/FileReaderFactory.h"
#include "datafiles/FileSystemOperations.h"
#include "datafiles/UserMessageStringifierImpl.h"
#include "datafiles/XML_DiscoveryRepositoryDataSource.h"
#include "foundation/DebuggerInitializer.h"
#include "hwaccess/cpu/DeviceOperations/DeviceOperationsFactory.h"
#include "model/Checksums.h"
#include "model/DeviceIdentifierGenerator.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "os/ShellWrapper.h"
#include "os/pci/PCI_OperationsFactory.h"
#include "smbios/SMBIOS_OperationsFactory.h"
#include "smbios/SMBIOS_TableOperations.h"
#include "tc/CorvaneTC_Adapter.h"
#include "tc/FixedReplyModules.h"

namespace {

/// Every service of the component, built in the order of the lines. Each is given those above that it uses;
/// what others keep is shared.
struct Services : boost::noncopyable {
    FileReaderFactory fileReaderFactory;

    FileSystemOperationsPtr fileSystemOperations = FileSystemOperationsFactory().create();
    boost::shared_ptr<ShellWrapper> shellWrapper = boost::make_shared<ShellWrapper>();
    boost::shared_ptr<IO_ConnectionOperations> ioConnectionOperations =
        IO_ConnectionOperationsFactory().create();
    SMBIOS_OperationsPtr smbiosOperations = SMBIOS_OperationsFactory().create();
    PCI_OperationsPtr pciOperations = PCI_OperationsFactory().create();
    SMBIOS_TableOperations smbiosTableOperations;
    DiagConfigFileReaderPtr diagConfigFileReader = fileReaderFactory.createDiagConfigFileReader();
    DevicePropertiesAndTestsFileReaderPtr devicePropertiesAndTestsFileReader =
        fileReaderFactory.createDevicePropertiesAndTestsFileReader("cpu");
    XML_DiscoveryRepositoryDataSource discoveryRepositoryDataSource;
    DiscoveryRepositoryImpl discoveryRepository;
    boost::shared_ptr<ThreadOperations> threadOperations = boost::make_shared<ThreadOperations>();
    cpu::MSR::MSR_TransportFactory msrTransportFactory{*ioConnectionOperations};
    cpu::MSR::MSR_CommandFactory msrCommandFactory;
    cpu::ConfigSpace::ConfigSpaceTransportFactory configSpaceTransportFactory{*ioConnectionOperations};
    cpu::ConfigSpace::ConfigSpaceCommandFactory configSpaceCommandFactory;
    cpu::ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory amdConfigSpaceTransportFactory{
        configSpaceTransportFactory, *pciOperations};
    cpu::CPUID::CommandFactory cpuidCommandFactory;
    DeviceIdentifierGenerator deviceIdentifierGenerator;
    TimeOperationsPtr timeOperations = boost::make_shared<CommonTimeOperations>();
    SysConfFileReaderPtr sysConfFileReader = fileReaderFactory.createSysConfFileReader();
    TextFileAccessor userMessagesFile{"test_components/cpu_UserMessages.xml"};
    UserMessageStringifierImpl userMessageStringifier{
        userMessagesFile, Checksums::test_components_cpu_UserMessagesXML_Checksum};
    TextFileAccessor eventsFile{"test_components/cpu_Events.xml"};
    EventTableImpl eventTable{eventsFile, Checksums::test_components_cpu_EventsXML_Checksum};
    cpu::DeviceOperationsFactory deviceOperationsFactory{msrTransportFactory,
                                                         msrCommandFactory,
                                                         amdConfigSpaceTransportFactory,
                                                         configSpaceCommandFactory,
                                                         *threadOperations,
                                                         cpuidCommandFactory,
                                                         *timeOperations};
    PCI_BoardsFileReaderPtr pciBoardsFileReader = fileReaderFactory.createPCI_BoardsFileReader();
    CorvaneTC_StubModule idModule;
    CorvaneTC_StubModule runTestModule;
    CorvaneTC_StubModule catalogModule;
    CorvaneTC_CancelTestModule cancelTestModule;
    CorvaneTC_StubModule runDiagnosisModule;
    CorvaneTC_StubModule deviceActionModule;
    CorvaneTC_GetDiagVersionModule getDiagVersionModule;
    CorvaneTC_StubModule testSequenceSetupModule;
    CorvaneTC_StubModule testSequenceTeardownModule;
    StandardDebuggerInitializer debuggerInitializer;
    CorvaneTC_Adapter adapter{userMessageStringifier,
                              catalogModule,
                              idModule,
                              runTestModule,
                              cancelTestModule,
                              runDiagnosisModule,
                              deviceActionModule,
                              getDiagVersionModule,
                              testSequenceSetupModule,
                              testSequenceTeardownModule,
                              debuggerInitializer,
                              *diagConfigFileReader};
};

}  // namespace

boost::shared_ptr<TC_Adapter> setupTC_Adapter() {
    const boost::shared_ptr<Services> services = boost::make_shared<Services>();
    return boost::shared_ptr<TC_Adapter>(services, &services->adapter);
}
