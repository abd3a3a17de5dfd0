// Writes events into replies, with their titles, details, error codes and repair advice.
#pragma once

#include <boost/noncopyable.hpp>

#include "events/Event.h"
#include "xml/XML_Element.h"

class EventTable;
class UserMessageStringifier;

class EventXMLifier : boost::noncopyable {
public:
    virtual ~EventXMLifier() {}
    virtual void appendEvent(const Event& event, XML_ElementPtr parent) const = 0;
};

class CorvaneTC_EventXMLifier : public EventXMLifier {
public:
    CorvaneTC_EventXMLifier(const UserMessageStringifier& stringifier, const EventTable& eventTable)
        : stringifier(stringifier), eventTable(eventTable) {}
    void appendEvent(const Event& event, XML_ElementPtr parent) const override;

private:
    const UserMessageStringifier& stringifier;
    const EventTable& eventTable;
};
