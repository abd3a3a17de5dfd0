// One processor package with everything that its properties come from.
#pragma once

#include <boost/make_shared.hpp>

#include "hwaccess/cpu/VendorID.h"
#include "hwaccess/cpu/discovery/CPU_DevicePropertyOperationFactory.h"
#include "support/FakeIO_Connection.h"
#include "support/FakePCI_Operations.h"
#include "support/FakeSMBIOS_Operations.h"
#include "support/FakeThreadOperations.h"
#include "support/KeyStringifier.h"
#include "support/ScriptedCPUID.h"

namespace cpu {

/// Change table and CPUID answers first: they are read by the first call of the factory.
class ProcessorProperties {
public:
    explicit ProcessorProperties(const std::string& vendorID = INTEL_VENDOR_ID, UINT32 highestStandard = 0x16,
                                 UINT32 highestExtended = 0x80000008)
        : cpuid(vendorID, highestStandard, highestExtended), transports(io), nodes(transports, pci, cpuid) {
        // The lambda holds this object's address, so a copied object would still switch the CPUID
        // of the first one.
        threads.onPinning = [this](LogicalProcessorIndex index) { cpuid.runOn(index); };
    }

    // Builds the factory on the first call and returns the same one afterwards. The table is
    // handed over at that moment, so later changes to it come too late.
    CPU_DevicePropertyOperationFactory& getFactory() {
        if (factory) return *factory;
        const auto smbios = boost::make_shared<FakeSMBIOS_Operations>(table);
        // Kept in a member because the services below take the object and not the shared pointer:
        // a local pointer would release it at the end of this call.
        tableOperations = boost::make_shared<SMBIOS_TableOperations>(
            boost::make_shared<FakeSMBIOS_OperationsFactory>(smbios));
        factory = boost::make_shared<CPU_DevicePropertyOperationFactory>(
            PropertyServices{threads, cpuid, smbios, nodeCommands, nodes, *tableOperations, stringifier});
        return *factory;
    }
    Property getProperty(const PropertyName& name) {
        // The package is read at each call, so a test may replace it even after the factory
        // exists.
        return getFactory().createForProcessorPackage(name, package)->getProperty();
    }
    std::string get(const PropertyName& name) { return getProperty(name).getValue(); }
    /// With a second package, of which no table tells anything.
    std::string getOfSubsystem(const PropertyName& name) {
        // Handle 0xFFFF leads to no record, so sizes summed over the subsystem come from the first
        // package alone.
        const ProcessorPackageHandles packages{package, {2, 0xFFFF, {8}}};
        return getFactory().createForProcessorSubsystem(name, packages)->getProperty().getValue();
    }

    FakeThreadOperations threads;
    ScriptedCPUID cpuid;
    SMBIOS_TableBuilder table;
    FakeIO_ConnectionOperations io;
    FakePCI_Operations pci;
    KeyStringifier stringifier;
    /// Belongs to the first record of the table.
    ProcessorPackageHandle package{1, 0x1000, {4, 5, 6, 7}};

private:
    ConfigSpace::ConfigSpaceTransportFactory transports;
    ConfigSpace::ConfigSpaceCommandFactory nodeCommands;
    ConfigSpace::AMD::AMD_ConfigSpaceTransportFactory nodes;
    boost::shared_ptr<SMBIOS_TableOperations> tableOperations;
    // Declared last and so released first, before the objects that it was built from.
    boost::shared_ptr<CPU_DevicePropertyOperationFactory> factory;
};

}  // namespace cpu
