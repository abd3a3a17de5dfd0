// What every operation returns: the events it reports, in order. One failure event makes it a failure.
#pragma once

#include <cstddef>
#include <set>
#include <vector>

#include "events/Event.h"

class EventCategorySet : public std::set<EventCategory> {
public:
    explicit EventCategorySet(const EventCategory& category) { insert(category); }
    bool hasCategory(const EventCategory& category) const { return count(category) != 0; }
};

class EventStatus {
public:
    typedef std::vector<Event>::const_iterator const_iterator;

    EventStatus() = default;
    EventStatus(const Event& event) : events(1, event) {}

    void append(const Event& event) { events.push_back(event); }
    void append(const std::vector<Event>& others);
    void append(const EventStatus& other) { append(std::vector<Event>(other.events)); }

    bool hasEventsOfCategory(const EventCategorySet& categories) const;
    bool hasFailureEvents() const;
    /// Compares keys alone: the details don't count.
    bool hasEventWithKeyOf(const Event& event) const;

    std::vector<Event> getAllEvents() const { return events; }
    std::vector<Event> getEventsByKeyOf(const Event& event) const;
    std::vector<Event> getEventsByCategory(const EventCategorySet& categories) const;
    /// Throws std::out_of_range.
    Event getEventByIndex(std::size_t index) const { return events.at(index); }
    std::size_t getEventCount() const { return events.size(); }
    const_iterator begin() const { return events.begin(); }
    const_iterator end() const { return events.end(); }

private:
    std::vector<Event> events;
};
