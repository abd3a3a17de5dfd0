/*
 * Turns processor package handles into discovered devices: it asks which properties to report,
 * fetches the value of each and puts the list into a new device with a generated identifier. The
 * fetches for packages and for the subsystem share one guarded helper, so a property that fails is
 * reported as invalid and doesn't cost the device its others.
 */
#include "hwaccess/cpu/discovery/CPU_DeviceReporter.h"

#include <optional>

#include "events/Errors.h"
#include "events/OperationGuard.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

namespace {

// Creating the operation and asking it both happen inside the guard, so a constructor that throws
// counts as a failing query too. The optional is then still empty, which is how the last line
// tells a failure from a value.
Property getProperty(const char* signature, const FullPropertyName& name,
                     const boost::function<DevicePropertyOperationPtr()>& create) {
    std::optional<Property> property;
    const EventStatus failure =
        guardOperation(signature, [&](EventStatus&) { property = create()->getProperty(); });
    return property ? *property : Property(name, Property::INVALID, failure);
}

}  // namespace

DiscoveredDevice CPU_DeviceReporter::reportProcessorPackage(const ProcessorPackageHandle& package) {
    // Needed before the loop because the vendor text selects the list of names. It is asked
    // without the guard, so an exception here leaves the method and no device is made.
    const std::string vendor =
        operationFactory.createForProcessorPackage(DevicePropertyNames::VENDOR_ID, package)
            ->getProperty()
            .getValue();
    std::vector<Property> properties;
    for (const FullPropertyName& name : namesFactory.createProcessorPackagePropertyNames(vendor))
        properties.push_back(getPropertyForProcessorPackage(name, package));
    const DeviceType type = DeviceType::PROCESSOR_PACKAGE;
    return DiscoveredDevice(identifierGenerator.generateIdentifier(type), type, properties);
}

DiscoveredDevice CPU_DeviceReporter::reportProcessorSubsystem(const ProcessorPackageHandles& packages) {
    // Checked up front because the guard around each property would turn the factory's exception
    // for an empty list into one invalid property per name, and the caller would not be told.
    if (packages.empty())
        throw err::SoftwareAssertionError(
            "virtual DiscoveredDevice cpu::CPU_DeviceReporter::reportProcessorSubsystem(const "
            "cpu::ProcessorPackageHandles&)",
            "Function passed empty ProcessorPackageHandles container");
    std::vector<Property> properties;
    for (const FullPropertyName& name : namesFactory.createProcessorSubsystemPropertyNames())
        properties.push_back(getPropertyForProcessorSubsystem(name, packages));
    const DeviceType type = DeviceType::PROCESSOR_SUBSYSTEM;
    return DiscoveredDevice(identifierGenerator.generateIdentifier(type), type, properties);
}

Property CPU_DeviceReporter::getPropertyForProcessorPackage(const FullPropertyName& name,
                                                            const ProcessorPackageHandle& package) {
    return getProperty(
        "Property cpu::CPU_DeviceReporter::getPropertyForProcessorPackage(const FullPropertyName&, "
        "const cpu::ProcessorPackageHandle&)",
        name, [&] { return operationFactory.createForProcessorPackage(name, package); });
}

Property CPU_DeviceReporter::getPropertyForProcessorSubsystem(const FullPropertyName& name,
                                                              const ProcessorPackageHandles& packages) {
    return getProperty(
        "Property cpu::CPU_DeviceReporter::getPropertyForProcessorSubsystem(const FullPropertyName&, "
        "const cpu::ProcessorPackageHandles&)",
        name, [&] { return operationFactory.createForProcessorSubsystem(name, packages); });
}

}  // namespace cpu
