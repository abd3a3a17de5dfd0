#pragma once

#include <string>

#include "events/EventStatus.h"
#include "mgmt/Event.h"
#include "mgmt/RIS/LibraryResource.h"

/// The server's event log, and the management processor's own.
class LogTavo_Manager : LibraryResource {
public:
    LogTavo_Manager() = default;
    explicit LogTavo_Manager(boost::python::api::object tavo);
    virtual ~LogTavo_Manager() {}

    virtual bool clearOmberLog_Ris();
    virtual bool clearTAVO_EventLog();
    virtual bool addOmberMaintenanceNote(std::string note);
    /// Replaces what the list holds.
    virtual EventStatus getOMBERLog_RIS(Tavo::Events& events);

    static std::string getOmberClassStr(int classCode);
    /// "2020-07-04T13:05:09Z" becomes "07/04/2020 13:05:09", anything else an empty text.
    static std::string formatDateTime(std::string dateTime);
};
