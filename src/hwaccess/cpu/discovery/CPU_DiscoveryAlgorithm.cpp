/*
 * Finds the processor packages, logs the platform and the mode, and adds one device per package
 * and then one for the subsystem to the repository. Events from finding the packages and from the
 * platform query gather in one status, which goes to the user interface after the devices have
 * been added.
 */
#include "hwaccess/cpu/discovery/CPU_DiscoveryAlgorithm.h"

#include "foundation/Debugger.h"

namespace cpu {

void CPU_DiscoveryAlgorithm::run(UI_Facade& facade) {
    ProcessorPackageHandles packages;
    EventStatus status = discoveryOperations->findProcessorPackages(packages);
    const bool isFactoryMode = diagConfigFileReader.isFactoryMode();
    bool isPexa100 = false;
    status.append(tavoOperationsFactory.create()->isPexa100(isPexa100));
    dbg::info(0) << (isPexa100 ? "Pexa100" : "Tavo") << " platform detected." << std::endl;
    dbg::info(0) << (isFactoryMode ? "Factory" : "Field") << " mode detected." << std::endl;
    reportProcessorInfo(packages);
    facade.reportEventStatus(status);
}

void CPU_DiscoveryAlgorithm::reportProcessorInfo(const ProcessorPackageHandles& packages) {
    dbg::info(0) << "Processor package handles found:\n" << packages << std::endl;
    dbg::info(0) << "Report the processor packages." << std::endl;
    for (const ProcessorPackageHandle& package : packages)
        repository.addDiscoveredDevice(deviceReporter.reportProcessorPackage(package));
    dbg::info(0) << "Report the processor subsystem, if processor packages were found." << std::endl;
    // The reporter throws for an empty list, so without packages no subsystem is added.
    if (!packages.empty()) repository.addDiscoveredDevice(deviceReporter.reportProcessorSubsystem(packages));
}

}  // namespace cpu
