#include "hwaccess/cpu/discovery/ModelPropertyOperation.h"

#include <boost/make_shared.hpp>

#include <stdexcept>

#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/discovery/ExecutedCommand.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

ModelPropertyCpuinfoStrategy::ModelPropertyCpuinfoStrategy(const boost::shared_ptr<CpuinfoParser>& parser,
                                                           const ProcessorPackageHandle& package)
    : parser(parser), package(package) {
    if (!parser) throw std::runtime_error("cpuinfoParserPtr is null");
}

std::string ModelPropertyCpuinfoStrategy::getModel() const {
    LogicalProcessorAttributeMap processors;
    parser->parseCPU_info(processors);
    // The parser gives all processors the same attributes, so that the package ID will do as a processor's.
    std::map<std::string, std::string>& attributes = processors[package.getPackageID()];
    std::string model;
    for (const char* key : {"model name", "Processor"}) {
        model = attributes[key];
        dbg::info(0) << "logicalProcessorAttributeMap[ " << package.getPackageID() << " ][ " << key
                     << " ] = " << model << std::endl;
        if (!model.empty()) break;
    }
    return model;
}

ModelPropertyStrategyPtr ModelPropertyStrategyFactory::createCpuinfoStrategy() const {
    static const auto& fileSystem = *lasting(FileSystemOperationsFactory().create());
    static const auto& connections = *lasting(IO_ConnectionOperationsFactory().create());
    static const auto& deviceProperties = *lasting(boost::make_shared<Linux_DeviceProperties>());
    const auto browser = boost::make_shared<Linux_sysfsBrowser>(boost::cref(*fileSystem),
                                                                boost::cref(*connections), deviceProperties);
    return boost::make_shared<ModelPropertyCpuinfoStrategy>(
        boost::make_shared<CpuinfoParser>(boost::ref(*fileSystem), browser), package);
}

ModelPropertyOperation::ModelPropertyOperation(const ModelPropertyStrategyFactoryPtr& strategyFactory,
                                               CPUID::CommandFactory& cpuidCommands,
                                               SMBIOS_Operations& smbiosOperations,
                                               const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          "cpu::ModelPropertyOperation::ModelPropertyOperation(cpu::ModelPropertyStrategyFactoryPtr, "
          "cpu::CPUID::CommandFactory&, SMBIOS_Operations&, const cpu::ProcessorPackageHandle&)",
          package),
      strategyFactory(strategyFactory),
      cpuidCommands(cpuidCommands),
      smbiosOperations(smbiosOperations) {}

Property ModelPropertyOperation::getProperty() {
    const char* const signature = "virtual Property cpu::ModelPropertyOperation::getProperty()";
    EventStatus status;
    Optional<std::string> model;
    guardOperation(signature, status, [&] {
        const Optional<std::string> version =
            getProcessorRecord(smbiosOperations, package).getProcessorVersion();
        if (!version.valid()) return;
        std::string text = version;
        Utility::trimWhitespace(text);
        model = text;
    });
    if (!model.assigned())
        guardOperation(signature, status, [&] {
            const auto extended = executed(cpuidCommands.createExtendedFunction0000_Command(), status);
            if (extended->getHighestExtendedFunction() < 0x80000004) return;
            model =
                executed(cpuidCommands.createProcessorNameStringCommand(), status)->getProcessorNameString();
        });
    if (!model.assigned())
        guardOperation(signature, status,
                       [&] { getModelWithStrategy(strategyFactory->createCpuinfoStrategy(), model); });
    if (model.valid()) return Property(DevicePropertyNames::MODEL, model);
    return Property(DevicePropertyNames::MODEL, Property::NOT_AVAILABLE, status);
}

void ModelPropertyOperation::getModelWithStrategy(const ModelPropertyStrategyPtr& strategy,
                                                  Optional<std::string>& model) {
    if (!strategy) {
        dbg::info(0) << "strategyPtr.get() returned NULL" << std::endl;
        return;
    }
    const std::string found = strategy->getModel();
    if (!found.empty()) model = found;
}

}  // namespace cpu
