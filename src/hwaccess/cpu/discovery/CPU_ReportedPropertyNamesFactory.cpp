/*
 * Builds the lists of property names that processors report from the data file, looked up by
 * device type and product name.
 */
#include "hwaccess/cpu/discovery/CPU_ReportedPropertyNamesFactory.h"

namespace cpu {

namespace {

const char* const PRODUCT_COMMON = "";

}  // namespace

CPU_ReportedPropertyNamesFactory::Names CPU_ReportedPropertyNamesFactory::createProcessorPackagePropertyNames(
    const std::string& productName) {
    return getList(DeviceType::PROCESSOR_PACKAGE, productName);
}

CPU_ReportedPropertyNamesFactory::Names
CPU_ReportedPropertyNamesFactory::createProcessorSubsystemPropertyNames() {
    return getList(DeviceType::PROCESSOR_SUBSYSTEM, PRODUCT_COMMON);
}

// Only the names are taken, in the order in which the reader lists the properties; an exception
// from the reader passes to the caller.
CPU_ReportedPropertyNamesFactory::Names CPU_ReportedPropertyNamesFactory::getList(
    const DeviceType& type, const std::string& productName) const {
    Names names;
    for (const auto& property : fileReader.getDevicePropertiesAndTests(type, productName).properties)
        names.push_back(PropertyName(property.name));
    return names;
}

}  // namespace cpu
