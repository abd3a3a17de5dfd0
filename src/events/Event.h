// Something that happened: a key of the events file with its category, and the details of this occurrence.
#pragma once

#include <vector>

#include "events/UserMessage.h"

enum EventCategory { FAILURE = 0, WARNING = 1, INFORMATION = 2 };

/// Compared by value alone: the category doesn't count.
class EventKey {
public:
    constexpr EventKey(UINT64 value, const EventCategory& category) : value(value), category(category) {}
    constexpr UINT64 getValue() const { return value; }
    constexpr EventCategory getCategory() const { return category; }
    bool operator==(const EventKey& other) const { return value == other.value; }
    bool operator<(const EventKey& other) const { return value < other.value; }

private:
    UINT64 value;
    EventCategory category;
};

class Event {
public:
    explicit constexpr Event(const EventKey& key) : key(key) {}
    Event(const EventKey& key, const std::vector<UserMessage>& details) : key(key), details(details) {}
    Event(const EventKey& key, const UserMessage& detail) : key(key), details(1, detail) {}

    void addDetail(const UserMessage& detail) { details.push_back(detail); }
    EventKey getKey() const { return key; }
    EventCategory getCategory() const { return key.getCategory(); }
    std::vector<UserMessage> getDetails() const { return details; }
    bool operator==(const Event& other) const = default;

private:
    EventKey key;
    std::vector<UserMessage> details;
};

/// A copy of the event with one more detail.
Event operator+(Event event, const UserMessage& detail);
