#include "tc/cpu.h"

#include <boost/make_shared.hpp>
#include <boost/regex.hpp>
#include <boost/weak_ptr.hpp>

#include <chrono>
#include <cstdlib>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "datafiles/EventTableImpl.h"
#include "datafiles/FileReaderFactory.h"
#include "datafiles/UserMessageStringifierImpl.h"
#include "datafiles/XML_DiscoveryRepositoryDataSource.h"
#include "descriptors/DescriptorManagerHelper.h"
#include "descriptors/DeviceDescriptorManagerImpl.h"
#include "descriptors/PropertyDescriptorManager.h"
#include "descriptors/TestDescriptorManager.h"
#include "events/OperationGuard.h"
#include "files/FileSystemOperations.h"
#include "foundation/Debugger.h"
#include "foundation/DebuggerInitializer.h"
#include "foundation/Lasting.h"
#include "hwaccess/cpu/DeviceOperations/DeviceOperationsFactory.h"
#include "hwaccess/cpu/discovery/CPU_DevicePropertyOperationFactory.h"
#include "hwaccess/cpu/discovery/CPU_DeviceReporter.h"
#include "hwaccess/cpu/discovery/CPU_DiscoveryAlgorithm.h"
#include "hwaccess/cpu/discovery/CPU_ReportedPropertyNamesFactory.h"
#include "hwaccess/cpu/discovery/DiscoveryOperations.h"
#include "hwaccess/cpu/tests/CPU_TestBuilder.h"
#include "hwaccess/cpu/tests/OwedSettings.h"
#include "mgmt/ManagementProcessorLock.h"
#include "mgmt/RIS/ExitHandler.h"
#include "mgmt/RIS/Interpreter.h"
#include "mgmt/Tavo_OperationsFactory.h"
#include "model/Checksums.h"
#include "model/DeviceIdentifierGenerator.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "os/OwningProcess.h"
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
#include "tc/CorvaneTC_UI_Facade.h"
#include "tc/DeviceDiagnosabilityEvaluator.h"
#include "tc/DeviceXMLifier.h"
#include "tc/EventXMLifier.h"
#include "tc/FixedReplyModules.h"
#include "tc/ID_ResultXMLifier.h"
#include "tc/TestResultXMLifier.h"
#include "tc/TestXMLifier.h"

namespace {

boost::shared_ptr<IPMI::IPMI_OperationsFactory> createIPMI_OperationsFactory() {
    dbg::info(0) << "creating ipmiOperations ..." << std::endl;
    return boost::make_shared<IPMI::IPMI_OperationsFactory>();
}

void endWithProcess();
void endWithPython();

/// At exit everything cleans up in reverse: what exists now is still there when the component ends.
void watchExit() {
    std::atexit(endWithProcess);
}

/// Only root can open it. Any file that others can open would let them keep all tests from running.
constexpr char POWER_TESTS_LOCK[] = "/sys/firmware/dmi/tables/DMI";

/// What the tests owe the server survives a restart of the component. Never destroyed: a test may still run
/// on another thread when the process ends.
cpu::OwedSettings& getOwedSettings() {
    static cpu::OwedSettings& owedSettings =
        *new cpu::OwedSettings(boost::make_shared<CommonTimeOperations>(), watchExit,
                               boost::make_shared<FileLock>(POWER_TESTS_LOCK));
    return owedSettings;
}

/// Every service of the component, built in the order of the lines. Each is given those above that it uses;
/// what others keep is shared.
struct Services : boost::noncopyable {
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
        shellTransport,   getOwedSettings()};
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
                                          getOwedSettings()};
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

/// Held during a start, and for good from the end on: then no session may follow.
std::recursive_timed_mutex starting;
/// The host must end, also when a start hangs.
constexpr std::chrono::seconds LONGEST_START(20);

/// Restarts and refused languages can leave more than one that live: each command holds its own.
std::vector<boost::weak_ptr<Services>> allServices;

/// A host may still call on another thread, or in an exit handler of its own.
class EndedAdapter : public TC_Adapter {
public:
    void initializeTC_Translator(const std::string&) override {}
    void initialize(const std::string&) override {}
    void uninitialize(const std::string&) override {}
    bool isInitialized() override { return false; }
    std::string executeXML_Command(const std::string&) override { return noReply; }
    /// Of a command that ran when the process ended.
    const std::string& keepReply(const std::string& reply) override {
        return reply.empty() ? noReply : *lasting(reply);
    }
    void freeLastExecuteXML_CommandResult() override {}
    void setCallback(HostCallback) override {}

private:
    const std::string noReply;
};

std::recursive_mutex ending;
/// The next callback of a command that runs at the end cancels it.
constexpr std::chrono::seconds LONGEST_CANCELATION(1);
/// Has started the component. A forked child has none of its other threads, which run commands.
OwningProcess starter;

/// All that ends with the component, in this order.
void endComponent() {
    static bool hasBegun = false;
    if (std::exchange(hasBegun, true)) return;
    watchExit();  // for a second thread that exits: it waits there
    CorvaneTC_UI_Facade::endCallbacks();
    if (starter.isThisOne()) (void)starting.try_lock_for(LONGEST_START);
    const boost::shared_ptr<TC_Adapter> last = tcAdapter.exchange(boost::make_shared<EndedAdapter>());
    getOwedSettings().payAtExit();
    for (const boost::weak_ptr<Services>& entry : allServices)
        if (const auto services = entry.lock()) services->tavoOperationsFactory.endSession();
    guardOperation("endComponent()", [](EventStatus&) {
        InterprocessOperations interprocessOperations;
        ManagementProcessorLock::end(interprocessOperations);
    });
    // The static data of other libraries goes next: Boost can't match an expression without it.
    const auto deadline = std::chrono::steady_clock::now() + LONGEST_CANCELATION;
    while (starter.isThisOne() && last.use_count() > 1 && !CorvaneTC_UI_Facade::isInCallback() &&
           std::chrono::steady_clock::now() < deadline)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // A command that still runs, on another thread or in the host's callback, needs its services for good.
    static boost::shared_ptr<TC_Adapter>& inUse = *new boost::shared_ptr<TC_Adapter>;
    if (last.use_count() > 1) inUse = last;
}

void endWithProcess() {
    const InterpreterPause pause;
    // Kept for good: a second thread that exits, or returns from main(), would end the process too early.
    ending.lock();
    endComponent();
}

/// Python ends its other threads, so that a command could never put back what it has changed, nor a start log
/// out. Without either the host may go on when Python has ended.
void endWithPython() {
    const InterpreterPause pause;
    const std::lock_guard<std::recursive_mutex> lock(ending);
    if (const std::unique_lock<std::recursive_timed_mutex> noStart(starting, std::try_to_lock); noStart) {
        long users = 0;
        for (const boost::weak_ptr<Services>& services : allServices) users += services.use_count();
        if (users <= 1) return;  // the component itself
    }
    endComponent();
    leaveInterpreter();
}

}  // namespace

boost::atomic_shared_ptr<TC_Adapter>& tcAdapter = *new boost::atomic_shared_ptr<TC_Adapter>;

boost::shared_ptr<TC_Adapter> setupTC_Adapter() {
    const boost::shared_ptr<TC_Adapter> last = tcAdapter.load();
    if (dynamic_cast<const EndedAdapter*>(last.get())) return last;
    const std::lock_guard<std::recursive_timed_mutex> lock(starting);
    // What is needed to the end must be there before the component asks to be told of it: first the data that
    // Boost makes with the first regular expression and its match.
    boost::regex_match("x", boost::regex("x"));
    watchExit();  // the host may exit meanwhile
    starter = OwningProcess();
    const ExitHandler pythonExitHandler(endWithPython);
    const boost::shared_ptr<Services> services = boost::make_shared<Services>();
    std::erase_if(allServices, [](const auto& entry) { return entry.expired(); });
    allServices.push_back(services);
    watchExit();  // now that the session has loaded OpenSSL, which it needs for its end
    return boost::shared_ptr<TC_Adapter>(services, &services->adapter);
}
