// The whole component, as one list.
#pragma once

#include <boost/make_shared.hpp>

#include "datafiles/EventTableImpl.h"
#include "datafiles/FileReaderFactory.h"
#include "datafiles/UserMessageStringifierImpl.h"
#include "datafiles/XML_DiscoveryRepositoryDataSource.h"
#include "descriptors/DescriptorManagerHelper.h"
#include "descriptors/DeviceDescriptorManagerImpl.h"
#include "descriptors/PropertyDescriptorManager.h"
#include "descriptors/TestDescriptorManager.h"
#include "files/FileSystemOperations.h"
#include "foundation/Debugger.h"
#include "foundation/DebuggerInitializer.h"
#include "hwaccess/cpu/DeviceOperations/DeviceOperationsFactory.h"
#include "hwaccess/cpu/discovery/CPU_DevicePropertyOperationFactory.h"
#include "hwaccess/cpu/discovery/CPU_DeviceReporter.h"
#include "hwaccess/cpu/discovery/CPU_DiscoveryAlgorithm.h"
#include "hwaccess/cpu/discovery/CPU_ReportedPropertyNamesFactory.h"
#include "hwaccess/cpu/discovery/DiscoveryOperations.h"
#include "hwaccess/cpu/tests/CPU_TestBuilder.h"
#include "hwaccess/cpu/tests/OwedSettings.h"
#include "mgmt/RIS/ExitHandler.h"
#include "mgmt/Tavo_OperationsFactory.h"
#include "model/Checksums.h"
#include "model/DeviceIdentifierGenerator.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "os/ShellTransport.h"
#include "os/pci/PCI_OperationsFactory.h"
#include "smbios/SMBIOS_OperationsFactory.h"
#include "smbios/SMBIOS_TableOperations.h"
#include "tc/AssociationXMLifier.h"
#include "tc/CPU_TestCatalog.h"
#include "tc/CorvaneTC_Adapter.h"
#include "tc/CorvaneTC_CatalogModule.h"
#include "tc/CorvaneTC_ID_Module.h"
#include "tc/CorvaneTC_RunTestModule.h"
#include "tc/DeviceDiagnosabilityEvaluator.h"
#include "tc/DeviceXMLifier.h"
#include "tc/EventXMLifier.h"
#include "tc/FixedReplyModules.h"
#include "tc/ID_ResultXMLifier.h"
#include "tc/TestResultXMLifier.h"
#include "tc/TestXMLifier.h"

inline boost::shared_ptr<IPMI::IPMI_OperationsFactory> createIPMI_OperationsFactory() {
    dbg::info(0) << "creating ipmiOperations ..." << std::endl;
    return boost::make_shared<IPMI::IPMI_OperationsFactory>();
}

/// Every service of the component, built in the order of the lines. Each is given those above that it uses;
/// what others keep is shared.
struct Services : boost::noncopyable {
    /// `endWithPython` is called when the interpreter ends, while there still is a session.
    Services(cpu::OwedSettings& owedSettings, void (*endWithPython)())
        : owedSettings(owedSettings), endWithPython(endWithPython) {}

    cpu::OwedSettings& owedSettings;
    void (*const endWithPython)();

    const boost::shared_ptr<void> log = dbg::Debugger::hold();
    FileReaderFactory fileReaderFactory;

    FileSystemOperationsPtr fileSystemOperations = FileSystemOperationsFactory().create();
    boost::shared_ptr<ShellWrapper> shellWrapper = boost::make_shared<ShellWrapper>();
    shell::ShellTransportFactory shellTransportFactory{shellWrapper};
    shell::ShellTransportPtr shellTransport = shellTransportFactory.create();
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
    cpu::MSR::MSR_TransportFactory msrTransportFactory{*ioConnectionOperations, *threadOperations};
    cpu::MSR::MSR_CommandFactory msrCommandFactory;
    cpu::ConfigSpace::ConfigSpaceTransportFactory configSpaceTransportFactory{*ioConnectionOperations};
    cpu::ConfigSpace::ConfigSpaceCommandFactory configSpaceCommandFactory;
    cpu::CPUID::CommandFactory cpuidCommandFactory;
    cpu::ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory amdConfigSpaceTransportFactory{
        configSpaceTransportFactory, *pciOperations, cpuidCommandFactory};
    boost::shared_ptr<cpu::DiscoveryOperations> discoveryOperations =
        cpu::DiscoveryOperationsFactory(*threadOperations, cpuidCommandFactory, *smbiosOperations,
                                        *fileSystemOperations)
            .create();
    DeviceIdentifierGenerator deviceIdentifierGenerator;
    cpu::CPU_ReportedPropertyNamesFactory cpuReportedPropertyNamesFactory{
        *devicePropertiesAndTestsFileReader};
    TimeOperationsPtr timeOperations = boost::make_shared<CommonTimeOperations>();
    Tavo::Tavo_OperationsFactory tavoOperationsFactory;  // opens a session with the management processor
    ExitHandler pythonExitHandler{endWithPython};        // comes before the one that ends the session
    SysConfFileReaderPtr sysConfFileReader = fileReaderFactory.createSysConfFileReader();
    TextFileAccessor userMessagesFile{"test_components/cpu_UserMessages.xml"};
    UserMessageStringifierImpl userMessageStringifier{
        userMessagesFile, Checksums::test_components_cpu_UserMessagesXML_Checksum};
    cpu::CPU_DevicePropertyOperationFactory cpuDevicePropertyOperationFactory{
        {*threadOperations, cpuidCommandFactory, smbiosOperations, configSpaceCommandFactory,
         amdConfigSpaceTransportFactory, smbiosTableOperations, userMessageStringifier}};
    cpu::CPU_DeviceReporter cpuDeviceReporter{deviceIdentifierGenerator, cpuDevicePropertyOperationFactory,
                                              cpuReportedPropertyNamesFactory};
    cpu::CPU_DiscoveryAlgorithm cpuDiscoveryAlgorithm{discoveryOperations, discoveryRepository,
                                                      cpuDeviceReporter, *diagConfigFileReader,
                                                      tavoOperationsFactory};
    cpu::CPU_TestCatalog testCatalog;
    TextFileAccessor eventsFile{"test_components/cpu_Events.xml"};
    EventTableImpl eventTable{eventsFile, Checksums::test_components_cpu_EventsXML_Checksum};
    cpu::DeviceOperationsFactory deviceOperationsFactory{
        msrTransportFactory,       msrCommandFactory,    amdConfigSpaceTransportFactory,
        configSpaceCommandFactory, *threadOperations,    cpuidCommandFactory,
        *timeOperations,           *fileSystemOperations};
    boost::shared_ptr<IPMI::IPMI_OperationsFactory> ipmiOperationsFactory = createIPMI_OperationsFactory();
    cpu::TestAlgorithmFactory testAlgorithmFactory{
        timeOperations,   threadOperations,  deviceOperationsFactory, tavoOperationsFactory,
        smbiosOperations, sysConfFileReader, *ipmiOperationsFactory,  fileSystemOperations,
        shellTransport,   owedSettings};
    cpu::CPU_TestBuilder testBuilder{deviceOperationsFactory, testAlgorithmFactory, *threadOperations};
    DefaultDeviceDiagnosabilityEvaluator deviceDiagnosabilityEvaluator;
    DescriptorManagerHelper descriptorManagerHelper{userMessageStringifier};
    PCI_BoardsFileReaderPtr pciBoardsFileReader = fileReaderFactory.createPCI_BoardsFileReader();
    DeviceDescriptorManagerImpl deviceDescriptorManager{userMessageStringifier, discoveryRepository,
                                                        *pciBoardsFileReader};
    PropertyDescriptorManagerImpl propertyDescriptorManager{userMessageStringifier};
    TestDescriptorManagerImpl testDescriptorManager{descriptorManagerHelper};
    TestParameterDescriptorManagerImpl testParameterDescriptorManager{descriptorManagerHelper};
    CorvaneTC_EventXMLifier eventXMLifier{userMessageStringifier, eventTable};
    CorvaneTC_DeviceXMLifier deviceXMLifier{deviceDescriptorManager, propertyDescriptorManager, eventXMLifier,
                                            deviceDiagnosabilityEvaluator};
    CorvaneTC_TestXMLifier testXMLifier{testDescriptorManager, testParameterDescriptorManager};
    CorvaneTC_AssociationXMLifier associationXMLifier{deviceDescriptorManager, propertyDescriptorManager};
    CorvaneTC_ID_ResultXMLifier idResultXMLifier{discoveryRepository, testCatalog, deviceXMLifier,
                                                 testXMLifier, associationXMLifier};
    CorvaneTC_TestResultXMLifier testResultXMLifier{eventXMLifier};
    CorvaneTC_ID_Module idModule{
        userMessageStringifier,        eventTable,       cpuDiscoveryAlgorithm, discoveryRepository,
        discoveryRepositoryDataSource, idResultXMLifier, *fileSystemOperations};
    CorvaneTC_RunTestModule runTestModule{userMessageStringifier,
                                          discoveryRepositoryDataSource,
                                          testCatalog,
                                          testBuilder,
                                          testResultXMLifier,
                                          *fileSystemOperations,
                                          *timeOperations,
                                          deviceDescriptorManager,
                                          discoveryRepository,
                                          owedSettings};
    CorvaneTC_CatalogModule catalogModule{testCatalog, deviceXMLifier, testXMLifier};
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
