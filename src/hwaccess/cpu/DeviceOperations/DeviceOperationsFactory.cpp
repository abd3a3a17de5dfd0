#include "hwaccess/cpu/DeviceOperations/DeviceOperationsFactory.h"

#include <boost/make_shared.hpp>

#include "datafiles/DecimalNumber.h"
#include "events/Errors.h"
#include "hwaccess/cpu/DeviceOperations/AMD_DeviceOperations.h"
#include "hwaccess/cpu/DeviceOperations/ArchitectureDeviceOperations.h"
#include "hwaccess/cpu/DeviceOperations/IntelDeviceOperations.h"
#include "model/TestParameterNames.h"

namespace cpu {

DeviceOperationsPtr DeviceOperationsFactory::create(const TestParameters&) {
    return boost::make_shared<MultipleLogicalProcessorsDeviceOperations>(std::vector<DeviceOperationsPtr>(),
                                                                         boost::ref(threadOperations));
}

DeviceOperationsPtr DeviceOperationsFactory::create(unsigned long logicalProcessor,
                                                    const TestParameters& parameters) {
    // Throws for a processor that is gone: its missing register file would be blamed on the driver.
    threadOperations.createThreadAffinityContext(logicalProcessor);

    namespace Names = TestParameterNames::DeviceOperations;
    const auto getValue = [&](const std::string& name) {
        return parameters.getParameterValue(TestParameterNames::DEVICE_OPERATIONS, name);
    };
    const std::string objectType = getValue(TestParameterNames::OBJECT_TYPE);
    if (objectType == Names::ObjectTypeValues::INTEL) return createIntel(logicalProcessor);
    if (objectType == Names::ObjectTypeValues::AMD)
        return createAMD(logicalProcessor, parseDecimalNumber<UINT32>(getValue(Names::PACKAGE_ID)));
    if (objectType == Names::ObjectTypeValues::ARCHITECTURE) return createX86();
    throw err::SoftwareAssertionError("DeviceOperationsFactory::create()", "unknown objectType specified");
}

DeviceOperationsPtr DeviceOperationsFactory::createIntel(unsigned long logicalProcessor) {
    return boost::make_shared<IntelDeviceOperations>(logicalProcessor, msrTransports.create(logicalProcessor),
                                                     boost::ref(msrCommands), boost::ref(cpuidCommands),
                                                     boost::cref(fileSystemOperations));
}

DeviceOperationsPtr DeviceOperationsFactory::createAMD(unsigned long logicalProcessor, unsigned int package) {
    const auto msrTransport = msrTransports.create(logicalProcessor);
    return boost::make_shared<AMD_DeviceOperations>(msrTransport, boost::ref(msrCommands),
                                                    nodeTransports.create10H_MiscellaneousControl(package),
                                                    boost::ref(nodeCommands), boost::cref(timeOperations));
}

DeviceOperationsPtr DeviceOperationsFactory::createX86() {
    return boost::make_shared<X86_DeviceOperations>();
}

DeviceOperationsPtr DeviceOperationsFactory::createIA64() {
    return boost::make_shared<IA64_DeviceOperations>();
}

}  // namespace cpu
