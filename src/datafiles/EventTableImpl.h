// The event table of the suite's events file.
#pragma once

#include <map>

#include "datafiles/EventTable.h"
#include "files/FileAccessors.h"

class EventTableImpl : public EventTable {
public:
    /// Reads the file and throws unless it is well-formed and the very file that the component was built for.
    EventTableImpl(TextFileAccessor& file, UINT32 expectedChecksum);

    UserMessage getTitle(const Event& event) const override;
    Optional<UserMessage> getRecommendedRepair(const Event& event) const override;
    std::string getDefectCode(const Event& event) const override;

private:
    struct EventInfo {
        UINT64 titleKey = 0;
        UINT64 repairKey = 0;  // 0: none
        std::string errorCode;
    };

    /// Null for an event that the file lacks.
    const EventInfo* find(const Event& event) const;

    std::map<EventKey, EventInfo> events;
};
