// Makes discovered devices of processor packages.
#pragma once

#include "hwaccess/cpu/discovery/CPU_DevicePropertyOperationFactory.h"
#include "hwaccess/cpu/discovery/CPU_ReportedPropertyNamesFactory.h"
#include "model/DeviceIdentifierGenerator.h"
#include "model/DiscoveredDevice.h"

namespace cpu {

// Holds only references, so the generator and both factories must outlive it. A failure of a
// single property is kept in that property, while the report methods can still throw.
class CPU_DeviceReporter : boost::noncopyable {
public:
    CPU_DeviceReporter(DeviceIdentifierGenerator& identifierGenerator,
                       CPU_DevicePropertyOperationFactory& operationFactory,
                       CPU_ReportedPropertyNamesFactory& namesFactory)
        : identifierGenerator(identifierGenerator),
          operationFactory(operationFactory),
          namesFactory(namesFactory) {}
    virtual ~CPU_DeviceReporter() {}

    // The package's vendor ID is read first to choose the property names, and a failure to read it
    // is thrown.
    virtual DiscoveredDevice reportProcessorPackage(const ProcessorPackageHandle& package);
    /// Throws err::SoftwareAssertionError for an empty list.
    virtual DiscoveredDevice reportProcessorSubsystem(const ProcessorPackageHandles& packages);

    // A failure makes the property invalid and adds its event; it is never thrown.
    Property getPropertyForProcessorPackage(const FullPropertyName& name,
                                            const ProcessorPackageHandle& package);
    // An empty list isn't thrown here either: the factory's exception ends up in the invalid
    // property.
    Property getPropertyForProcessorSubsystem(const FullPropertyName& name,
                                              const ProcessorPackageHandles& packages);

private:
    DeviceIdentifierGenerator& identifierGenerator;
    CPU_DevicePropertyOperationFactory& operationFactory;
    CPU_ReportedPropertyNamesFactory& namesFactory;
};

}  // namespace cpu
