// Makes the tests that change how the server works: all processors of a device at once, and the management
// processor.
#include <boost/make_shared.hpp>

#include "datafiles/DecimalNumber.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/tests/ForcePowerReductionTestAlgorithm.h"
#include "hwaccess/cpu/tests/PowerStateSwitchingTestAlgorithm.h"
#include "hwaccess/cpu/tests/TestAlgorithmFactory.h"
#include "hwaccess/cpu/tests/TestedProcessors.h"
#include "hwaccess/cpu/tests/ThrottleCheckTestAlgorithm.h"
#include "model/TestParameterNames.h"
#include "smbios/SystemConfigurationOperations.h"

namespace cpu {

namespace {

namespace Names = TestParameterNames;

constexpr char YES[] = "Yes";

/// Of the numbers read from it, the duration may be hexadecimal, as commands take them; the others may not.
std::string readText(const TestParameters& parameters, const std::string& name) {
    return parameters.getParameterValue(Names::TEST_ALGORITHM, name);
}

}  // namespace

StressAlgorithmPtr TestAlgorithmFactory::createStressAlgorithm(const LogicalProcessorSet& processors) const {
    return boost::make_shared<MultiThreadedStressAlgorithm>(
        threadOperations, processors,
        boost::make_shared<SimpleStressAlgorithm>(threadOperations, timeOperations));
}

TestAlgorithmPtr TestAlgorithmFactory::createThrottleCheck(const TestParameters& parameters) {
    const bool isPexa100 = readText(parameters, Names::TestAlgorithm::IS_Pexa100) == YES;
    const UINT64 duration =
        Utility::our_lexical_cast<UINT64>(readText(parameters, Names::TestAlgorithm::DURATION_IN_MINUTES));
    LogicalProcessorSet processors;
    LogicalProcessorDeviceOperationsMap deviceOperations;
    const ProcessorPackageHandles packages = readProcessorPackageHandles(parameters);
    for (const ProcessorPackageHandle& package : packages) {
        TestParameters packageParameters = parameters;
        packageParameters.setParameterContent(
            Names::DEVICE_OPERATIONS, Names::DeviceOperations::PACKAGE_ID,
            boost::make_shared<TestParameterValue>(std::to_string(package.getPackageID())));
        for (const UINT64 processor : package.getLogicalProcessors()) {
            processors.insert(processor);
            deviceOperations[processor] = deviceOperationsFactory.create(processor, packageParameters);
        }
    }
    return boost::make_shared<ThrottleCheckTestAlgorithm>(
        boost::ref(*threadOperations), createStressAlgorithm(processors), deviceOperations,
        boost::make_shared<ProcessorPackageInformationFinderImpl>(smbiosOperations, packages),
        tavoOperationsFactory.create(), boost::ref(*timeOperations), boost::ref(owedSettings), duration,
        isPexa100);
}

TestAlgorithmPtr TestAlgorithmFactory::createPowerStateSwitching(const TestParameters& parameters) {
    const Tavo::Tavo_OperationsPtr tavoOperations = tavoOperationsFactory.create();
    const LogicalProcessorSet processors = readLogicalProcessorSet(parameters);
    const StressAlgorithmPtr stressAlgorithm = createStressAlgorithm(processors);
    const auto benchmark =
        parseDecimalNumber<UINT32>(readText(parameters, Names::TestAlgorithm::BENCHMARK_IN_SECONDS));
    const auto delay =
        parseDecimalNumber<UINT32>(readText(parameters, Names::TestAlgorithm::DELAY_IN_MILLISECONDS));
    const auto deviceOperations = boost::make_shared<LogicalProcessorDeviceOperationsMap>();
    for (const UINT64 processor : processors)
        (*deviceOperations)[processor] = deviceOperationsFactory.create(processor, parameters);

    TestAlgorithmVerifierPtr verifier;
    if (isSTavo())
        verifier = boost::make_shared<PowerStateSwitchingTestAlgorithmCPUFreq>(
            boost::make_shared<ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent>(
                fileSystemOperations, shellTransport, boost::ref(owedSettings)),
            stressAlgorithm, timeOperations, boost::ref(owedSettings), benchmark, delay);
    else
        verifier = boost::make_shared<PowerStateSwitchingTestAlgorithmQuilbo>(
            deviceOperations, timeOperations, tavoOperations, stressAlgorithm, threadOperations,
            boost::ref(owedSettings), benchmark, delay);
    return boost::make_shared<PowerStateSwitchingTestAlgorithm>(verifier);
}

/// A server without IPMI, or where it fails, has the usual management processor.
bool TestAlgorithmFactory::isSTavo() const {
    const auto operations = ipmiOperationsFactory.create();
    if (!operations || ipmiOperationsFactory.getEventStatus().getEventCount() != 0) return false;
    bool answer = false;
    return !operations->isSTavo(answer).hasFailureEvents() && answer;
}

TestAlgorithmPtr TestAlgorithmFactory::createForcePowerReduction(
    LogicalProcessorDeviceOperationsMap deviceOperations, const TestParameters& parameters) {
    constexpr char SIGNATURE[] =
        "virtual TestAlgorithmPtr cpu::TestAlgorithmFactory::createForcePowerReduction("
        "cpu::LogicalProcessorDeviceOperationsMap, const TestParameters&)";
    const StressAlgorithmPtr stressAlgorithm = createStressAlgorithm(readLogicalProcessorSet(parameters));
    std::string systemID;
    SystemConfigurationOperations(smbiosOperations).getSystemId(systemID);
    dbg::info(0) << SIGNATURE << "System ID is '" << systemID << "'" << std::endl;
    std::string method =
        sysConfFileReader->getApparatusAttribute(systemID, "ForcePowerReductionApproach", "value");
    dbg::info(0) << SIGNATURE << "verificationMethodValue is '" << method << "'" << std::endl;
    if (method.empty()) method = "ProcHot";
    dbg::info(0) << SIGNATURE << "Constructing ForcePowerReductionTestAlgorithmVerifier for " << systemID
                 << " (" << method << ")" << std::endl;
    return boost::make_shared<ForcePowerReductionTestAlgorithm>(
        ForcePowerReductionTestAlgorithmVerifierFactory(method, stressAlgorithm,
                                                        tavoOperationsFactory.create(), threadOperations,
                                                        timeOperations, deviceOperations, owedSettings)
            .createVerifier());
}

}  // namespace cpu
