// What is known about the events of the suite: title, recommended repair and defect code.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "events/Event.h"
#include "foundation/Optional.h"

/// An unknown event has texts too: they name its number.
class EventTable : boost::noncopyable {
public:
    virtual ~EventTable() {}
    virtual UserMessage getTitle(const Event& event) const = 0;
    // Failures and warnings only; for information they throw std::invalid_argument.
    virtual Optional<UserMessage> getRecommendedRepair(const Event& event) const = 0;
    virtual std::string getDefectCode(const Event& event) const = 0;
};
