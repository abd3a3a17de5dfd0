// What every QAVEX command is made of: one element of a script, and what it reads from the reply.
#pragma once

#include "mgmt/QAVEX/QAVEX_Transport.h"
#include "mgmt/Tavo_Command.h"

namespace Tavo::QAVEX {

/// The command element of a script.
struct ScriptElement {
    const char* mode;  // "read" or "write"; each has a login of its own
    const char* name;
    const char* nameInReports = name;  // in events
    const char* attribute = nullptr;   // none for most
    std::string value = "";
};

/// Runs its script with each `execute`. The transport outlives it.
class ScriptCommand : public Tavo_Command {
public:
    EventStatus execute() override;

protected:
    ScriptCommand(QAVEX_Transport& transport, const ScriptElement& element)
        : transport(transport), element(element) {}

    /// Called when the management processor has accepted the script.
    virtual void readReply(const XML_ElementPtr& /*reply*/, EventStatus& /*status*/) {}
    /// Throws err::SoftwareAssertionError unless the reply was read.
    void checkAccess(const char* where) const;

private:
    QAVEX_Transport& transport;
    const ScriptElement element;
};

}  // namespace Tavo::QAVEX
