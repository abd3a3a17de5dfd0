// The full name of a processor: from its SMBIOS record, else from the processor, else from the kernel.
#pragma once

#include <string>

#include "hwaccess/cpu/Command/CPUID/CommandFactory.h"
#include "hwaccess/cpu/discovery/PackagePropertyOperation.h"
#include "os/CpuinfoParser.h"

namespace cpu {

class ModelPropertyStrategy : boost::noncopyable {
public:
    virtual ~ModelPropertyStrategy() {}
    /// Empty when the source has no name.
    virtual std::string getModel() const = 0;
};

typedef boost::shared_ptr<ModelPropertyStrategy> ModelPropertyStrategyPtr;

class ModelPropertyCpuinfoStrategy : public ModelPropertyStrategy {
public:
    /// Throws std::runtime_error for a null parser.
    ModelPropertyCpuinfoStrategy(const boost::shared_ptr<CpuinfoParser>& parser,
                                 const ProcessorPackageHandle& package);
    std::string getModel() const override;

private:
    boost::shared_ptr<CpuinfoParser> parser;
    ProcessorPackageHandle package;
};

class ModelPropertyStrategyFactory : boost::noncopyable {
public:
    explicit ModelPropertyStrategyFactory(const ProcessorPackageHandle& package) : package(package) {}
    virtual ~ModelPropertyStrategyFactory() {}
    virtual ModelPropertyStrategyPtr createCpuinfoStrategy() const;

private:
    ProcessorPackageHandle package;
};

typedef boost::shared_ptr<ModelPropertyStrategyFactory> ModelPropertyStrategyFactoryPtr;

/// Events are reported only when no source has a name.
class ModelPropertyOperation : public PackagePropertyOperation {
public:
    ModelPropertyOperation(const ModelPropertyStrategyFactoryPtr& strategyFactory,
                           CPUID::CommandFactory& cpuidCommands, SMBIOS_Operations& smbiosOperations,
                           const ProcessorPackageHandle& package);
    Property getProperty() override;
    /// Sets the model if the strategy has one.
    virtual void getModelWithStrategy(const ModelPropertyStrategyPtr& strategy, Optional<std::string>& model);

private:
    ModelPropertyStrategyFactoryPtr strategyFactory;
    CPUID::CommandFactory& cpuidCommands;
    SMBIOS_Operations& smbiosOperations;
};

}  // namespace cpu
