#include "events/EventStatus.h"

#include <algorithm>
#include <iterator>

namespace {

auto hasKeyOf(const Event& sought) {
    return [key = sought.getKey()](const Event& event) { return event.getKey() == key; };
}

auto isOneOf(const EventCategorySet& categories) {
    return [&categories](const Event& event) { return categories.hasCategory(event.getCategory()); };
}

template <typename Predicate>
std::vector<Event> filter(const std::vector<Event>& events, const Predicate& predicate) {
    std::vector<Event> result;
    std::copy_if(events.begin(), events.end(), std::back_inserter(result), predicate);
    return result;
}

}  // namespace

void EventStatus::append(const std::vector<Event>& others) {
    events.insert(events.end(), others.begin(), others.end());
}

bool EventStatus::hasEventsOfCategory(const EventCategorySet& categories) const {
    return std::any_of(events.begin(), events.end(), isOneOf(categories));
}

bool EventStatus::hasFailureEvents() const {
    // Allocates nothing: it must tell a failure also when memory has run out.
    return std::any_of(events.begin(), events.end(),
                       [](const Event& event) { return event.getCategory() == FAILURE; });
}

bool EventStatus::hasEventWithKeyOf(const Event& event) const {
    return std::any_of(events.begin(), events.end(), hasKeyOf(event));
}

std::vector<Event> EventStatus::getEventsByKeyOf(const Event& event) const {
    return filter(events, hasKeyOf(event));
}

std::vector<Event> EventStatus::getEventsByCategory(const EventCategorySet& categories) const {
    return filter(events, isOneOf(categories));
}
