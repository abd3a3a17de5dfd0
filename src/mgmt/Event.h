#pragma once

#include <string>
#include <utility>
#include <vector>

namespace Tavo {

/// An entry of the server's event log. Numbers and dates are texts, too.
struct Event {
    Event() = default;
    Event(std::string severity, std::string className, std::string initialUpdate, std::string lastUpdate,
          std::string description, std::string eventClass, std::string eventCode, std::string count)
        : severity(std::move(severity)),
          className(std::move(className)),
          initialUpdate(std::move(initialUpdate)),
          lastUpdate(std::move(lastUpdate)),
          description(std::move(description)),
          eventClass(std::move(eventClass)),
          eventCode(std::move(eventCode)),
          count(std::move(count)) {}

    std::string severity;
    std::string className;
    std::string initialUpdate;
    std::string lastUpdate;
    std::string description;
    std::string eventClass;  // decimal
    std::string eventCode;   // decimal
    std::string count;

    // Only the management library tells these.
    std::string categories;
    std::string entryType;
    std::string eventNumber;
    std::string id;
    std::string recommendedAction;
    std::string repaired;
    std::string severityLevel;
};

typedef std::vector<Event> Events;

}  // namespace Tavo
