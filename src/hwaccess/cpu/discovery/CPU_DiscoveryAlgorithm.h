// Finds the processors of the server and puts them into the discovery repository.
#pragma once

#include "datafiles/DiagConfigFileReader.h"
#include "hwaccess/cpu/discovery/CPU_DeviceReporter.h"
#include "hwaccess/cpu/discovery/DiscoveryAlgorithm.h"
#include "hwaccess/cpu/discovery/DiscoveryOperations.h"
#include "mgmt/Tavo_OperationsFactory.h"
#include "model/DiscoveryRepository.h"

namespace cpu {

class CPU_DiscoveryAlgorithm : public DiscoveryAlgorithm {
public:
    CPU_DiscoveryAlgorithm(const boost::shared_ptr<DiscoveryOperations>& discoveryOperations,
                           DiscoveryRepository& repository, CPU_DeviceReporter& deviceReporter,
                           const DiagConfigFileReader& diagConfigFileReader,
                           Tavo::Tavo_OperationsFactory& tavoOperationsFactory)
        : discoveryOperations(discoveryOperations),
          repository(repository),
          deviceReporter(deviceReporter),
          diagConfigFileReader(diagConfigFileReader),
          tavoOperationsFactory(tavoOperationsFactory) {}

    /// Adds the packages in ascending ID, then the subsystem. A server whose packages can't be told throws.
    void run(UI_Facade& facade) override;

private:
    void reportProcessorInfo(const ProcessorPackageHandles& packages);

    boost::shared_ptr<DiscoveryOperations> discoveryOperations;
    DiscoveryRepository& repository;
    CPU_DeviceReporter& deviceReporter;
    const DiagConfigFileReader& diagConfigFileReader;
    Tavo::Tavo_OperationsFactory& tavoOperationsFactory;
};

}  // namespace cpu
