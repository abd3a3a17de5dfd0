/*
 * Accepts a device when its type is the wanted one and the predicate of every filtered property
 * passes. Filters are gathered by property name first, and each match then consults them.
 */
#include "model/DeviceAssociator.h"

#include <algorithm>
#include <stdexcept>

void DeviceAssociator::addFilterPredicate(const std::string& propertyName, const Predicate& predicate) {
    const std::string caller = "DeviceAssociator::addFilterPredicate()";
    PropertyName::validateUnformattedPropertyName(propertyName, caller);
    if (!filters.emplace(propertyName, predicate).second)
        throw std::invalid_argument(caller + ": A filter for property '" + propertyName +
                                    "' has already been added!");
}

bool DeviceAssociator::matchesDevice(const DiscoveredDevice& device) const {
    return device.getDeviceType() == getDeviceType() &&
           std::all_of(filters.begin(), filters.end(), [&](const auto& filter) {
               // This test comes first because getPropertyValue() throws for a missing name, and
               // because a placeholder such as Property::INVALID must not reach the predicate.
               return device.hasValidProperty(filter.first) &&
                      filter.second(device.getPropertyValue(filter.first));
           });
}
