// Turns what an operation throws into an event and a line of the error log. Only `Canceled` passes.
//
//     EventStatus LinuxThing::read(UINT8& value) {
//         return guardOperation("virtual EventStatus LinuxThing::read(UINT8&)", [&](EventStatus& status) {
//             status.append(prepare());
//             if (status.hasFailureEvents()) return;
//             value = fetch();
//         });
//     }
#pragma once

#include <boost/function.hpp>

#include <exception>
#include <optional>
#include <string>

#include "events/EventStatus.h"

/// Runs the body; an exception adds its event after those that the body had reported.
void guardOperation(const char* signature, EventStatus& status, const boost::function<void()>& body);

/// The same with a status of its own, which the body fills.
EventStatus guardOperation(const char* signature, const boost::function<void(EventStatus&)>& body);

/// For callers that add the event elsewhere: call it in a handler. Logs the current exception and gives its
/// event.
Event eventOfCurrentException(const char* signature);

/// What a handler logs: "f() has caught an exception of type 'T' with message of: why".
std::string describeException(const std::string& signature, const std::exception& exception);
std::string describeException(const std::string& signature, const std::string& type,
                              const std::string& message);

/// Called in a handler: the event of an exception from a foreign runtime (logged too), nothing for all
/// others.
typedef std::optional<Event> (*ForeignExceptionArm)(const char* signature);
void setForeignExceptionArm(ForeignExceptionArm arm);
