// An event table without a file: the title's and the repair's message have the event's key.
#pragma once

#include "datafiles/EventTable.h"

class FakeEventTable : public EventTable {
public:
    UserMessage getTitle(const Event& event) const override {
        return UserMessage(UserMessageKey(event.getKey().getValue()));
    }
    Optional<UserMessage> getRecommendedRepair(const Event& event) const override {
        Optional<UserMessage> repair;
        if (hasRepair) repair = UserMessage(UserMessageKey(event.getKey().getValue()));
        return repair;
    }
    std::string getDefectCode(const Event& event) const override {
        return "F" + std::to_string(event.getKey().getValue());
    }

    bool hasRepair = false;
};
