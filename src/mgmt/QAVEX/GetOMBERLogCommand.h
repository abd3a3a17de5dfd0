// The server's event log, the OMBER.
#pragma once

#include "mgmt/Event.h"
#include "mgmt/QAVEX/ScriptCommand.h"

namespace Tavo::QAVEX {

class GetOMBERLogCommand : public ScriptCommand {
public:
    explicit GetOMBERLogCommand(QAVEX_Transport& transport)
        : ScriptCommand(transport, {"read", "GET_EVENT_LOG"}) {}
    /// Throws when an entry's class or code takes more than 16 bits.
    EventStatus execute() override;
    /// Throws before a successful `execute`.
    virtual bool isEventElementDetected();
    Events getEvents() const { return events; }

private:
    void readReply(const XML_ElementPtr& reply, EventStatus& status) override;

    Events events;
};

}  // namespace Tavo::QAVEX
