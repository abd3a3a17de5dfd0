#include "hwaccess/cpu/discovery/CPU_DevicePropertyOperationFactory.h"

#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "hwaccess/cpu/discovery/CacheProperties.h"
#include "hwaccess/cpu/discovery/CoreCounts.h"
#include "hwaccess/cpu/discovery/HandleProperties.h"
#include "hwaccess/cpu/discovery/HyperTransportProperties.h"
#include "hwaccess/cpu/discovery/ModelPropertyOperation.h"
#include "hwaccess/cpu/discovery/PlatformProperties.h"
#include "hwaccess/cpu/discovery/ProcessorFirmware.h"
#include "hwaccess/cpu/discovery/ProcessorRecordProperties.h"
#include "hwaccess/cpu/discovery/VendorAndStepping.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

namespace {

template <typename Device>
struct Row {
    const PropertyName& name;
    DevicePropertyOperation* (*create)(const PropertyServices& services, const Device& device);
};

// The arguments are made from `s`, the services, and `device`.
#define ROW(Device, name, Operation, ...)                                           \
    {                                                                               \
        DevicePropertyNames::name,                                                  \
            []([[maybe_unused]] const PropertyServices& s,                          \
               [[maybe_unused]] const Device& device) -> DevicePropertyOperation* { \
                return new Operation(__VA_ARGS__);                                  \
            }                                                                       \
    }

// clang-format off
#define PACKAGE(...) ROW(ProcessorPackageHandle, __VA_ARGS__)
const Row<ProcessorPackageHandle> PACKAGE_PROPERTIES[] = {
    PACKAGE(MODEL, ModelPropertyOperation, boost::make_shared<ModelPropertyStrategyFactory>(device), s.cpuidCommands, *s.smbiosOperations, device),
    PACKAGE(FAMILY, RecordFieldPropertyOperation, RecordFields::FAMILY, *s.smbiosOperations, device),
    PACKAGE(SOCKET_DESIGNATION, RecordFieldPropertyOperation, RecordFields::SOCKET, *s.smbiosOperations, device),
    PACKAGE(HARDWARE_PATH, HardwarePathPropertyOperation, *s.smbiosOperations, device),
    PACKAGE(VENDOR_ID, VendorID_PropertyOperation, s.threadOperations, s.cpuidCommands, device),
    PACKAGE(FIRMWARE_VERSION, ProcessorFirmware_PropertyOperation, device),
    PACKAGE(PACKAGE_ID, HandlePartPropertyOperation, HandleParts::PACKAGE_ID, device),
    PACKAGE(STEPPING_ID, SteppingID_PropertyOperation, device, *s.smbiosOperations, s.cpuidCommands),
    PACKAGE(PROCESSOR_UUID, ProcessorUUID_PropertyOperation, device, *s.smbiosOperations),
    PACKAGE(SERIAL_NUMBER, RecordFieldPropertyOperation, RecordFields::SERIAL_NUMBER, *s.smbiosOperations, device),
    PACKAGE(CPUID, RecordFieldPropertyOperation, RecordFields::PROCESSOR_ID, *s.smbiosOperations, device),
    PACKAGE(LOGICAL_PROCESSOR_SET, HandlePartPropertyOperation, HandleParts::LOGICAL_PROCESSORS, device),
    PACKAGE(SMBIOS_STRUCTURE_HANDLE, HandlePartPropertyOperation, HandleParts::SMBIOS_HANDLE, device),
    PACKAGE(CONFIGURED_CURRENT_SPEED, RecordFieldPropertyOperation, RecordFields::CURRENT_SPEED, *s.smbiosOperations, device),
    PACKAGE(CONFIGURED_MAXIMUM_SPEED, RecordFieldPropertyOperation, RecordFields::MAXIMUM_SPEED, *s.smbiosOperations, device),
    PACKAGE(EXTERNAL_CLOCK_SPEED, ExternalClockSpeedPropertyOperation, *s.smbiosOperations, device),
    PACKAGE(NUMBER_OF_CORES, CorePropertyOperation, CoreProperties::NUMBER, s.threadOperations, s.cpuidCommands, *s.smbiosOperations, device, s.stringifier),
    PACKAGE(NUMBER_OF_CORES_ENABLED, CorePropertyOperation, CoreProperties::NUMBER_ENABLED, s.threadOperations, s.cpuidCommands, *s.smbiosOperations, device, s.stringifier),
    PACKAGE(HYPERTHREADING_CAPABLE, CorePropertyOperation, CoreProperties::HYPERTHREADING_CAPABLE, s.threadOperations, s.cpuidCommands, *s.smbiosOperations, device, s.stringifier),
    PACKAGE(HYPERTHREADING_ENABLED, CorePropertyOperation, CoreProperties::HYPERTHREADING_ENABLED, s.threadOperations, s.cpuidCommands, *s.smbiosOperations, device, s.stringifier),
    PACKAGE(L1_CACHE_SIZE, CacheSizePropertyOperation, CacheSizeForms::PACKAGE, *s.smbiosOperations, device, L1),
    PACKAGE(L1_CACHE_LINE_SIZE, LxCacheLineSizePropertyOperation, s.threadOperations, s.cpuidCommands, device, L1),
    PACKAGE(L2_CACHE_SIZE, CacheSizePropertyOperation, CacheSizeForms::PACKAGE, *s.smbiosOperations, device, L2),
    PACKAGE(L2_CACHE_LINE_SIZE, LxCacheLineSizePropertyOperation, s.threadOperations, s.cpuidCommands, device, L2),
    PACKAGE(L3_CACHE_SIZE, CacheSizePropertyOperation, CacheSizeForms::PACKAGE, *s.smbiosOperations, device, L3),
    PACKAGE(L3_CACHE_LINE_SIZE, LxCacheLineSizePropertyOperation, s.threadOperations, s.cpuidCommands, device, L3),
    PACKAGE(HYPERTRANSPORT_LINK_FREQUENCY, HypertransportLinkPropertyOperation, HypertransportLinkValues::FREQUENCY, s.configSpaceCommands, s.configSpaceTransports, device),
    PACKAGE(HYPERTRANSPORT_INBOUND_LINK_WIDTH, HypertransportLinkPropertyOperation, HypertransportLinkValues::INBOUND_WIDTH, s.configSpaceCommands, s.configSpaceTransports, device),
    PACKAGE(HYPERTRANSPORT_OUTBOUND_LINK_WIDTH, HypertransportLinkPropertyOperation, HypertransportLinkValues::OUTBOUND_WIDTH, s.configSpaceCommands, s.configSpaceTransports, device),
    PACKAGE(SUPPORTS_POWER_CAPPING, PowerCappingSupportedPropertyOperation),
    PACKAGE(IS_Pexa100, IsPexa100_PropertyOperation, s.smbiosTableOperations, s.stringifier),
};
#undef PACKAGE

#define SUBSYSTEM(...) ROW(ProcessorPackageHandles, __VA_ARGS__)
const Row<ProcessorPackageHandles> SUBSYSTEM_PROPERTIES[] = {
    SUBSYSTEM(VENDOR_ID, VendorID_PropertyOperation, s.threadOperations, s.cpuidCommands, device.front()),
    SUBSYSTEM(PROCESSOR_PACKAGE_HANDLES, ProcessorPackageHandlesPropertyOperation, device),
    SUBSYSTEM(COMPOSITE_CACHE_LINE_SIZE, CompositeCacheLineSizePropertyOperation, s.threadOperations, s.cpuidCommands, device.front()),
    SUBSYSTEM(SYSTEM_L1_CACHE_SIZE, CacheSizePropertyOperation, CacheSizeForms::SUBSYSTEM, *s.smbiosOperations, device.front(), L1),
    SUBSYSTEM(SYSTEM_L2_CACHE_SIZE, CacheSizePropertyOperation, CacheSizeForms::SUBSYSTEM, *s.smbiosOperations, device.front(), L2),
    SUBSYSTEM(SYSTEM_L3_CACHE_SIZE, CacheSizePropertyOperation, CacheSizeForms::SUBSYSTEM, *s.smbiosOperations, device.front(), L3),
    SUBSYSTEM(IS_Pexa100, IsPexa100_PropertyOperation, s.smbiosTableOperations, s.stringifier),
};
#undef SUBSYSTEM
// clang-format on
#undef ROW

template <typename Device, std::size_t COUNT>
DevicePropertyOperationPtr createFrom(const Row<Device> (&rows)[COUNT], const PropertyServices& services,
                                      const FullPropertyName& name, const Device& device) {
    for (const Row<Device>& row : rows)
        if (name == row.name) return DevicePropertyOperationPtr(row.create(services, device));
    dbg::info(0) << "Unrecognized propertyName found , propertyName =" << name << std::endl;
    return boost::make_shared<Unsupported_PropertyOperation>();
}

}  // namespace

DevicePropertyOperationPtr CPU_DevicePropertyOperationFactory::createForProcessorPackage(
    const FullPropertyName& name, const ProcessorPackageHandle& package) {
    return createFrom(PACKAGE_PROPERTIES, services, name, package);
}

DevicePropertyOperationPtr CPU_DevicePropertyOperationFactory::createForProcessorSubsystem(
    const FullPropertyName& name, const ProcessorPackageHandles& packages) {
    if (packages.empty())
        throw err::SoftwareAssertionError(
            "virtual DevicePropertyOperationPtr "
            "cpu::CPU_DevicePropertyOperationFactory::createForProcessorSubsystem(const FullPropertyName&, "
            "const cpu::ProcessorPackageHandles&)",
            "Empty container of ProcessorPackageHandles");
    return createFrom(SUBSYSTEM_PROPERTIES, services, name, packages);
}

}  // namespace cpu
