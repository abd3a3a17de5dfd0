/*
 * Collects properties under the names of the open groups and hands them out as a device. Each
 * added value is checked on the way in: a failure or an empty text is replaced by a placeholder,
 * so later code can tell it from real data. Groups must be closed before the device is taken.
 */
#include "model/DiscoveredDeviceBuilder.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/Debugger.h"

void DiscoveredDeviceBuilderImpl::addProperty(const std::string& name, const std::string& value,
                                              const EventStatus& status) {
    const std::string caller = "DiscoveredDeviceBuilderImpl::addProperty()";
    PropertyName::validateUnformattedPropertyName(name, caller);
    std::string fullName;
    // With groups "a" and "b" open, outermost first, the name "c" becomes "a/b/c".
    for (const std::string& group : groups) fullName += group + "/";
    fullName += name;

    if (fullName == "UNSUPPORTED") {
        dbg::err(0) << caller << " : property is not supported. So will not be added to the device "
                    << std::endl;
        // Returns without an exception, so the caller can go on adding other properties.
        return;
    }
    // Compares full names, so the same short name may occur once in each of several groups.
    if (std::any_of(properties.begin(), properties.end(),
                    [&](const Property& property) { return property.getName() == fullName; }))
        throw std::invalid_argument(caller + " : attempting to add property that already exists for " + name);

    std::string stored = value;
    // Failure is tested before emptiness: a failed retrieval gives INVALID even if it also
    // delivered some text.
    if (status.hasFailureEvents()) {
        dbg::err(0) << caller << " : FAILURE event occurred while retrieving property '" << fullName << "'"
                    << std::endl;
        stored = Property::INVALID;
    } else if (value.empty()) {
        dbg::err(0) << caller << " : empty value for property '" << fullName << "'" << std::endl;
        stored = Property::NOT_AVAILABLE;
    } else {
        dbg::info(0) << caller << " : value for property '" << fullName << "' = '" << value << "'"
                     << std::endl;
    }
    // The status is stored with the placeholder too, so the events that explain it stay with the
    // property.
    properties.push_back(Property(fullName, stored, status));
}

void DiscoveredDeviceBuilderImpl::addProperty(const std::string& name, const std::string& value) {
    addProperty(name, value, EventStatus());
}

void DiscoveredDeviceBuilderImpl::endGroup() {
    if (groups.empty())
        throw std::domain_error(
            "DiscoveredDeviceBuilderImpl::endGroup() : no property group available to end.");
    groups.pop_back();
}

DiscoveredDevice DiscoveredDeviceBuilderImpl::getDiscoveredDevice() const {
    if (!groups.empty())
        throw std::domain_error("DiscoveredDeviceBuilderImpl::getDiscoveredDevice() : property group [" +
                                groups.back() + "] started but not ended.");
    // Copies the collected state and leaves the builder as it was, so more properties can be added
    // and another device taken.
    return DiscoveredDevice(identifier, type, properties);
}
