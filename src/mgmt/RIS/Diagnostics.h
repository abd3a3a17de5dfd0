#pragma once

#include <string>

#include "events/EventStatus.h"
#include "mgmt/RIS/LibraryResource.h"

/// The health LED.
class Diagnostics : LibraryResource {
public:
    Diagnostics() = default;
    explicit Diagnostics(boost::python::api::object system);
    virtual ~Diagnostics() {}

    /// "Critical", "Caution", "Normal" or "Unknown".
    virtual bool setHealthLedState(std::string state);
    EventStatus getHealthLedState(std::string& state);
};
