// One named fact about a device, as text, with the events met while it was obtained.
#pragma once

#include <string>

#include "events/EventStatus.h"
#include "model/PropertyName.h"

/// Control characters in value, caption and description become "?". An empty name is refused.
class Property {
public:
    Property(const std::string& name, const std::string& value, const EventStatus& status = EventStatus());
    Property(const FullPropertyName& name, const std::string& value,
             const EventStatus& status = EventStatus(), const std::string& caption = "",
             const std::string& description = "");
    /// A PropertyName converts to either kind of name.
    Property(const PropertyName& name, const std::string& value, const EventStatus& status = EventStatus(),
             const std::string& caption = "", const std::string& description = "")
        : Property(FullPropertyName(name), value, status, caption, description) {}

    std::string getName() const { return name; }
    std::string getValue() const { return value; }
    EventStatus getEventStatus() const { return status; }
    std::string getCaption() const { return caption; }
    std::string getDescription() const { return description; }
    void setValue(const std::string& newValue);
    /// Compares names and values.
    bool operator==(const Property& other) const { return name == other.name && value == other.value; }

    // The values that stand for a failed and an empty retrieval. They change with the language: read them
    // each time.
    static std::string& INVALID;
    static std::string& NOT_AVAILABLE;

private:
    std::string name;
    std::string value;
    EventStatus status;
    std::string caption;
    std::string description;
};
